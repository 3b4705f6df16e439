| What the manager of saved games loads: its colours and pictures, and two fonts. A file of three modules.

        .include "os9.inc"
        .macro  data_module name
\name:  .word   0x4AFC, 1
        .long   \name\().end - \name, 0
        .long   \name\().name - \name
        .word   0x0555, 0x0400, 0x8001, 0
        .long   0, 0, 0, 0, 0, 0
        .long   \name\().data - \name
\name\().name:
        .asciz  "\name"
        .balign 4
\name\().data:
        .endm
        .macro  data_module_end name
        .balign 4
\name\().end:
        .endm

        .equ    row, 2                          | a row of one colour: the colour and 0
        .macro  rows count, colour
        .rept   \count
        .byte   0x80 + \colour, 0
        .endr
        .endm

        data_module resources
        .long   48                              | the sizes of its sections
        .rept   2
        .long   240 * 4, 240 * row
        .endr
        .rept   9
        .long   2 * row
        .endr

        .byte   0, 0, 0, 90, 90, 90, 90, 90, 90, 90, 90, 90, 140, 60, 60, 60, 140, 60, 60, 60, 140, 140, 140, 60
        .byte   90, 90, 90, 90, 90, 90, 0, 0, 0, 0, 0, 0, 40, 40, 60, 60, 60, 90, 200, 200, 200, 255, 255, 255
        .macro  background colour
        .set    offset, 0
        .rept   240
        .long   offset
        .set    offset, offset + row
        .endr
        rows    240, \colour
        .endm
        background 12
        background 13
        .irp    colour, 1, 2, 3, 4, 5, 6, 7, 8, 9
        rows    2, \colour
        .endr
        data_module_end resources

        data_module nvrui_font
        data_module_end nvrui_font
        data_module nvrui_large
        data_module_end nvrui_large
