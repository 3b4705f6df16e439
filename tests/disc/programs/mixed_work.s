| What programs do most of the time: moves, arithmetic, branches and calls. It never ends.

        .include "os9.inc"
        first_program mixed_work
        variable words, 512
        variable copy, 512

start:  lea     words(a6), a0
        lea     copy(a6), a1
        move.w  #255, d7
1:      move.w  (a0)+, d0
        move.w  d0, (a1)+
        bsr.s   mix
        dbra    d7, 1b

        lea     words(a6), a2
        lea     copy(a6), a1
        moveq   #0, d3
2:      move.w  (a2, d3.w), d0
        cmp.w   (a1, d3.w), d0
        bcc.s   3f
        exg     d0, d1
        addq.l  #1, d4
3:      add.l   d0, d5
        move.w  d5, (a2, d3.w)
        addq.w  #2, d3
        cmp.w   #512, d3
        blt.s   2b
        bra.s   start

mix:    move.l  d2, -(sp)
        moveq   #0, d2
        move.w  d0, d2
        lsl.l   #3, d2
        sub.l   d2, d1
        tst.w   d1
        bpl.s   4f
        and.w   #0x7FFF, d1
        neg.l   d6
4:      add.w   d1, -2(a0)
        move.l  (sp)+, d2
        rts

        program_end
