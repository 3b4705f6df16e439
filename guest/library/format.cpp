// Formatted output: a '%' begins a conversion, [flags][width][.precision]letter, which takes the next value.

#include <charconv>
#include <string_view>

#include "guest/library/strings.h"

struct conversion {
    bool left, zeros, plus, blank, prefix;
    i32 width, precision; // -1 when there is none
    char letter;
};

// What is being written, and what is still to be read. No text is longer than guest memory.
struct printer {
    text to, format;
    pointer<i32> values;
    i32 length = 0;

    void put(char c) {
        if (length < i32{guest_ram_size} - 1) to[length++] = c;
    }
    void fill(char c, i32 count) {
        while (count-- > 0) put(c);
    }
    i32 value() {
        const i32 next = *values;
        values++;
        return next;
    }

    i32 number() {
        constexpr i32 most = guest_ram_size;
        if (*format == '*') return format++, std::clamp(value(), -most, most);
        i32 number = 0;
        for (; *format >= '0' && *format <= '9'; format++) number = std::min(number * 10 + *format - '0', most);
        return number;
    }

    conversion read_conversion() {
        conversion c{};
        for (;; format++) {
            if (*format == '-') c.left = true;
            else if (*format == '0') c.zeros = true;
            else if (*format == '+') c.plus = true;
            else if (*format == ' ') c.blank = true;
            else if (*format == '#') c.prefix = true;
            else break;
        }
        c.width = number();
        if (c.width < 0) c.left = true, c.width = -c.width;
        c.precision = *format == '.' ? (format++, number()) : -1;
        while (*format == 'l' || *format == 'h') format++;
        c.letter = *format;
        if (c.letter) format++;
        return c;
    }

    // The sign or prefix, then the digits. Zeros go between them, blanks outside.
    void put_number(conversion c, std::string_view sign, u32 magnitude, int base) {
        char digits[32];
        const char *const end = std::to_chars(digits, std::end(digits), magnitude, base).ptr;
        const i32 count = magnitude || c.precision ? static_cast<i32>(end - digits) : 0;
        i32 zeros = std::max(c.precision - count, 0);
        i32 blanks = c.width - static_cast<i32>(sign.size()) - zeros - count;
        if (c.zeros && !c.left && c.precision < 0) zeros = std::max(blanks, 0), blanks = 0;
        if (!c.left) fill(' ', blanks);
        for (const char s : sign) put(s);
        fill('0', zeros);
        for (i32 i = 0; i < count; i++) put(c.letter == 'X' && digits[i] >= 'a' ? digits[i] - 32 : digits[i]);
        if (c.left) fill(' ', blanks);
    }

    void put_text(conversion c, text from) {
        i32 length = 0;
        while (length != c.precision && length < i32{guest_ram_size} && from[length]) length++;
        if (!c.left) fill(' ', c.width - length);
        for (i32 i = 0; i < length; i++) put(from[i]);
        if (c.left) fill(' ', c.width - length);
    }

    void convert(conversion c) {
        switch (c.letter) {
        case 'd':
        case 'i': {
            const i32 n = value();
            const std::string_view sign = n < 0 ? "-" : c.plus ? "+" : c.blank ? " " : "";
            return put_number(c, sign, n < 0 ? -static_cast<u32>(n) : n, 10);
        }
        case 'u': return put_number(c, "", value(), 10);
        case 'o': return put_number(c, c.prefix ? "0" : "", value(), 8);
        case 'x': return put_number(c, c.prefix ? "0x" : "", value(), 16);
        case 'X': return put_number(c, c.prefix ? "0X" : "", value(), 16);
        case 's': return put_text(c, text(value()));
        case 'c':
            if (!c.left) fill(' ', c.width - 1);
            put(static_cast<char>(value()));
            if (c.left) fill(' ', c.width - 1);
            return;
        case 0: return;
        default: put(c.letter); // a '%', or something that this library does not know
        }
    }
};

i32 vsprintf(text to, text format, pointer<i32> values) {
    printer out{to, format, values};
    while (out.format - format < i32{guest_ram_size}) {
        const char c = *out.format;
        if (!c) break;
        out.format++;
        if (c == '%') out.convert(out.read_conversion());
        else out.put(c);
    }
    to[out.length] = 0;
    spend(10 * out.length);
    return out.length;
}
