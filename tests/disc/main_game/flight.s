| In place of the flight between the areas: begins a new game, lets the main game play it, and leads from the valley to
| the lake or back whenever it returns.

        .include "os9.inc"
        program cdi_space
        .org    0x9800
        .include "game.inc"

        .equ    max_energy, 0x286       | in the game's record

        .equ    lost_life, 3            | how the main game ends, and what the launcher can be asked for
        .equ    new_game, 4
        .equ    play, 5
        .equ    flew_away, 6
        .equ    finish, 12
        .equ    game_over, 13
        .equ    won, 14
        .equ    won_otherwise, 15

start:  bsr     enter_game              | D7: the state
        lea     answers(pc), a0
1:      move.b  (a0)+, d0
        beq.s   2f                      | the last one answers all other states
        cmp.b   d7, d0
        beq.s   2f
        addq.l  #1, a0
        bra.s   1b
2:      move.b  (a0), state(a4)
        cmp.b   #play, (a0)
        bne.s   3f
        cmp.b   #new_game, d7
        beq.s   3f
        bchg    #1, area(a4)            | they have the numbers 0 and 2
        move.l  max_energy(a4), energy(a4)
3:      moveq   #0, d1
        os9     F$Exit

answers:
        .byte   1, new_game             | the launcher has just started
        .byte   new_game, play
        .byte   lost_life, play
        .byte   flew_away, play
        .byte   game_over, new_game
        .byte   won, new_game
        .byte   won_otherwise, new_game
        .byte   0, finish
        program_end
