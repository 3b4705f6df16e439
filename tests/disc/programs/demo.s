| Pictures in every image coding, mixed in every way, and a cursor that goes its way until somebody pushes it. A button goes
| on to the next scene. Music plays, if the disc has any.

        .include "os9.inc"
        first_program demo

        .equ    scene_length, 300       | fields
        .equ    picture_room, 0x18000

        variable video                  | its path
        variable event                  | "a picture has ended"
        variable pictures               | of plane A, and behind it of plane B
        variable scene
        variable field                  | of this scene
        variable speed                  | of the cursor: x, y
        variable buttons
        variable music, 2               | its path
        variable play, 26               | the play control block; its first bit tells that the play has ended

| The head of both planes' programs, written anew for each field. An instruction that belongs to one plane does nothing in
| the program of the other.
        .equ    head, next_variable
        variable line_start
        variable parameters             | no run lengths, unless the picture wants them
        variable image_coding
        variable transparency
        variable plane_order
        variable keys, 8
        variable weight_a
        variable weight_b
        variable mosaic_a
        variable mosaic_b
        variable left_region
        variable right_region
        .equ    head_length, (next_variable - head) / 4

        .equ    radius, 64              | of the circle, in lines
        variable circle, radius * 2     | half its width in each line from the middle on
        variable lines, 240 * 8         | two instructions for each

        .equ    SS_Play, 0x2D
        .equ    SS_GC, 0x52
        .equ    SS_DC, 0x56
        .equ    SS_PT, 0x59
        .macro  display code, function
        move.l  video(a6), d0
        moveq   #SS_\code, d1
        moveq   #\function, d2
        os9     I$SetStt
        .endm
        .equ    DC_CrFCT, 0
        .equ    DC_WrFCT, 2
        .equ    DC_DlFCT, 5
        .equ    DC_CrLCT, 6
        .equ    DC_WrLCT, 8
        .equ    DC_FLnk, 12
        .equ    DC_Exec, 14
        .equ    DC_Nop, 16

| ---- scenes: the pictures of both planes, how they are coded and mixed, and what moves

        .macro  scene a, b, coding, transparency, order, step
scene\@:
        .word   \step - scenes, \order
        .long   0xC0000000 + \coding, 0xC1000000 + \transparency
        .asciz  "\a"
        .org    scene\@ + 28
        .asciz  "\b"
        .org    scene\@ + scene_size
        .endm
        .equ    scene_size, 44

        .equ    added, 0x000808         | both planes, and each over the other:
        .equ    b_over_a, 0x800108      | through B's key colour one sees A
        .equ    b_through_a, 0x800803   | B is seen where a region opens A
        .equ    b_alone, 0x800800

scenes: scene   photo_dyuv,     title_rl7,      0x000305, b_over_a, 1, still
        scene   photo_clut8,    photo_dyuv_b,   0x000501, b_through_a, 0, curtain
        scene   grey_clut4,     photo_clut7_b,  0x00030B, b_through_a, 0, spotlight
        scene   photo_clut7,    drawing_clut4,  0x000B03, added, 0, cross_fade
        scene   drawing_rl7,    text_768,       0x000B03, b_over_a, 1, still
        scene   photo_768,      drawing_rl3_b,  0x000B0B, b_through_a, 0, curtain
        scene   drawing_rl3,    photo_upper,    0x40040B, added, 0, cross_fade
        scene   photo_lower,    title_rl7,      0x000304, b_over_a, 1, mosaic
        scene   photo_high,     photo_low,      0x000100, b_alone, 1, high_bytes
scenes_end:

| ---- start

start:  lea     video_device(pc), a0
        moveq   #3, d0
        os9     I$Open
        bcs     failed
        move.l  d0, video(a6)
        lea     line_event(pc), a0
        moveq   #0, d1                  | Ev$Link
        os9     F$Event
        move.l  d0, event(a6)
        move.l  #2 * picture_room, d0
        os9     F$SRqMem
        bcs     failed
        move.l  a2, pictures(a6)
        bsr     make_circle

        lea     music_name(pc), a0
        moveq   #1, d0
        os9     I$Open
        bcs.s   1f
        move.w  d0, music(a6)
        move.b  #1, play(a6)
        move.l  #1, play + 8(a6)        | channel 0
        move.w  #1, play + 12(a6)       | is heard
1:
        moveq   #0, d3
        move.w  #240, d4
        moveq   #1, d5
        display DC, DC_CrLCT

        lea     arrow(pc), a0
        moveq   #0, d3
        move.l  #0x100010, d4
        moveq   #0, d5
        display GC, 3                   | pattern
        move.l  #0x80808000, d3
        display GC, 4                   | colour: yellow
        display GC, 1                   | show
        move.l  #0x20001, speed(a6)

        lea     scenes(pc), a4
next_scene:
        move.l  a4, scene(a6)
        clr.l   field(a6)
        lea     12(a4), a0
        move.l  pictures(a6), a3
        moveq   #1, d7
        bsr     load_picture
        lea     28(a4), a0
        adda.l  #picture_room, a3
        moveq   #2, d7
        bsr     load_picture

        move.l  #0x78000000, parameters(a6)
        move.l  4(a4), image_coding(a6)
        move.l  8(a4), transparency(a6)
        moveq   #0, d0
        move.w  2(a4), d0
        or.l    #0xC2000000, d0
        move.l  d0, plane_order(a6)
        move.l  #0xC4EB10EB, keys(a6)   | a pink that no picture has
        move.l  #0xC6EB10EB, keys + 4(a6)
        move.l  #0xD9000000, mosaic_a(a6)
        move.l  #0xDA000000, mosaic_b(a6)
        move.l  #0xD0000000, left_region(a6)
        move.l  #0xD1000000, right_region(a6)
        moveq   #1, d3
        moveq   #0, d4
        moveq   #0, d5
        move.w  #240, d6
        moveq   #8, d7
        display DC, DC_Nop
        moveq   #1, d3
        moveq   #1, d4
        moveq   #0, d5
        display DC, DC_FLnk

next_field:
        bsr     keep_playing
        bsr     light
        move.l  scene(a6), a4
        lea     scenes(pc), a0
        adda.w  (a4), a0
        move.l  field(a6), d7
        jsr     (a0)
        bsr     show
        bsr     move_cursor
        move.l  event(a6), d0
        moveq   #4, d1                  | Ev$Wait
        moveq   #1, d2
        moveq   #1, d3
        os9     F$Event

        move.l  scene(a6), a4
        addq.l  #1, field(a6)
        move.l  buttons(a6), d0
        move.l  d5, buttons(a6)
        not.l   d0
        and.l   d0, d5                  | one has gone down
        bne.s   1f
        cmp.l   #scene_length, field(a6)
        blt     next_field
1:      lea     scene_size(a4), a4
        lea     scenes_end(pc), a0
        cmpa.l  a0, a4
        blt     next_scene
        lea     scenes(pc), a4
        bra     next_scene

failed: say     "The demo cannot open its picture"
        moveq   #1, d1
        os9     F$Exit

| A0: the file's name, A3: its place, D7: the control table. The program is the head and what the picture needs: a count
| of instructions, and these, lie before its lines.
load_picture:
        moveq   #1, d0
        os9     I$Open
        bcs     failed
        move.w  d0, d5
        move.l  a3, a0
        move.l  #picture_room, d1
        os9     I$Read
        move.w  d5, d0
        os9     I$Close

        move.l  d7, d3
        display DC, DC_DlFCT
        moveq   #0, d3
        move.l  (a3), d4
        add.w   #head_length, d4
        display DC, DC_CrFCT
        move.l  d7, d3
        moveq   #head_length, d4
        move.l  (a3), d5
        lea     4(a3), a0
        display DC, DC_WrFCT
        rts

| ---- every field

keep_playing:
        btst    #0, play(a6)
        beq.s   1f
        move.w  music(a6), d0
        moveq   #0, d1
        os9     I$Seek
        move.l  #0x7FFFFFFF, play + 4(a6)       | records
        move.w  music(a6), d0
        move.w  #SS_Play, d1
        lea     play(a6), a0
        os9     I$SetStt
1:      rts

| Light comes and goes with the scene.
light:  move.l  field(a6), d0
        move.l  #scene_length - 1, d1
        sub.l   d0, d1
        cmp.l   d0, d1
        bge.s   1f
        move.l  d1, d0
1:      add.l   d0, d0
        moveq   #63, d1
        cmp.l   d0, d1
        bge.s   2f
        move.l  d1, d0
2:      move.l  d0, d6                  | for what moves
        or.l    #0xDB000000, d0
        move.l  d0, weight_a(a6)
        add.l   #0x01000000, d0
        move.l  d0, weight_b(a6)
        rts

show:   moveq   #1, d7
        move.l  pictures(a6), a3
1:      move.l  (a3), d0
        lsl.l   #2, d0
        lea     4(a3, d0.l), a0
        move.l  a0, d0
        or.l    #0x40000000, d0
        move.l  d0, line_start(a6)
        lea     head(a6), a0
        move.l  d7, d3
        moveq   #0, d4
        moveq   #head_length, d5
        display DC, DC_WrFCT
        adda.l  #picture_room, a3
        addq.w  #1, d7
        cmp.w   #2, d7
        beq.s   1b
        moveq   #1, d3
        moveq   #2, d4
        display DC, DC_Exec
        rts

| Returns the buttons in D5.
move_cursor:
        move.l  video(a6), d0
        moveq   #SS_PT, d1
        moveq   #0, d2
        os9     I$GetStt
        moveq   #3, d5
        and.w   d0, d5
        move.l  d1, d3
        display GC, 0                   | position
        move.l  d3, d4
        swap    d4                      | x
        move.w  #767, d0
        lea     speed(a6), a0
        bsr.s   bounce
        exg     d3, d4
        move.w  #479, d0
        bsr.s   bounce
        swap    d3
        move.w  d4, d3
        display PT, 3                   | position
        rts

bounce: move.w  (a0), d1
        add.w   d1, d4
        ble.s   1f
        cmp.w   d0, d4
        blt.s   2f
1:      neg.w   (a0)
2:      addq.l  #2, a0
        rts

| ---- what moves. D7: the field, D6: its light

still:  rts

| The line between both planes goes to and fro.
curtain:
        lsl.w   #2, d7
        cmp.w   #720, d7
        blt.s   1f
        neg.w   d7
        add.w   #2 * 720, d7
1:      add.w   #24, d7
        or.l    #0xD1900000, d7
        move.l  #0xD0800000, left_region(a6)
        move.l  d7, right_region(a6)
        rts

| Both planes share the light; B gets more and more of it.
cross_fade:
        mulu    d6, d7
        divu    #scene_length, d7
        sub.w   d7, d6
        move.b  d6, weight_a + 3(a6)
        move.b  d7, weight_b + 3(a6)
        rts

| Pixels are large at first and in the end.
mosaic: move.w  #scene_length, d0
        sub.w   d7, d0
        cmp.w   d0, d7
        blt.s   1f
        move.w  d0, d7
1:      lsr.w   #2, d7
        moveq   #28, d0
        sub.w   d7, d0
        bgt.s   2f
        moveq   #1, d0
2:      or.l    #0xD9800000, d0
        move.l  d0, mosaic_a(a6)
        add.l   #0x01000000, d0
        move.l  d0, mosaic_b(a6)
        rts

| The lines of plane A are not its own: they hold the high bytes of plane B, and have to be told to it one by one.
high_bytes:
        move.l  pictures(a6), d0
        add.l   #0x40000000 + 4, d0
        lea     lines(a6), a0
        move.w  #239, d1
1:      move.l  d0, (a0)+
        add.l   #384, d0
        dbra    d1, 1b
        moveq   #1, d7
        bra     write_lines

| A circle goes its way; in it one sees plane B.
spotlight:
        lea     lines(a6), a0
        move.l  #0xD0000000, d0
        move.l  #0xD1000000, d1
        move.w  #239, d2
1:      move.l  d0, (a0)+
        move.l  d1, (a0)+
        dbra    d2, 1b

        move.l  d7, d3                  | the middle
        add.w   d3, d3
        add.w   #160, d3
        divu    #3, d7
        add.w   #70, d7
        lsl.w   #3, d7
        lea     lines(a6), a0
        adda.w  d7, a0
        move.l  a0, a1
        lea     circle(a6), a2
        moveq   #radius - 1, d2
2:      move.w  d3, d0
        sub.w   (a2), d0
        or.l    #0xD0900000, d0
        move.w  d3, d1
        add.w   (a2)+, d1
        or.l    #0xD1800000, d1
        move.l  d0, (a0)+
        move.l  d1, (a0)+
        move.l  d0, (a1)
        move.l  d1, 4(a1)
        subq.l  #8, a1
        move.l  #0xD0000000, d0
        move.l  #0xD1000000, d1
        dbra    d2, 2b
        moveq   #2, d7

write_lines:                            | D7: how many instructions each has
        lea     lines(a6), a0
        moveq   #1, d3
        moveq   #0, d4
        moveq   #0, d5
        move.w  #240, d6
        display DC, DC_WrLCT
        rts

| Pixels are 2.4 times as high as wide.
make_circle:
        lea     circle(a6), a0
        moveq   #0, d0
        moveq   #radius, d1
1:      move.w  d0, d2
        mulu    d2, d2
        sub.w   #radius * radius, d2
        neg.w   d2
2:      move.w  d1, d3
        mulu    d3, d3
        cmp.w   d2, d3
        bls.s   3f
        subq.w  #1, d1
        bra.s   2b
3:      move.w  d1, d3
        mulu    #12, d3
        divu    #5, d3
        move.w  d3, (a0)+
        addq.w  #1, d0
        cmp.w   #radius, d0
        blt.s   1b
        rts

video_device:
        .asciz  "/vid"
music_name:
        .asciz  "music"
line_event:
        .asciz  "line_event"
        .balign 2
arrow:  .word   0x8000, 0xC000, 0xE000, 0xF000, 0xF800, 0xFC00, 0xFE00, 0xFF00
        .word   0xFF80, 0xFC00, 0xEC00, 0xC600, 0x8600, 0x0300, 0x0300, 0x0000
        program_end
