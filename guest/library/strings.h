// Texts and blocks of guest memory, as the game's C library treats them. They never leave guest memory: address 0 follows
// its last byte, and a text without an end is as long as all of it.
#pragma once
#include "guest/abi/function.h"

i32 strlen(text string);
i32 strcmp(text a, text b);
i32 strncmp(text a, text b, i32 length);
text strchr(text string, i32 character);         // null when it is not there
i32 find_text(text in, text what, i32 from = 1); // positions count from 1; 0 when it is not there

text strcpy(text to, text from);
text strncpy(text to, text from, i32 size); // as long as there is room: zeros fill the rest, if there is one
text strcat(text to, text from);

pointer<u8> memcpy(pointer<u8> to, pointer<u8> from, i32 size); // the blocks may overlap
pointer<u8> memset(pointer<u8> to, i32 value, i32 size);

// %d %i %u %o %x %X %c %s %% with flags, width and precision. These return the length of what they have written.
i32 vsprintf(text to, text format, pointer<i32> values);

template <class... Values> i32 sprintf(text to, text format, Values &&...values) {
    const u32 list[] = {guest::to_register(values)..., 0}; // on the guest's stack, where the game's own calls have it
    for (u32 i = sizeof...(values); i > 0; i--) push(list[i - 1]);
    const i32 length = vsprintf(to, format, pointer<i32>(cpu.a[7]));
    cpu.a[7] += 4 * sizeof...(values);
    return length;
}
