| In place of the space module: goes through a script, a line each time that the launcher runs it, and so asks for all that
| the launcher can do.

        .include "os9.inc"
        program cdi_space
        .org    0x9800
        .include "game.inc"

start:  bsr     enter_game
        report  "energy", energy(a4)
        moveq   #0, d0
        move.b  turns(a4), d0
        addq.b  #1, turns(a4)
        mulu    #turn_size, d0
        lea     script(pc), a2
        adda.l  d0, a2
        move.b  (a2)+, state(a4)
        move.b  (a2)+, slot(a4)
        move.w  (a2)+, d0
        beq.s   1f
        move.l  d0, energy(a4)
1:      tst.w   (a2)
        beq.s   2f
        lea     large_file(pc), a0
        move.l  #6100, d6
        bsr.s   write_file
        lea     small_file(pc), a0
        moveq   #100, d6
        bsr.s   write_file
2:      moveq   #0, d1
        os9     F$Exit

write_file:                             | A0: its name, D6: its size
        moveq   #3, d0
        os9_reports "write another file", I$Create
        lea     start(pc), a0
        move.l  d6, d1
        os9     I$Write
        rts

large_file:
        .asciz  "/nvr/large"
small_file:
        .asciz  "/nvr/small"
        .balign 2

        .macro  turn state, slot=0, energy=0, fill_nvram=0
        .byte   \state, \slot << 3
        .word   \energy, \fill_nvram
        .endm
        .equ    turn_size, 6

        .equ    begin_again, 1
        .equ    play_new_game, 4
        .equ    play, 5
        .equ    save_to_nvram, 7
        .equ    load_from_nvram, 8
        .equ    finish, 12
        .equ    save_to_file, 20
        .equ    load_from_file, 21

script: turn    begin_again
        turn    play_new_game, 0, 100
        turn    load_from_nvram, 5      | where there is nothing yet
        turn    save_to_nvram, 5, 200
        turn    load_from_nvram, 5, 1   | 200 again
        turn    load_from_file, 2       | nothing either
        turn    save_to_file, 2, 300
        turn    load_from_file, 2, 1    | 300 again
        turn    save_to_file, 6
        turn    save_to_nvram, 5, 0, 1  | the NVRAM is full now, but this slot is in use
        turn    save_to_nvram, 1        | no room: the manager of saved games is asked, and cannot show itself
        turn    play
        turn    -1                      | asks for nothing: the main game is next
        turn    finish
        program_end
