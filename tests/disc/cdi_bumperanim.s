| In place of the animation at the start: tells what it was given.

        .include "os9.inc"
        program cdi_bumperanim
        .org    0x2E00
        .include "report.inc"

start:  lea     params(pc), a0
        os9_reports "cdi_bumperanim", F$Link
        lea     44(a1), a0              | the video device
        move.l  16(a1), d7              | lines
        bsr     report_number
        report  "in PAL", 20(a1)
        moveq   #0, d1
        os9     F$Exit

params: .asciz  "program_c_params"
        .balign 2
        program_end
