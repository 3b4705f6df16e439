| Draws a figure of 56 x 48 pixels in front of some colours and behind others, for comparison with the translated one.
| A0: the frame, colours and runs of background. A1: the upper left corner in a picture of 640 bytes a line.

        .include "os9.inc"
        program figure
start:  moveq   #47, d6
row:    moveq   #55, d3
pixel:  tst.b   (a0)
        beq.s   run
        move.b  (a1), d4
        cmp.b   #96, d4
        bcs.s   paint
        cmp.b   #128, d4
        bcs.s   next
        cmp.b   #192, d4
        bcc.s   next
paint:  move.b  (a0), (a1)
next:   addq.l  #1, a0
        addq.l  #1, a1
        dbra    d3, pixel
        bra.s   row_end
run:    moveq   #0, d2
        move.b  1(a0), d2
        addq.l  #2, a0
        adda.l  d2, a1
        sub.w   d2, d3
        addq.w  #1, d3
        dbra    d3, pixel
row_end:
        lea     584(a1), a1
        dbra    d6, row
        rts
        program_end
