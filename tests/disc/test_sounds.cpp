#include "tests/disc/test_sounds.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <limits>
#include <numbers>

constexpr int unit_samples = 28;

struct predictor {
    int s1 = 0, s2 = 0;

    int next(int filter, int difference) {
        static constexpr int weights[4][2] = {
            {0,   0  },
            {60,  0  },
            {115, -52},
            {98,  -55}
        };
        const int expected = (weights[filter][0] * s1 + weights[filter][1] * s2 + 32) >> 6;
        s2 = s1;
        return s1 = std::clamp(expected + difference, -32768, 32767);
    }
};

struct sound_unit {
    int parameter;
    int codes[unit_samples];
};

// Tries every filter and shift, and keeps the one that comes closest.
static sound_unit encode_unit(const int *wanted, int bits, predictor &state) {
    const int lowest = -(1 << (bits - 1)), highest = -lowest - 1;
    sound_unit best{};
    predictor best_state;
    double least_error = std::numeric_limits<double>::max();
    for (int parameter = 0; parameter < 0x40; parameter++) {
        const int filter = parameter >> 4, shift = parameter & 15;
        if (shift > 16 - bits) continue;
        const int step = 1 << (16 - bits - shift);
        sound_unit unit{parameter, {}};
        predictor now = state;
        double error = 0;
        for (int i = 0; i < unit_samples; i++) {
            const int expected = predictor(now).next(filter, 0);
            unit.codes[i] = std::clamp((wanted[i] - expected + step / 2) >> (16 - bits - shift), lowest, highest);
            error += std::pow(now.next(filter, unit.codes[i] * step) - wanted[i], 2);
        }
        if (error < least_error) least_error = error, best = unit, best_state = now;
    }
    state = best_state;
    return best;
}

std::vector<u8> encode_sound(const std::function<double(double, int)> &wave, double seconds, int coding) {
    const int bits = coding & eight_bit ? 8 : 4, units = 32 / bits, channels = coding & stereo ? 2 : 1;
    const int rate = coding & rate_18900 ? 18900 : 37800;
    const int groups = static_cast<int>(std::ceil(seconds * rate * channels / (units * unit_samples)));
    std::vector<u8> bytes;
    predictor states[2];
    int at = 0;
    for (int group = 0; group < groups; group++) {
        u8 out[128] = {};
        for (int unit = 0; unit < units; unit++) {
            const int channel = unit % channels;
            int wanted[unit_samples];
            for (int i = 0; i < unit_samples; i++)
                wanted[i] = static_cast<int>(32767 * wave(static_cast<double>(at + i) / rate, channel));
            if (channel == channels - 1) at += unit_samples;

            const sound_unit encoded = encode_unit(wanted, bits, states[channel]);
            out[4 + unit] = static_cast<u8>(encoded.parameter);
            for (int i = 0; i < unit_samples; i++) {
                u8 &byte = out[16 + 4 * i + unit * bits / 8];
                byte |= static_cast<u8>((encoded.codes[i] & ((1 << bits) - 1)) << unit * bits % 8);
            }
        }
        bytes.insert(bytes.end(), out, out + sizeof out);
    }
    return bytes;
}

static double sine(double turns) { return std::sin(2 * std::numbers::pi * turns); }

std::vector<u8> test_tone(double frequency, double seconds, int coding) {
    return encode_sound([=](double t, int channel) { return 0.5 * sine(frequency * (channel + 1) * t); }, seconds,
                        coding);
}

constexpr int sound_every = sectors_per_note;
constexpr std::size_t sound_size = 18 * 128;

// The coding of a note goes on from the one before, and that has ended as this one ends.
std::vector<std::vector<u8>> notes_of(const std::vector<int> &waves) {
    constexpr double seconds = 18 * 8 * 28 / 18900.0;
    std::vector<std::vector<u8>> notes;
    for (const int count : waves) {
        const auto wave = [=](double t, int) { return 0.5 * std::cos(2 * std::numbers::pi * count * t / seconds); };
        const std::vector<u8> twice = encode_sound(wave, 2 * seconds, note_coding);
        notes.emplace_back(twice.begin() + sound_size, twice.begin() + 2 * sound_size);
    }
    return notes;
}

static disc_sector sound_sector(const std::vector<u8> &sound, int number, u8 file, int coding) {
    const auto begin = sound.begin() + number * sound_size;
    return {
        file, 0, audio_sector | form_2 | realtime_sector, static_cast<u8>(coding), {begin, begin + sound_size}
    };
}

std::vector<disc_sector> test_film() {
    constexpr int sectors = 255, record_length = 64;
    constexpr u8 file = test_film_file_number, coding = mono | rate_18900;
    const std::vector<u8> sound = test_tone(300, 4, coding);
    std::vector<disc_sector> film;
    u8 pictures = 0, data = 0;
    for (int i = 0; i < sectors; i++) {
        if (i % sound_every == 0) {
            film.push_back(sound_sector(sound, i / sound_every, file, coding));
        } else if (i % 4 == 1) {
            film.push_back({file, 1, video_sector | form_2 | realtime_sector, 0, std::vector<u8>(2324, ++pictures)});
        } else if (i % 4 == 2) {
            film.push_back({file, 2, data_sector | realtime_sector, 0, std::vector<u8>(2048, ++data)});
        } else {
            film.push_back({file + 1, 1, video_sector | end_of_file_sector, 0, std::vector<u8>(2048, 0xFF)});
        }
        if (i % record_length == record_length - 2) film.back().submode |= end_of_record;
    }
    film.back().submode |= end_of_file_sector;
    return film;
}

void add_sounds(test_disc &disc) {
    disc.add_realtime_file("film", test_film_file_number, test_film());
    disc.add_file("low_tone", test_tone(441, 0.5, mono | rate_18900));
    disc.add_file("high_tone", test_tone(882, 0.5, mono | rate_18900));
}

// Broken chords, four notes a second, over a bass.
static double tune(double t) {
    static constexpr int chords[][4] = {
        {3,  7, 10, 15}, // in semitones above A
        {-2, 2, 5,  10},
        {0,  3, 7,  12},
        {-4, 0, 3,  8 }
    };
    const auto pluck = [](int semitone, double since) {
        return since < 0 ? 0 : sine(220 * std::exp2(semitone / 12.0) * since) * std::exp(-4 * since);
    };
    double height = 0;
    for (int note = static_cast<int>(4 * t), back = 0; back < 4 && note >= 0; note--, back++) {
        const int *chord = chords[note / 8 % 4];
        height += 0.25 * pluck(chord[(note * 3 + note / 32) % 4] + 12, t - note / 4.0);
        if (note % 4 == 0) height += 0.35 * pluck(chord[0] - 12, t - note / 4.0);
    }
    return height;
}

void add_music(test_disc &disc) {
    constexpr int sectors = 75 * 16, coding = mono | rate_18900;
    const std::vector<u8> sound = encode_sound([](double t, int) { return tune(t); }, 17, coding);
    std::vector<disc_sector> music(sectors, {1, 1, data_sector | realtime_sector, 0, {}});
    for (int i = 0; i < sectors; i += sound_every) music[i] = sound_sector(sound, i / sound_every, 1, coding);
    music.back().submode |= end_of_file_sector;
    disc.add_realtime_file("music", 1, music);
}

std::vector<stereo_frame> read_wav(const std::string &path) {
    std::ifstream file(path, std::ios::binary);
    file.seekg(0, std::ios::end);
    std::vector<stereo_frame> frames((static_cast<std::size_t>(file.tellg()) - 44) / sizeof(stereo_frame));
    file.seekg(44);
    file.read(reinterpret_cast<char *>(frames.data()),
              static_cast<std::streamsize>(frames.size() * sizeof(stereo_frame)));
    return frames;
}
