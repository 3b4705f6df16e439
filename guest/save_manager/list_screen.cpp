// The list of all files. It shows three rows, the selected file in the first one, and two arrows go up and down in it. Each
// of its columns has a button above that sorts by it.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

constexpr nvrui_function<void(pointer<ui_line> lines, pointer<field_element> list)> draw_list{nvrui + 0x3DEA};

// ---- the buttons above the columns. That of the column by which the files are sorted stays pressed.

static last_call column_button(pointer<ui_event> event, const event_table &table, i32 column) {
    switch (show_event(event, table, nvrui_sort_column == column ? stays_pressed : follows)) {
    case press:
        if (nvrui_help_mode == 1) return open_screen(event->element->help);
        sort_all_files(column);
        nvrui_sort_column = column;
        select_first_file();
        return nvrui_screen->draw();
    case release: return show_changes();
    default: return {};
    }
}
static last_call name_button(pointer<ui_event> event) {
    return column_button(event, {nvrui + 0x32EC, 20, 58, 96, 176, 220}, name_column);
}
static last_call date_button(pointer<ui_event> event) {
    return column_button(event, {nvrui + 0x34AA, 20, 60, 100, 184, 230}, date_column);
}
static last_call size_button(pointer<ui_event> event) {
    return column_button(event, {nvrui + 0x3674, 20, 60, 100, 184, 230}, size_column);
}
GUEST_LEAF(name_button, nvrui + 0x32C6);
GUEST_LEAF(date_button, nvrui + 0x3484);
GUEST_LEAF(size_button, nvrui + 0x364E);

// ---- the arrows. One that cannot go further only explains itself.

static last_call arrow_button(pointer<ui_event> event, const event_table &table, bool can_move,
                              decltype(next_entry) *move) {
    const pointer<button_element> button(event->element);
    const meaning now = meaning_of(event, table);
    if (now == nothing) return {};
    const bool explains = nvrui_help_mode == 1 && now != leaves && now != draw;
    show_state(button, can_move || explains ? state_after[now] : disabled);
    if (now == release || (now == press && !can_move && !explains)) return show_changes();
    if (now != press) return {};

    if (can_move) nvrui_redraw_pending = 1;
    if (explains) return open_screen(button->help);
    move(&nvrui_current_entry, &nvrui_current_index, &nvrui_current_kind);
    return draw_list(nvrui_file_list->lines, &nvrui_file_list);
}
static last_call up_button(pointer<ui_event> event) {
    return arrow_button(event, {nvrui + 0x37AA, 20, 82, 120, 270, 346}, nvrui_current_index > 0, previous_entry);
}
static last_call down_button(pointer<ui_event> event) {
    const bool can_move = nvrui_current_index < listed_files() - 1;
    return arrow_button(event, {nvrui + 0x3952, 20, 88, 132, 290, 372}, can_move, next_entry);
}
GUEST_LEAF(up_button, nvrui + 0x3784);
GUEST_LEAF(down_button, nvrui + 0x392C);

// ---- the list itself

static last_call draw_this_list(pointer<ui_element> element) {
    const pointer<field_element> list(element);
    return draw_list(list->lines, list);
}
static last_call list_of_files(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x41B8, 0, 0, 16, 36, 48}, explain, draw_this_list);
}
GUEST_LEAF(list_of_files, nvrui + 0x418C);

// The module's own texts for a row, by the kind of file. A protected one has a word in place of its size, or of the date.
struct row_texts {
    u32 date, share, protected_word;
};
constexpr row_texts texts[] = {
    {0x5268, 0x5274, 0     },
    {0x527A, 0x5290, 0x5286},
    {0x52B2, 0x52BE, 0x52A8}
};

static void write_row(pointer<ui_line> name, pointer<file_entry> file, i32 kind) {
    constexpr nvrui_text<0x5260> unknown_file;
    const text date = name->next->words, size = name->next->next->words;
    const auto &[date_format, share_format, protected_word] = chosen_from(texts, kind);
    const bool is_locked = kind != of_unknown_use && file->status & is_protected;
    const auto &[year, month, day, hour, minute] = file->date.items;

    if (kind == of_unknown_use) strncpy(name->words, unknown_file, 20);
    else strncpy(name->words, kind == of_a_game ? file->kind : file->name, 32);
    sprintf(date, in_data_area<char>(date_format), month, day, year);
    sprintf(size, in_data_area<char>(share_format), share_of_file(file));
    if (!is_locked) return;
    if (kind == of_a_program) *size = 0;
    sprintf(kind == of_a_program ? date : size, in_data_area<char>(protected_word));
}

struct list_position : in_guest_memory {
    pointer<file_entry> entry;
    i16 index, kind;
};

// Between files of different kinds is an empty row. That before the programs' files has a heading.
static void fill_rows(pointer<ui_line> line) {
    constexpr nvrui_text<0x5296> heading;
    guest_local<list_position> position;
    auto &[entry, index, kind] = position.value;
    entry = nvrui_current_entry;
    index = nvrui_current_index;
    kind = nvrui_current_kind;
    i32 last_kind = kind;
    bool at_end = !entry;
    for (i32 row = 0; row < 3; row++) {
        const auto name = line;
        for (i32 column = 0; column < 3; column++, line = line->next) line->words[0] = 0;
        if (at_end) continue;
        const bool is_between = kind != last_kind && kind != of_unknown_use;
        last_kind = kind;
        if (is_between) {
            if (kind == of_a_program) strcpy(name->words, heading);
            continue;
        }
        write_row(name, entry, kind);
        at_end = next_entry(&entry, &index, &kind) == -1;
    }
}

// The dates are centred in their column, and the sizes end with theirs.
static void draw_rows(pointer<ui_line> line) {
    const auto draw_next = [&](i32 left, i32 part_before) {
        line = line->next;
        line->x = left + (line->width - text_width(line->words, nvrui_font)) / part_before;
        draw_line(line, nvrui_font);
    };
    for (i32 row = 0; row < 3 && line; row++, line = line->next) {
        draw_line(line, nvrui_font);
        draw_next(386, 2);
        draw_next(480, 1);
    }
}

GUEST_FUNCTION(draw_list, pointer<ui_line> lines, pointer<field_element> list)
    ui_area first_row;
BEGIN:
    fill_rows(lines);
    await(fill_area(list->areas, nvrui_bitmap, nvrui_bitmap_width, 13));
    first_row = *list->areas;
    first_row.bottom = first_row.top + 13;
    await(fill_area(&first_row, nvrui_bitmap, nvrui_bitmap_width, 12));
    draw_rows(list->lines);
END
