/*
 * Sound frames are appended behind 44 empty bytes, and the real WAV header is written over those
 * once the length is known, at closing. Opening a new WAV file closes the one before. A picture is
 * written in one go, from first byte to last, and shares nothing with the sound.
 */
#include "frontend/capture.h"

#include <algorithm>
#include <cstdlib>

#include "runtime/drivers/audio.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"

// ---- WAV

struct wav_header {
    char riff[4] = {'R', 'I', 'F', 'F'};
    u32 size_behind = 0; // of all that follows this field
    char wave_fmt[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    u32 format_size = 16;
    u16 format = 1, channels = 2;
    u32 rate = audio_rate, bytes_a_second = audio_rate * sizeof(stereo_frame);
    u16 bytes_a_frame = sizeof(stereo_frame), bits_a_sample = 16;
    char data[4] = {'d', 'a', 't', 'a'};
    u32 data_size = 0;
};
static_assert(sizeof(wav_header) == 44);

static std::FILE *wav_file;
static u32 wav_frames;
// The sizes in the header have 32 bits. With 4 bytes a frame, (4294967295 - 44) / 4 leaves room
// for 1073741812 frames.
constexpr u32 most_wav_frames = (0xFFFFFFFF - sizeof(wav_header)) / sizeof(stereo_frame); // what the header can tell

void host_wav_open(const std::string &path) {
    host_wav_close();
    wav_file = host_open_file(path, "wb");
    const char room_for_header[sizeof(wav_header)] = {};
    if (wav_file) std::fwrite(room_for_header, sizeof room_for_header, 1, wav_file);
}

void host_wav_write(const stereo_frame *frames, int count) {
    if (!wav_file) return;
    // A static is initialised once, so closing is registered at the first write and not again for
    // later ones.
    [[maybe_unused]] static const int completed_at_exit = std::atexit(host_wav_close);
    const u32 room = most_wav_frames - wav_frames;
    // Counting what fwrite reports keeps the header true when the disk is full. With no room left,
    // zero frames are written.
    wav_frames += std::fwrite(frames, sizeof *frames, std::min<u32>(count, room), wav_file);
}

void host_wav_close() {
    if (!wav_file) return;
    if (wav_frames) {
        wav_header header;
        header.data_size = wav_frames * sizeof(stereo_frame);
        // RIFF does not count its own tag and size, 8 bytes: 1000 frames give 4000 bytes of data
        // and 4036 here.
        header.size_behind = header.data_size + sizeof header - 8;
        std::fseek(wav_file, 0, SEEK_SET);
        std::fwrite(&header, sizeof header, 1, wav_file);
    }
    std::fclose(wav_file);
    wav_file = nullptr;
    wav_frames = 0;
}

// ---- BMP

void host_dump_bmp(const u32 *picture, int width, int height, u64 number) {
    char name[40];
    std::snprintf(name, sizeof name, "/frame_%06llu.bmp", static_cast<unsigned long long>(number));
    std::FILE *file = host_open_file(saves_dir + name, "wb");
    if (!file) return;
    const u32 size = static_cast<u32>(width * height) * 4, header_size = 54, info_size = 40;
    // A negative height tells BMP readers that the top row comes first, as it does in memory.
    const u32 top_row_first = static_cast<u32>(-height), planes_and_depth = 1 | 32 << 16;
    const u32 header[13] = {header_size + size, 0, header_size, info_size, static_cast<u32>(width), top_row_first,
                            planes_and_depth};
    std::fwrite("BM", 2, 1, file);
    std::fwrite(header, sizeof header, 1, file);
    std::fwrite(picture, size, 1, file);
    std::fclose(file);
}
