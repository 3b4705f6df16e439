| The flight's start-up code, at the head of its module. All else comes from the files beside this one.

        .include "os9.inc"
        program cdi_space, 0x2C00, 0x2000

start:  bsr     main
        moveq   #0, d1
        os9     F$Exit

        .equ    main, module + 0x2FC
        program_end
