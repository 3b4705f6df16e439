| Plays all kinds of sound: two soundmaps, one behind the other; one of them again, on the left alone and cut short; and a
| film of interleaved sound, pictures and data, from the disc into buffers.

        .include "os9.inc"
        first_program sounds
        .include "report.inc"
        variable audio, 2
        variable low
        variable high
        variable low_status             | status and signal, both words
        variable high_status
        variable film, 2
        variable play, 26               | the play control block
        variable picture_channels, 128
        variable data_channels, 128
        variable pictures, 2*28         | play control lists: two buffers that follow each other
        variable data, 28
        variable full_buffers

        .equ    SS_Size, 2
        .equ    SS_Play, 0x2D
        .equ    SS_SM, 0x3B
        .equ    SS_SC, 0x3D
        .equ    SM_Creat, 0
        .equ    SM_Out, 1
        .equ    SM_Off, 2
        .equ    mono_18900, 4

start:  lea     caught(pc), a0
        os9     F$Icpt
        lea     device(pc), a0
        moveq   #1, d0
        os9_reports "device", I$Open
        move.w  d0, audio(a6)
        lea     low_tone(pc), a0
        bsr     load
        move.l  d0, low(a6)
        lea     high_tone(pc), a0
        bsr     load
        move.l  d0, high(a6)

        say     "-- a low tone, and a high one right behind it"
        move.w  #1, low_status+2(a6)
        move.w  #2, high_status+2(a6)
        move.l  low(a6), d3
        lea     low_status(a6), a0
        bsr     play_soundmap
        move.l  high(a6), d3
        lea     high_status(a6), a0
        bsr     play_soundmap
        lea     high_status(a6), a2
        bsr     wait

        say     "-- half a low tone on the left"
        move.l  #0x00FFFFFF, d3
        bsr     attenuate
        move.l  low(a6), d3
        lea     low_status(a6), a0
        bsr     play_soundmap
        moveq   #25, d0
        os9     F$Sleep
        moveq   #SM_Off, d2
        bsr     soundmap
        move.l  #0x00FF00FF, d3
        bsr     attenuate

        say     "-- a film"
        lea     film_name(pc), a0
        moveq   #1, d0
        os9_reports "film", I$Open
        move.w  d0, film(a6)
        lea     pictures(a6), a2
        lea     28(a2), a3
        moveq   #8, d1
        moveq   #10, d2
        bsr     make_buffer
        exg     a2, a3
        moveq   #11, d2
        bsr     make_buffer
        move.l  a3, picture_channels+4*1(a6)
        lea     data(a6), a2
        suba.l  a3, a3
        moveq   #64, d1
        moveq   #12, d2
        bsr     make_buffer
        move.l  a2, data_channels+4*2(a6)

        lea     play(a6), a2
        move.w  #20, 2(a2)              | signal
        move.l  #100, 4(a2)             | records, more than there are
        move.l  #7, 8(a2)               | channels 0 to 2
        move.w  #1, 12(a2)              | channel 0 is heard
        lea     picture_channels(a6), a0
        move.l  a0, 14(a2)
        lea     data_channels(a6), a0
        move.l  a0, 22(a2)
        move.l  a2, a0
        move.w  film(a6), d0
        move.w  #SS_Play, d1
        os9_reports "play", I$SetStt
1:      moveq   #1, d0
        os9     F$Sleep
        btst    #0, play(a6)
        beq.s   1b
        report  "full picture buffers", full_buffers(a6)
        report  "bytes of data", data+24(a6)
        say     "-- the end"
2:      moveq   #0, d0
        os9     F$Sleep
        bra.s   2b

| A0: a file with sound groups. D0: the soundmap that now holds them.
load:   moveq   #1, d0
        os9_reports "open", I$Open
        move.w  d0, d5
        moveq   #SS_Size, d1
        os9     I$GetStt
        move.l  d2, d6
        move.l  d2, d4
        lsr.l   #7, d4
        moveq   #mono_18900, d3
        moveq   #SM_Creat, d2
        bsr.s   soundmap
        move.l  d0, -(sp)
        move.w  d5, d0
        move.l  d6, d1
        os9_reports "read", I$Read
        move.w  d5, d0
        os9     I$Close
        move.l  (sp)+, d0
        rts

play_soundmap:                          | D3: which, A0: its status block
        moveq   #SM_Out, d2
soundmap:
        move.w  audio(a6), d0
        moveq   #SS_SM, d1
        os9_reports "soundmap", I$SetStt
        rts

attenuate:                              | D3: the four attenuations
        move.w  audio(a6), d0
        moveq   #SS_SC, d1
        moveq   #0, d2
        os9     I$SetStt
        rts

wait:   moveq   #1, d0                  | until the soundmap with the status block A2 is over
        os9     F$Sleep
        btst    #0, 1(a2)
        beq.s   wait
        rts

| A2: a play control list, which gets a buffer of D1 sectors, the signal D2 and the next list A3
make_buffer:
        movem.l d1-d2/a2, -(sp)
        move.l  d1, d0
        mulu    #2324, d0
        os9     F$SRqMem
        move.l  a2, a0
        movem.l (sp)+, d1-d2/a2
        move.w  d2, 4(a2)
        move.l  a3, 6(a2)
        move.l  a0, 10(a2)
        move.l  d1, 14(a2)
        rts

caught: cmp.w   #10, d1
        beq.s   3f
        cmp.w   #11, d1
        beq.s   4f
        report  "signal", d1
        os9     F$RTE
3:      lea     pictures(a6), a0
        bra.s   5f
4:      lea     pictures+28(a6), a0
5:      clr.b   (a0)                    | the picture has been seen: the buffer can be filled again
        clr.l   24(a0)
        addq.l  #1, full_buffers(a6)
        os9     F$RTE

device: .asciz  "/cd"
low_tone:
        .asciz  "low_tone"
high_tone:
        .asciz  "high_tone"
film_name:
        .asciz  "film"
        program_end
