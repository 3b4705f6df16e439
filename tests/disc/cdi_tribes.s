| In place of the main game: wins some energy and goes on to another area.

        .include "os9.inc"
        program cdi_tribes
        .org    0x20000
        .include "game.inc"

        .equ    leave_for_space, 3

start:  bsr     enter_game
        add.l   #11, energy(a4)
        addq.b  #3, area(a4)
        move.b  #leave_for_space, state(a4)
        moveq   #0, d1
        os9     F$Exit
        program_end
