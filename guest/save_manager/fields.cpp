// What the screens tell of the selected file and of the room that the game needs, in words and numbers.

#include "guest/library/strings.h"
#include "guest/save_manager/save_manager.h"

// Fills the text fields about the selected file and the needed room. An event goes through
// answer_event, which opens help on a click in help mode, or draws. Drawing clears the old line
// first, then writes the words into the line's own buffer and has the driver draw them from there.
// Here a text is cut at the longest length and always ended, so the buffer needs room for one
// character more than that.
static void write_line(pointer<ui_line> line, text words, i32 longest) {
    strncpy(line->words, words, longest);
    line->words[longest] = 0;
}

// ---- its name: that of the game, or of the file

constexpr nvrui_function<void(pointer<field_element> field)> draw_name{inside(nvrui + 0x3AF4, 1)};

static last_call draw_this_name(pointer<ui_element> field) { return draw_name(pointer<field_element>(field)); }
static last_call name_field(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x3B26, 0, 0, 16, 40, 56}, explain, draw_this_name);
}
GUEST_LEAF(name_field, nvrui + 0x3AF4);

// Reads the entry without a test, so the caller makes sure that a file is selected.
static text name_of_file() {
    constexpr nvrui_text<0x51EA> unknown;
    if (nvrui_current_kind == of_unknown_use) return unknown;
    return nvrui_current_kind == of_a_game ? nvrui_current_entry->kind : nvrui_current_entry->name;
}

GUEST_FUNCTION(draw_name, pointer<field_element> field)
BEGIN:
    // Clearing comes before the test, so that without a selected file the field is left empty.
    await(clear_line(field->areas, field->lines));
    if (!nvrui_current_entry) return;
    write_line(field->lines, name_of_file(), 32);
    draw_line(field->lines, nvrui_large_font);
END

// ---- what it is: of a saved game the title, on up to two lines, and the date

constexpr nvrui_function<void(pointer<field_element> field)> draw_description{inside(nvrui + 0x3C0A, 1)};

static last_call draw_this_description(pointer<ui_element> field) {
    return draw_description(pointer<field_element>(field));
}
static last_call description_field(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x3C3C, 0, 0, 16, 40, 56}, explain, draw_this_description);
}
GUEST_LEAF(description_field, nvrui + 0x3C0A);

// Needs a chain of up to three lines: the date goes on the line after the title, be that the
// first, second or third.
static void describe_game(pointer<ui_line> line, file_entry &file) {
    constexpr nvrui_text<0x5234> date;
    const auto &[year, month, day, hour, minute] = file.date.items;
    if (file.title[0]) {
        write_line(line, file.title, 40);
        // A failed drawing gives -1, which counts as 0 here, so the next line then starts with the
        // title's beginning.
        const i32 drawn = std::max(draw_line(line, nvrui_font), 0);
        line = line->next;
        // If 18 of 28 characters fitted, the second line gets the 10 from title + 18. It takes 20
        // at most, and what does not fit there is dropped.
        if (strlen(file.title) > drawn) {
            write_line(line, file.title + drawn, 20);
            draw_line(line, nvrui_font);
            line = line->next;
        }
    }
    sprintf(line->words, date, month, day, year);
    draw_line(line, nvrui_font);
}

// The kind is tested before the status. find_entry gives a damaged game the unknown kind, so its
// texts, which may have no end, never reach describe_game. A file that matches no case leaves the
// cleared field empty.
static void describe(pointer<ui_line> line) {
    constexpr nvrui_text<0x51F2> of_unknown_use_1;
    constexpr nvrui_text<0x520C> of_unknown_use_2;
    constexpr nvrui_text<0x5224> is_protected_now;
    constexpr nvrui_text<0x5250> other_programs;
    const auto write = [](pointer<ui_line> line, text words) {
        strcpy(line->words, words);
        draw_line(line, nvrui_font);
    };
    const auto file = +nvrui_current_entry;
    if (nvrui_current_kind == of_unknown_use) {
        write(line, of_unknown_use_1);
        write(line->next, of_unknown_use_2);
    } else if (nvrui_current_kind == of_a_program) write(line, other_programs);
    else if (file->status & is_protected) write(line, is_protected_now);
    else if (file->status & whole_game) describe_game(line, *file);
}

GUEST_FUNCTION(draw_description, pointer<field_element> field)
BEGIN:
    await(clear_line(field->areas, field->lines));
    if (nvrui_current_entry) describe(field->lines);
END

// ---- shares of the NVRAM, in per cent

constexpr nvrui_function<void(pointer<number_element> field, i32 number, text format)> draw_number{
    inside(nvrui + 0x4200, 1)};

static last_call draw_share_of_file(pointer<ui_element> field) {
    return draw_number(pointer<number_element>(field), share_of_file(nvrui_current_entry), nvrui_text<0x52C4>());
}
static last_call draw_needed_share(pointer<ui_element> field) {
    return draw_number(pointer<number_element>(field), needed_share(), nvrui_text<0x52CA>());
}
static last_call share_field(pointer<ui_event> event) {
    return answer_event(event, {nvrui + 0x422E, 0, 0, 16, 38, 50}, explain, draw_share_of_file);
}
static last_call needed_share_field(pointer<ui_event> event) {
    // Without a need the field ignores every event, so a click does not open its help either.
    if (nvrui_mode == without_need) return {};
    return answer_event(event, {nvrui + 0x4312, 0, 0, 16, 36, 48}, explain, draw_needed_share);
}
GUEST_LEAF(share_field, nvrui + 0x4200);
GUEST_LEAF(needed_share_field, nvrui + 0x42D6);

GUEST_FUNCTION(draw_number, pointer<number_element> field, i32 number, text format)
    i32 right;
BEGIN:
    // Clearing starts at line.x, which still is where the previous number began. It therefore has
    // to come before x is moved for the new one.
    await(clear_line(field->areas, &field->line));
    field->number = number;
    sprintf(field->line.words, format, number);
    // Numbers end at the same right edge: with a line width of 40 that is 388, and a text 30 wide
    // begins at 358.
    right = 348 + field->line.width;
    field->line.x = right - text_width(field->line.words, nvrui_font);
    draw_line(&field->line, nvrui_font);
END
