| The launcher as the game's disc has it, as far as it is not written anew: start-up code, texts and tables, initialised
| data, and the routines of its C library that start a program. Each lies where the translated functions expect it. Where the
| translated main function takes over, it ends when everything is interpreted.

        .include "os9.inc"
        program cdi_launcher, 0x1000

        .org    0x100
start:  bsr     main
        moveq   #0, d1
        os9     F$Exit

        .org    0x8A2
main:   rts

| What each state that the space module leaves asks for, from 1 to 21
        .org    0x942
requests:
        .equ    save_to_nvram, 42
        .equ    load_from_nvram, 50
        .equ    begin_again, 58
        .equ    save_to_file, 72
        .equ    load_from_file, 80
        .equ    play, 88
        .equ    nothing, 108
        .word   begin_again, nothing, nothing, play, play, nothing, save_to_nvram, load_from_nvram, nothing, nothing
        .word   nothing, nothing, nothing, nothing, nothing, nothing, nothing, nothing, nothing, save_to_file
        .word   load_from_file

        .org    0xB7C
        .asciz  "TV"                    | a wide picture
        .org    0xB7F
        .asciz  "625"                   | a PAL one
        .org    0xC7C
        .asciz  "CL=\"d\""              | pointers of kind 0
        .org    0xC83
        .asciz  "CL=\"m\""

        .org    0x1126
        .asciz  "/nvr"
        .org    0x112B
        .asciz  "cdi_nvrui"
        .org    0x1135
        .asciz  "nvrui_pictures"
        .org    0x1552                  | what the manager's results 0 to 4 mean
        .equ    room, 10
        .equ    no_room, 20
        .word   no_room, room, no_room, no_room, room

        .org    0x2448
        .asciz  "*"
        .org    0x244A
        .asciz  "cdi_nvrui"
        .org    0x2454
        .asciz  "nvrui_params"
        .org    0x2463
        .asciz  "nvrui_params"
        .org    0x291E
        .asciz  "*"
        .org    0x2B92
        .asciz  "/nvr"
        .org    0x2B97
        .asciz  "/nvr/"
        .org    0x2CE2
        .asciz  "*.save"

        .org    0x3170
        .asciz  "/nvr/"
        .org    0x3176
        .asciz  ".save"
        .org    0x317C
        .asciz  "save"
        .org    0x3181
        .asciz  "game"
        .org    0x3186
        .asciz  "save"

| D0: the routine that makes the process, D1: the program's name; on the stack its arguments, environment, more memory,
| priority and paths. The program's parameters are the first argument. D0: its process, or -1
        .org    0x31FC
start_program:
        movem.l d2-d7/a0-a5, -(sp)
        move.l  d0, a4
        move.l  d1, a0
        move.l  52(sp), a1
        move.l  (a1), a1
        move.l  a1, a2
1:      tst.b   (a2)+
        bne.s   1b
        move.l  a2, d2
        sub.l   a1, d2
        move.l  60(sp), d1
        move.l  64(sp), d4
        move.l  68(sp), d3
        moveq   #0, d0
        jsr     (a4)
        movem.l (sp)+, d2-d7/a0-a5
        rts

        .org    0x4DDA
fork:   os9     F$Fork
        bcc.s   1f
        moveq   #-1, d0
1:      rts

main_game_name:
        .asciz  "cdi_tribes"
space_name:
        .asciz  "cdi_space"
animation_name:
        .asciz  "cdi_bumperanim"
manager_name:
        .asciz  "cdi_nvrui"
block_name:
        .asciz  "shared_game_block"
params_name:
        .asciz  "program_c_params"
saved_game_name:                        | the game writes the slot's digit into the module
        .asciz  "adventure_save_N"
saved_game_kind:
        .asciz  "Test adventure"
saved_game_title:
        .asciz  "Adventure on slot N"

        initialised 0xAA
        .long   240, 360                | height and width of the picture
        initialised 0xB2
        .byte   1                       | kind of pointer
        initialised 0x562
        to_data no_environment
no_environment:
        .long   0
        initialised 0x572
        .long   -1, -1                  | memory that is not there yet
        initialised 0x57E
        to_module main_game_name
        .long   0
        to_module space_name
        .long   0
        .long   0xC1000005, 0xC2000000, 0xC0000000, 0x78000000, 0xDB00003F      | display of plane A
        .long   0xC4FFFFFF, 0xD9000001, 0xD0000000, 0xC3000000, 0x10000000
        .long   0xDC00003F, 0x10000000, 0xD8000000, 0xD8000000, 0xD8000000      | and of plane B
        to_module block_name
        to_module animation_name
        .long   0
        to_module params_name
        to_module saved_game_name
        to_module saved_game_kind
        to_module saved_game_title
        .asciz  "/nvr/gameN"
        initialised 0x5FA
        to_module manager_name
        .long   0
        .ascii  "eatoinshr dlu-"        | 0x602: the 14 characters that are packed to 4 bits; two of them only on reading
        initialised 0x659               | kinds of characters
        .fill   32, 1, 0x01
        .byte   0x10
        .fill   15, 1, 0x20
        .fill   10, 1, 0x08
        .fill   7, 1, 0x20
        .fill   26, 1, 0x02
        .fill   6, 1, 0x20
        .fill   26, 1, 0x04
        .fill   4, 1, 0x20
        .byte   0x01
        end_initialised
        program_end
