#include "runtime/machine/text.h"

#include <cstring>

#include "runtime/machine/cpu.h"

#ifdef _WIN32
#include <windows.h>

std::wstring to_wide(const std::string &text) {
    // A name that is no UTF-8 comes from a file that someone wrote in the code page of his Windows.
    const int length = static_cast<int>(text.size());
    int size = MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, text.data(), length, nullptr, 0);
    const UINT code_page = size ? CP_UTF8 : CP_ACP;
    if (!size) size = MultiByteToWideChar(code_page, 0, text.data(), length, nullptr, 0);
    std::wstring wide(size, 0);
    MultiByteToWideChar(code_page, 0, text.data(), length, wide.data(), size);
    return wide;
}

std::string to_utf8(std::wstring_view text) {
    const int length = static_cast<int>(text.size());
    std::string narrow(WideCharToMultiByte(CP_UTF8, 0, text.data(), length, nullptr, 0, nullptr, nullptr), 0);
    WideCharToMultiByte(CP_UTF8, 0, text.data(), length, narrow.data(), static_cast<int>(narrow.size()), nullptr,
                        nullptr);
    return narrow;
}

#endif

// ---- what a player has written

static void append_utf8(std::string &text, u32 character) {
    int more = character < 0x80 ? 0 : character < 0x800 ? 1 : character < 0x10000 ? 2 : 3; // bytes behind the first
    constexpr u8 marks[] = {0, 0xC0, 0xE0, 0xF0};
    text += static_cast<char>(marks[more] | character >> 6 * more);
    while (more--) text += static_cast<char>(0x80 | (character >> 6 * more & 0x3F));
}

static std::string utf8_from_utf16(const std::string &units, bool big_endian) {
    std::string text;
    u32 high_half = 0; // of a character that takes two units
    for (std::size_t i = 0; i + 1 < units.size(); i += 2) {
        const u8 first = units[i], second = units[i + 1];
        const u32 unit = big_endian ? first << 8 | second : second << 8 | first;
        if (unit >> 10 == 0xD800 >> 10) high_half = unit;
        else
            append_utf8(text,
                        unit >> 10 == 0xDC00 >> 10 ? 0x10000 + ((high_half & 0x3FF) << 10 | (unit & 0x3FF)) : unit);
    }
    return text;
}

// A mark at the beginning tells how a text is written. Without one it is UTF-8, or in the code page of the player's
// Windows.
static std::string decoded(const std::string &text) {
    if (text.starts_with("\xFF\xFE")) return utf8_from_utf16(text.substr(2), false);
    if (text.starts_with("\xFE\xFF")) return utf8_from_utf16(text.substr(2), true);
    if (text.starts_with("\xEF\xBB\xBF")) return text.substr(3);
#ifdef _WIN32
    return to_utf8(to_wide(text));
#else
    return text;
#endif
}

std::string text_as_utf8(const std::string &written) {
    std::string text = decoded(written);
    std::erase(text, '\r');
    return text;
}

// ---- names

static char lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; }

bool equal_ignoring_case(const char *a, const char *b) {
    while (*a && lower(*a) == lower(*b)) a++, b++;
    return lower(*a) == lower(*b);
}

bool ends_ignoring_case(const std::string &text, const char *ending) {
    const std::size_t length = std::strlen(ending);
    return text.size() > length && equal_ignoring_case(&text[text.size() - length], ending);
}

std::string lower_case(std::string text) {
    for (char &c : text) c = lower(c);
    return text;
}
