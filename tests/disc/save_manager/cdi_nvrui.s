| The manager of saved games as the game's disc has it, as far as it is not written anew: its start, the tables that tell what
| an event means to an element, and in its data area the texts and the screens. Where the translated main function takes over,
| it ends when everything is interpreted.

        .include "os9.inc"
        program cdi_nvrui, 0x9000

        .org    0x1D6
main:   rts

| ---- events: the pointer comes or leaves, one of its buttons is pressed, released or held, or the element has to be drawn

        .macro  button at, comes, leaves, press, release, draw, nothing
        .org    \at
        .word   \comes, \leaves, \press, \release, \press, \release, \nothing, \nothing, \draw
        .endm
        .macro  other at, press, release, draw, nothing
        .org    \at
        .word   \press, \release, \press, \release, \nothing, \nothing, \draw
        .endm

        other   0x25E8, 16, 30, 42, 82                  | box
        other   0x279C, 16, 30, 42, 50                  | message
        other   0x2804, 16, 54, 66, 128                 | pictures
        other   0x28AC, 16, 54, 66, 86
        other   0x2924, 16, 54, 66, 86
        .org    0x299C                                  | space
        .word   10, 48, 10, 48
        button  0x2A02, 20, 60, 96, 124, 170, 204       | help
        button  0x2AFC, 20, 34, 48, 114, 138, 154       | list
        button  0x2BCC, 20, 36, 52, 96, 124, 358        | exit
        button  0x2D8C, 20, 82, 144, 586, 658, 834      | protect
        button  0x3104, 20, 52, 84, 166, 196, 292       | delete
        button  0x32EE, 20, 58, 96, 176, 220, 252       | sort by name
        button  0x34AC, 20, 60, 100, 184, 230, 264      | by date
        button  0x3676, 20, 60, 100, 184, 230, 264      | by size
        button  0x37AC, 20, 82, 120, 270, 346, 20       | up
        button  0x3954, 20, 88, 132, 290, 372, 20       | down
        other   0x3B28, 16, 40, 56, 216                 | name
        other   0x3C3E, 16, 40, 56, 418                 | description
        other   0x41BA, 16, 36, 48, 60                  | list
        other   0x4230, 16, 38, 50, 156                 | shares
        other   0x4314, 16, 36, 48, 150
        other   0x43E4, 16, 40, 56, 620                 | gauges
        other   0x4698, 16, 40, 56, 616
        button  0x493A, 20, 36, 52, 324, 338, 374       | yes
        button  0x4AE0, 20, 34, 48, 66, 80, 116         | no

        .org    0x58A8
start:  move.l  a6, a5
        clr.l   -(sp)
        clr.l   -(sp)
        bsr     main
        moveq   #0, d1
        os9     F$Exit

| ---- what screens are made of. In place of a label, 0 stands for none.

        .macro  pointer_to label
        .ifc    \label, 0
        .long   0
        .else
        to_data \label
        .endif
        .endm

        .macro  screen name, elements, draw
\name:  to_data \elements
        .long   0
        to_module module+\draw
        .long   0
        .endm

        .macro  element name, next, on_event, help=0, kind=0
\name:  pointer_to \next
        to_data \name\().area
        .word   \kind
        to_module module+\on_event
        pointer_to \help
        .endm
        .macro  area name, left, top, right, bottom
\name\().area:
        .long   0
        .word   \left, \top, \right, \bottom
        .endm

        .macro  colours index                           | disabled, idle, under the pointer, pressed
        .word   1
        .byte   \index, 90, 90, 90, \index, 140, 140, 200, \index, 180, 180, 240, \index, 240, 240, 120
        .endm
        .macro  line name, next, x, y, width
\name:  pointer_to \next
        .fill   52
        .word   12, 1, \x, \y, \width
        .endm
        .macro  picture name, next, id, x, y, width=8, height=2 | the resources have its codes
\name:  pointer_to \next
        .word   \id, \width, \height
        .long   0, 0
        .word   \x, \y
        .endm

        .macro  plain_button name, next, on_event, index, left, top, right, bottom
        element \name, \next, \on_event, explanation
        colours \index
        area    \name, \left, \top, \right, \bottom
        .endm
        .macro  labelled_button name, next, on_event, index, left, top, right, bottom
        element \name, \next, \on_event, explanation
        colours \index
        to_data \name\().line
        line    \name\().line, 0, 0, 0, 150
        area    \name, \left, \top, \right, \bottom
        .endm
        .macro  field name, next, on_event
        element \name, \next, \on_event, explanation
        to_data \name\().1
        .endm
        .macro  number name, next, on_event, y
        element \name, \next, \on_event, explanation
        .long   0
        line    \name\().line, 0, 340, \y, 60
        area    \name, 340, \y-12, 420, \y+2
        .endm
        .macro  gauge name, next, on_event, index, y
        element \name, \next, \on_event, explanation
        .long   0
        .word   1, \index, 12
        area    \name, 430, \y-12, 590, \y+2
        .endm

| ---- the data area

        initialised 4
        .long   0x7FF8                                  | the library wants A5 to stay 8 bytes behind here

        initialised 0x50F8
        .asciz  "525"
        .asciz  "nvrui_params"
        initialised 0x510C
        .asciz  "NVRAM"
        initialised 0x5124
        .asciz  "pictures"
        initialised 0x5132
        .asciz  "/nvr/"
        .asciz  "/nvr/"
        .asciz  "/nvr/"
        .asciz  "csd"
        .asciz  "*"
        .asciz  "*"
        .asciz  "*.nvri"
        initialised 0x5154
        .asciz  "*.prg"
        .asciz  "nvri"
        initialised 0x5160
        .asciz  "prg"
        .asciz  "hidden.nvri"
        initialised 0x5180
        .asciz  "hidden.nvri"
        initialised 0x519C
        .asciz  "hidden.prg"
        initialised 0x51A8
        .asciz  "hidden.prg"
        initialised 0x51B4
        .asciz  "csd"
        .asciz  "hidden"
        initialised 0x51CE
        .asciz  "hidden"
        initialised 0x51E4
        .asciz  "/nvr/"
        .asciz  "Unknown"
        .asciz  "Nobody knows what this"
        initialised 0x520C
        .asciz  "file is good for."
        initialised 0x5224
        .asciz  "It is protected"
        .asciz  "Saved on %d/%d/%d"
        initialised 0x5250
        .asciz  "Another program"
        .asciz  "Unknown"
        .asciz  "%d/%d/%d"
        initialised 0x5274
        .asciz  "%d%%"
        initialised 0x527A
        .asciz  "%d/%d/%d"
        initialised 0x5286
        .asciz  "protected"
        .asciz  "%d%%"
        initialised 0x5296
        .asciz  "Other programs"
        initialised 0x52A8
        .asciz  "protected"
        .asciz  "%d/%d/%d"
        initialised 0x52BE
        .asciz  "%d%%"
        initialised 0x52C4
        .asciz  "%d%%"
        initialised 0x52CA
        .asciz  "%d%%"
        initialised 0x52D0
        .asciz  "resources"
        .asciz  "nvrui_font"
        initialised 0x52E8
        .asciz  "font"
        initialised 0x52F6
        .asciz  "nvrui_large"
        initialised 0x5304
        .asciz  "large"

        initialised 0x5312                             | cursors: hot spot and pattern
        .word   0, 0, 0xFF00, 0xFC00, 0xF800, 0xF800, 0xFC00, 0xCE00, 0x8700, 0x0200, 0, 0, 0, 0, 0, 0, 0, 0
        .word   0, 0, 0x8000, 0xC000, 0xE000, 0xF000, 0xF800, 0xFC00, 0xFE00, 0xF000, 0xD800, 0x1800, 0x0C00, 0, 0, 0, 0, 0

        screen  refusal_screen, refusal_box, 0xE22
        .macro  box name, left, top, width, height
        element \name, \name\().message, 0x25C4
        .word   \left, \top, \width, \height
        area    \name, \left, \top, \left+\width-1, \top+\height-1
        element \name\().message, 0, 0x2778
        .long   0
        .word   14, 1
        .long   0
        to_data \name\().1
        area    \name\().message, \left, \top, \left+\width-1, \top+\height-1
        .endm
        box     refusal_box, 200, 80, 360, 60
refusal_box.1:
        to_data refusal_box.2
        to_data damaged_text
refusal_box.2:
        .long   0
        to_data game_text
damaged_text:
        .asciz  "This file is damaged:"
game_text:
        .asciz  "$"
        initialised 0x53FA
        box     deleted_box, 200, 80, 360, 60
deleted_box.1:
        .long   0
        to_data deleted_text
deleted_text:
        .asciz  "The file is deleted."

        initialised 0x5476
        screen  question_screen, yes_button, 0xE22
        initialised 0x5512
        element yes_button, no_button, 0x490A, explanation
        colours 4
        to_data yes_button.picture
        .long   0
        picture yes_button.picture, 0, 0, 250, 100
        area    yes_button, 250, 100, 330, 120
        element no_button, 0, 0x4ABA, explanation
        colours 5
        to_data no_button.picture
        .long   0
        picture no_button.picture, 0, 0, 430, 100
        area    no_button, 430, 100, 510, 120

| Both screens have these in common, and the same places for them.
        .macro  file_buttons delete, protect, next
        element \delete, \protect, 0x30D8, explanation
        colours 6
        to_data \delete\().picture
        .long   0
        picture \delete\().picture, 0, 0, 380, 190
        area    \delete, 380, 190, 480, 210
        element \protect, \next, 0x2D5E, explanation
        colours 7
        to_data \protect\().released
        .long   0
        picture \protect\().released, \protect\().protected, 0, 270, 190
        picture \protect\().protected, 0, 1, 270, 190
        area    \protect, 270, 190, 370, 210
        .endm
        .macro  description name, description, next
        field   \name, \description, 0x3AF4
        area    \name, 50, 30, 400, 44
        line    \name\().1, 0, 50, 42, 300
        field   \description, \next, 0x3C0A
        area    \description, 50, 48, 330, 84
        line    \description\().1, \description\().2, 50, 58, 240
        line    \description\().2, \description\().3, 50, 70, 240
        line    \description\().3, 0, 50, 82, 240
        .endm
        .macro  shares name, next
        number  \name\().1, \name\().2, 0x4200, 60
        number  \name\().2, \name\().3, 0x42D6, 80
        gauge   \name\().3, \name\().4, 0x43B4, 10, 60
        gauge   \name\().4, \next, 0x465A, 11, 80
        .endm
        .macro  behind_all name, on_event
        element \name, \name\().space, \on_event, 0, 7
        picture \name\().picture, 0, 0, 0, 0, 768, 240
        .long   0
        area    \name, 0, 0, -1, -1
        element \name\().space, 0, 0x297E
        area    \name\().space, 0, 0, 767, 239
        .endm

        initialised 0x55AE
        screen  list_screen, list_help, 0x14A8
        plain_button list_help, list_delete, 0x29DA, 2, 50, 190, 150, 210
        file_buttons list_delete, list_protect, by_name
        plain_button by_name, by_date, 0x32C6, 3, 50, 100, 380, 114
        plain_button by_date, by_size, 0x3484, 8, 386, 100, 470, 114
        plain_button by_size, list_exit, 0x364E, 9, 480, 100, 580, 114
        labelled_button list_exit, arrow_up, 0x2B9C, 1, 500, 190, 700, 210
        plain_button arrow_up, arrow_down, 0x3784, 13, 600, 120, 640, 135
        plain_button arrow_down, list_name, 0x392C, 14, 600, 145, 640, 160
        description list_name, list_description, file_list
        field   file_list, list_shares.1, 0x418C
        area    file_list, 50, 120, 590, 162
        .macro  row n, next, y
        line    file_list.\n, file_list.\n\().date, 50, \y, 320
        line    file_list.\n\().date, file_list.\n\().size, 0, \y, 80
        line    file_list.\n\().size, \next, 0, \y, 100
        .endm
        row     1, file_list.2, 131
        row     2, file_list.3, 145
        row     3, 0, 159
        shares  list_shares, list_background
        behind_all list_background, 0x2906

        initialised 0x5D58
        screen  proposal_screen, proposal_help, 0x1218
        plain_button proposal_help, proposal_delete, 0x29DA, 2, 50, 190, 150, 210
        file_buttons proposal_delete, proposal_protect, proposal_list
        plain_button proposal_list, proposal_exit, 0x2AD4, 3, 160, 190, 260, 210
        labelled_button proposal_exit, proposal_name, 0x2B9C, 1, 500, 190, 700, 210
        description proposal_name, proposal_description, proposal_shares.1
        shares  proposal_shares, proposal_background
        behind_all proposal_background, 0x288E

        screen  explanation, explanation_box, 0xE22
        box     explanation_box, 200, 80, 360, 60
explanation_box.1:
        .long   0
        to_data explaining_text
explaining_text:
        .asciz  "A click there does what it says."

        initialised 0x72CE
        to_data hint
        element hint, 0, 0x27D4
        .word   2, 60, 170
        area    hint, 60, 170, 67, 171
        initialised 0x72FC
        .word   60, 170, 67, 171
        initialised 0x73B0
        picture shared.1, shared.2, 1, 0, 0
        picture shared.2, shared.3, 2, 0, 0
        picture shared.3, shared.4, 3, 0, 0
        picture shared.4, 0, 4, 0, 0
        element elsewhere, 0, 0x297E
        area    elsewhere, 0, 0, 767, 239

        initialised 0x74EA
        .long   426                                     | the size of the work area without files
        initialised 0x7502
        .asciz  "*"

        initialised 0x7F9E
        .asciz  "/nvr"
        initialised 0x7FA4
        .asciz  "*"
        initialised 0x7FA8
        .asciz  "/nvr"
        initialised 0x7FAE
        .asciz  "*.nvri"
        initialised 0x7FB6
        .asciz  "/nvr/"
        initialised 0x7FC2
        .ascii  "eatoinshr dlu-"
        end_initialised
        program_end
