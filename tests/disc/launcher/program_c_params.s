| The animation's parameters, a data module that the launcher fills in.

        .include "os9.inc"
module: .word   0x4AFC, 1
        .long   module_size, 0
        .long   module_name - module
        .word   0x0555, 0x0400, 0x8001, 0
        .long   0, 0, 0, 0, 0, 0
        .long   data - module
data:   .fill   60
module_name:
        .asciz  "program_c_params"
        .balign 4
        .equ    module_size, . - module
