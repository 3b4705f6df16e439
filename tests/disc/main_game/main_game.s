| The main game's start-up code, at the head of its module. All else comes from the files beside this one.

        .include "os9.inc"
        program cdi_tribes, 0x5800, 0x4000

start:  bsr     main
        moveq   #0, d1
        os9     F$Exit

        .equ    main, module + 0x7034
        program_end
