/*
 * Writes sound and pictures through the capture functions and compares the files byte by byte.
 */
#include <gtest/gtest.h>

#include "frontend/capture.h"
#include "runtime/machine/log.h"
#include "tests/support/fresh_machine.h"
#include "tests/support/whole_file.h"

static std::string content(const std::string &name) { return read_file<std::string>(saves_dir + "/" + name); }

// Keeps the zero bytes inside the literal, where a plain conversion would stop, and drops only the
// one at its end.
template <std::size_t Size> static std::string as_it_is(const char (&text)[Size]) { return {text, Size - 1}; }

TEST(Capture, MakesAWavFile) {
    fresh_machine();
    host_wav_open(saves_dir + "/sound.wav");
    const stereo_frame frames[] = {
        {1,      -1   },
        {0x1234, 0    },
        {-32768, 32767}
    };
    // Two writes must add up: 3 frames of 4 bytes give 0x0C, and 0x30 is that plus 36.
    host_wav_write(frames, 2);
    host_wav_write(frames + 2, 1);
    host_wav_close();
    host_wav_write(frames, 3); // nowhere
    EXPECT_EQ(content("sound.wav"),
              as_it_is("RIFF\x30\0\0\0WAVEfmt \x10\0\0\0\1\0\2\0\x44\xAC\0\0\x10\xB1\2\0\4\0\x10\0data\x0C\0\0\0"
                       "\1\0\xFF\xFF\x34\x12\0\0\0\x80\xFF\x7F"));

    host_wav_open(saves_dir + "/silence.wav");
    host_wav_close();
    // Without any frames the 44 bytes of the header stay zero.
    EXPECT_EQ(content("silence.wav"), std::string(44, '\0'));
}

TEST(Capture, MakesPictureFiles) {
    fresh_machine();
    const u32 picture[] = {0x112233, 0x445566};
    // The height is stored as -2, so the rows run from top to bottom.
    host_dump_bmp(picture, 1, 2, 42);
    EXPECT_EQ(content("frame_000042.bmp"),
              as_it_is("BM\x3E\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\1\0\0\0\xFE\xFF\xFF\xFF\1\0\x20\0"
                       "\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0\0"
                       "\x33\x22\x11\0\x66\x55\x44\0"));
}
