| The start-up animation as the game's disc has it, as far as it is not written anew: start-up code, texts and initialised
| data. Where the translated main function takes over, it ends when everything is interpreted.

        .include "os9.inc"
        program cdi_bumperanim
        variable game_data, 0x600
        variable arguments, 32

        .org    0x100
start:  lea     arguments(a6), a0
        move.l  a5, a1
        lea     (a5, d5.l), a2
        moveq   #0, d0
1:      cmpa.l  a2, a1
        bcc.s   3f
        move.l  a1, (a0)+
        addq.l  #1, d0
2:      tst.b   (a1)+
        bne.s   2b
        bra.s   1b
3:      lea     arguments(a6), a0
        move.l  a0, d1
        bra     main

        .org    0x298
main:   moveq   #0, d1
        os9     F$Exit

        .org    0x90C                   | where the code of each act begins, of each early end, of each signal's answer
        .word   0x714-0x90C, 0x786-0x90C, 0x80A-0x90C, 0x87E-0x90C, 0x890-0x90C
        .org    0xC06
        .word   0xB78-0xC06, 0xB86-0xC06, 0xBB6-0xC06, 0xBC6-0xC06, 0xBD8-0xC06
        .org    0x1044
        .word   0xEFE-0x1044, 0xFC8-0x1044, 0xED6-0x1044, 0xFF4-0x1044, 0xFEC-0x1044

        .org    0x10D2
        .asciz  "start_pal.rtf"
        .org    0x10E1
        .asciz  "start_ntsc.rtf"
        .org    0x10F1
        .asciz  "line_event"
params_name:
        .asciz  "program_c_params"
        .balign 2

        initialised 0x4F2
        to_module params_name
        initialised 0x506
        .long   1                       | the first act
        initialised 0x51E
        .long   1, 1, 1                 | the early end has not begun; it fades neither plane
        end_initialised
        program_end
