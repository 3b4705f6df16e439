| In place of the manager of saved games: deletes one file that is none, and tells whether there is room now.

        .include "os9.inc"
        program cdi_nvrui
        .org    0xBC00
        .include "report.inc"

        .equ    SS_Free, 0x43
| Parameters
        .equ    game, 8
        .equ    result, 204
        .equ    bytes, 208              | needed; afterwards: free
        .equ    mode, 212

        .equ    room, 1
        .equ    no_room, 3

start:  lea     params(pc), a0
        os9_reports "cdi_nvrui", F$Link
        move.l  a1, a4
        lea     game(a4), a0
        moveq   #0, d7
        move.w  mode(a4), d7
        bsr     report_number
        report  "needed", bytes(a4)

        lea     small_file(pc), a0
        moveq   #1, d0
        os9     I$Open
        lea     small_file(pc), a0
        bcc.s   1f
        lea     large_file(pc), a0
1:      os9     I$Delete

        lea     nvram(pc), a0
        move.w  #0x81, d0
        os9     I$Open
        moveq   #SS_Free, d1
        os9     I$GetStt
        moveq   #room, d0
        cmp.l   bytes(a4), d2
        bcc.s   2f
        moveq   #no_room, d0
2:      move.l  d0, result(a4)
        move.l  d2, bytes(a4)
        report  "free", d2
        moveq   #0, d1
        os9     F$Exit

params: .asciz  "nvrui_params"
nvram:  .asciz  "/nvr"
small_file:
        .asciz  "/nvr/small"
large_file:
        .asciz  "/nvr/large"
        .balign 2
        program_end
