| A figure walks after the pointer, a step every 4 pictures, or 12 while button 2 is down, in a still scene. Meanwhile a
| film's sound and data come from the disc, another sound is repeated, and every 16 steps are noted in a file and in the
| log.
|
| It takes the main game's place and keeps the scene as that does: 320 x 160 pixels, and a copy of them without figures.

        .include "os9.inc"
        program cdi_tribes, 0x8000
        .org    0x21800                 | behind the game's own functions
        .include "report.inc"
        variable video                  | paths
        variable audio
        variable film
        variable picture                | 384 bytes a line
        variable buttons
        variable event                  | it tells that a picture has ended
        variable steps
        variable figure_x
        variable sound_status
        variable control, 26            | of the film: its play control block,
        variable data_lists, 128        | the lists of its channels,
        variable data_list, 28          | and the one that takes the data
        variable data
        variable fields, 320            | instructions for the beginning of every picture

        .equ    background, -22494      | where the game keeps the copy's address

        .equ    read_and_write, 3
        .equ    Ev$Link, 0
        .equ    Ev$Wait, 4
        .equ    SS_Play, 0x2D
        .equ    SS_Seek, 0x30
        .equ    SS_SM, 0x3B
        .equ    SS_DC, 0x56
        .equ    SS_PT, 0x59
        .equ    DC_CrFCT, 0
        .equ    DC_WrFCT, 2
        .equ    DC_Exec, 14
        .equ    width, 384
        .equ    height, 240
        .equ    scene, 14 * width + 32  | in the picture
        .equ    scene_width, 320
        .equ    scene_height, 160
        .equ    figure_y, 80

        .macro  status path, code, function
        move.w  \path, d0
        move.w  #\code, d1
        moveq   #\function, d2
        os9     I$SetStt
        .endm

        .macro  open name, path
        moveq   #read_and_write, d0
        lea     \name(pc), a0
        os9_reports "\path", I$Open
        move.w  d0, \path(a6)
        .endm

start:  lea     signal(pc), a0
        os9     F$Icpt
        open    video_name, video
        open    audio_name, audio
        open    film_name, film

        lea     line_event(pc), a0
        moveq   #Ev$Link, d1
        os9_reports "line_event", F$Event
        move.l  d0, event(a6)
        bsr     draw_background
        bsr     show
        bsr     make_sound
        move.l  #5 * 2048, d0
        os9     F$SRqMem
        move.l  a2, data(a6)
        bsr     play_film

step:   moveq   #4-1, d7
        btst    #1, buttons+1(a6)
        beq.s   1f
        moveq   #12-1, d7
1:      move.l  event(a6), d0           | the next picture
        moveq   #Ev$Wait, d1
        moveq   #1, d2
        moveq   #1, d3
        os9     F$Event
        dbra    d7, 1b
        bsr     move_figure
        move.w  #0x7FFF, d0             | memory that comes and goes
        and.l   steps(a6), d0
        lsl.l   #8, d0
        addq.l  #1, d0
        os9     F$SRqMem
        st      -1(a2, d0.l)
        os9     F$SRtMem

        btst    #0, sound_status+1(a6)
        beq.s   1f
        bsr     repeat_sound
1:      clr.b   data_list(a6)
        clr.l   data_list+24(a6)
        btst    #0, control(a6)
        beq.s   2f
        bsr     play_film
2:      addq.l  #1, steps(a6)
        moveq   #15, d0
        and.l   steps(a6), d0
        bne.s   step
        bsr     note_steps
        bra     step

| ---- the picture

draw_background:
        move.l  #width * height, d0
        os9     F$SRqMem
        move.l  a2, picture(a6)
        lea     scene(a2), a1
        move.l  #scene_width * scene_height, d0
        os9     F$SRqMem
        move.l  a2, background(a6)
        move.l  #0x00020406, d0         | slanting stripes
        move.w  #scene_height - 1, d2
1:      moveq   #scene_width / 4 - 1, d1
2:      move.l  d0, (a1)+
        move.l  d0, (a2)+
        add.l   #0x07070707, d0
        and.l   #0x1F1F1F1F, d0
        dbra    d1, 2b
        lea     width - scene_width(a1), a1
        dbra    d2, 1b
        rts

show:   lea     fields(a6), a0
        move.l  #0xC0000001, (a0)+      | plane A holds bytes, plane B nothing
        move.l  #0xC1800008, (a0)+      | nothing of it is transparent
        move.l  #0xDB00003F, (a0)+
        move.l  #0x78000000, (a0)+
        move.l  #0x40000000, d0
        or.l    picture(a6), d0
        move.l  d0, (a0)+
        move.l  #0xC3000000, (a0)+
        move.l  #0x80101020, d0         | 64 colours
        moveq   #63, d1
1:      move.l  d0, (a0)+
        add.l   #0x01030201, d0
        dbra    d1, 1b

        moveq   #0, d3
        moveq   #70, d4
        moveq   #0, d5
        status  video(a6), SS_DC, DC_CrFCT
        move.w  d0, d3
        moveq   #0, d4
        moveq   #70, d5
        lea     fields(a6), a0
        status  video(a6), SS_DC, DC_WrFCT
        moveq   #0, d4
        status  video(a6), SS_DC, DC_Exec
        rts

| The figure, 16 by 24, goes up to 4 pixels towards the pointer. It is drawn at once, between two pictures.
move_figure:
        move.w  video(a6), d0
        move.w  #SS_PT, d1
        moveq   #0, d2
        os9     I$GetStt
        move.w  d0, buttons(a6)
        swap    d1
        lsr.w   #1, d1
        move.w  figure_x(a6), d0
        sub.w   d0, d1
        cmp.w   #4, d1
        ble.s   1f
        moveq   #4, d1
1:      cmp.w   #-4, d1
        bge.s   2f
        moveq   #-4, d1
2:      add.w   d0, d1
        cmp.w   #scene_width - 16, d1
        bls.s   3f
        move.w  #scene_width - 16, d1
3:      bsr.s   at_figure
        moveq   #23, d0
4:      move.l  (a2)+, (a1)+
        move.l  (a2)+, (a1)+
        move.l  (a2)+, (a1)+
        move.l  (a2)+, (a1)+
        lea     width - 16(a1), a1
        lea     scene_width - 16(a2), a2
        dbra    d0, 4b

        move.w  d1, figure_x(a6)
        bsr.s   at_figure
        moveq   #0, d2
        move.w  buttons(a6), d2
        moveq   #23, d0
5:      moveq   #3, d1
6:      add.l   #0x05010B07, d2
        and.l   #0x0F0F0F0F, d2
        move.l  d2, (a1)
        add.l   #0x28282828, (a1)+
        dbra    d1, 6b
        lea     width - 16(a1), a1
        dbra    d0, 5b
        rts

at_figure:                              | A1: its place in the picture, A2: in the copy
        move.l  picture(a6), a1
        move.l  background(a6), a2
        add.w   figure_x(a6), a1
        add.w   figure_x(a6), a2
        add.l   #scene + figure_y * width, a1
        add.l   #figure_y * scene_width, a2
        rts

| ---- sound, and the film

make_sound:
        moveq   #4, d3                  | mono, the lower rate
        moveq   #20, d4
        status  audio(a6), SS_SM, 0
        move.l  a0, a1
        move.w  #20 * 128 - 1, d1
1:      move.w  d1, d0
        mulu    #37, d0
        and.b   #0x77, d0
        move.b  d0, (a1)+
        dbra    d1, 1b
repeat_sound:
        moveq   #1, d3
        lea     sound_status(a6), a0
        status  audio(a6), SS_SM, 1
        rts

play_film:
        status  film(a6), SS_Seek, 0
        lea     control(a6), a0
        clr.l   (a0)
        move.l  #1000, 4(a0)
        move.l  #5, 8(a0)               | channels 0 and 2
        move.w  #1, 12(a0)              | 0 is heard
        lea     data_lists(a6), a1
        move.l  a1, 22(a0)
        lea     data_list(a6), a2
        move.l  a2, 8(a1)
        move.l  a2, 6(a2)
        move.l  data(a6), 10(a2)
        move.l  #5, 14(a2)
        status  film(a6), SS_Play, 0
        rts

| ---- notes

note_steps:
        report  "steps", steps(a6)
        lea     notes(pc), a0
        moveq   #read_and_write, d0
        os9     I$Create
        bcs.s   1f
        move.w  d0, d4
        lea     steps(a6), a0
        moveq   #12, d1
        os9     I$Write
        move.w  d4, d0
        os9     I$Close
1:      rts

signal: os9     F$RTE

line_event:
        .asciz  "line_event"
video_name:
        .asciz  "/vid"
audio_name:
        .asciz  "/ap"
film_name:
        .asciz  "film"
notes:  .asciz  "/nvr/steps"
        program_end
