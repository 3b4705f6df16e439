| The least that a guest program can do.

        .include "os9.inc"
        first_program hello

start:  say     "Hello from the disc"
        moveq   #0, d1
        os9     F$Exit
        program_end
