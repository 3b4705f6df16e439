| A still picture of four colours: red and green above blue and white.

        .include "os9.inc"
        first_program test_card
        variable video                  | the path

        .equ    SS_DC, 0x56
        .equ    DC_CrFCT, 0
        .equ    DC_WrFCT, 2
        .equ    DC_Exec, 14
        .equ    width, 384              | bytes in a line
        .equ    height, 240

        .macro  display function
        move.w  video(a6), d0
        move.w  #SS_DC, d1
        moveq   #\function, d2
        os9     I$SetStt
        .endm

start:  moveq   #3, d0
        lea     video_name(pc), a0
        os9     I$Open
        move.w  d0, video(a6)

        move.l  #width * height, d0
        os9     F$SRqMem
        lea     field+16(pc), a0        | where the picture lies
        move.l  a2, d0
        or.l    d0, (a0)
        moveq   #0, d3
        move.l  #0x01010101, d4
        bsr.s   draw_half
        move.l  #0x02020202, d3
        move.l  #0x03030303, d4
        bsr.s   draw_half

        moveq   #0, d3
        moveq   #instructions, d4
        moveq   #0, d5
        display DC_CrFCT
        move.w  d0, d3
        moveq   #0, d4
        moveq   #instructions, d5
        lea     field(pc), a0
        display DC_WrFCT
        moveq   #0, d4
        display DC_Exec
wait:   moveq   #0, d0
        os9     F$Sleep
        bra.s   wait

| D3 to the left, D4 to the right; A2 goes on behind it.
draw_half:
        move.w  #height / 2 - 1, d1
1:      moveq   #width / 8 - 1, d2
2:      move.l  d3, (a2)+
        dbra    d2, 2b
        moveq   #width / 8 - 1, d2
3:      move.l  d4, (a2)+
        dbra    d2, 3b
        dbra    d1, 1b
        rts

| What the display does before each picture.
field:  .long   0xC0000001              | plane A holds bytes, plane B nothing
        .long   0xC1800008              | nothing of it is transparent
        .long   0xDB00003F
        .long   0x78000000
        .long   0x40000000              | the picture
        .long   0xC3000000              | colours
        .long   0x80EB1010, 0x8110EB10, 0x821010EB, 0x83EBEBEB
        .equ    instructions, (. - field) / 4

video_name:
        .asciz  "/vid"
        program_end
