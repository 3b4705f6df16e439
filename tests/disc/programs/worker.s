| The child of system_calls: adds the size of its parameters to the shared number, asks for memory that it never returns,
| sets an alarm that nobody will hear, and ends with a status of its own.

        .include "os9.inc"
        program worker
        .include "report.inc"

start:  report  "worker's parameters", d5
        lea     shared(pc), a0
        os9_reports "its link to the data", F$Link
        add.l   d5, (a1)
        move.l  #1000000, d0
        os9_reports "its memory", F$SRqMem
        moveq   #2, d1
        moveq   #9, d2
        moveq   #3, d3
        os9     F$Alarm
        moveq   #10, d0
        os9     F$Sleep
        moveq   #40, d1
        add.l   d5, d1
        os9     F$Exit

shared: .asciz  "shared"
        program_end
