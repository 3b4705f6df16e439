| The program that the machine starts. It runs `main_program`, which the disc's builder chose, or the one that has the main
| game's name, as its child, and ends with the child's status.
|
| Its code lies behind the last function of the game's own launcher, whose translations take over wherever the machine
| reaches one of their addresses.

        .include "os9.inc"
        program cdi_launcher
        .org    0x5800

start:  lea     main_program(pc), a0
        bsr.s   fork
        bcc.s   wait
        lea     main_game(pc), a0
        bsr.s   fork
        bcs.s   failed
wait:
        os9     F$Wait
        os9     F$Exit

fork:   suba.l  a1, a1
        moveq   #0, d1
        moveq   #0, d2
        moveq   #3, d3
        os9     F$Fork
        rts

failed: say     "the disc has no main_program"
        moveq   #1, d1
        os9     F$Exit

main_program:
        .asciz  "main_program"
main_game:
        .asciz  "cdi_tribes"
        program_end
