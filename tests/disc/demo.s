| What a newcomer sees who starts the program without a disc of his own.

        .include "os9.inc"
        program demo

start:  say     "This disc has no picture yet"
wait:   moveq   #0, d0
        os9     F$Sleep
        bra.s   wait
        program_end
