#include "tests/disc/areas/sounds.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tests/disc/areas/games.h"
#include "tests/disc/test_sounds.h"

constexpr int coding = mono | rate_18900;
constexpr std::size_t group_size = 128, sound_size = 18 * group_size; // of a sector

static double sine(double turns) { return std::sin(2 * std::numbers::pi * turns); }
static double hiss(double t) { return std::fmod(std::abs(std::sin(t * 91817) * 47453), 2) - 1; }

// ---- effects: a tone that slides, with some noise, and dies away

struct effect {
    double seconds, first_pitch, last_pitch, noise, loudness;
};
constexpr effect effects[] = {
    {0.06, 900,  900,  0,   0.6}, // click
    {0.05, 130,  90,   0.5, 0.2}, // steps
    {0.05, 110,  80,   0.5, 0.2},
    {0.20, 260,  620,  0,   0.6}, // jump
    {0.35, 160,  90,   0.3, 0.6}, // door
    {0.30, 300,  900,  0.1, 0.6}, // leap
    {0.12, 500,  200,  0.7, 0.6}, // strikes
    {0.16, 350,  120,  0.7, 0.6},
    {0.10, 600,  260,  0.7, 0.6},
    {0.14, 900,  2400, 0.5, 0.6},
    {0.10, 400,  400,  0,   0.6},
    {0.50, 700,  500,  0,   0.6}, // alarm
    {0.08, 90,   70,   0.6, 0.2}, // crawling
    {0.08, 80,   60,   0.6, 0.2},
    {0.20, 440,  440,  0,   0.6},
    {0.15, 100,  40,   0.4, 0.6}, // thud
    {0.30, 500,  250,  0,   0.6}, // cry
    {0.20, 300,  300,  0.2, 0.6},
    {0.08, 240,  200,  0.5, 0.3}, // rope
    {0.06, 700,  600,  0.2, 0.3}, // ladder
    {0.06, 170,  150,  0.3, 0.6}, // steps, lift, slide
    {0.12, 220,  235,  0,   0.6},
    {0.15, 900,  400,  0.8, 0.6},
    {0.25, 520,  1040, 0,   0.6},
    {0.25, 1040, 520,  0,   0.6},
};

static std::vector<u8> encode(const effect &effect) {
    return encode_sound(
        [&](double t, int) {
            const double share = t / effect.seconds;
            const double turns = t * (effect.first_pitch + share * (effect.last_pitch - effect.first_pitch) / 2);
            const double height = sine(turns) * (1 - effect.noise) + hiss(t) * effect.noise;
            return effect.loudness * height * std::max(1 - share, 0.0);
        },
        effect.seconds, coding);
}

std::vector<u8> sound_effects() {
    std::vector<u8> result;
    for (const effect &effect : effects) {
        const std::vector<u8> sound = encode(effect);
        result.insert(result.end(), sound.begin(), sound.end());
    }
    return result;
}

std::vector<i64> groups_of_effects() {
    std::vector<i64> counts;
    for (const effect &effect : effects) counts.push_back(static_cast<i64>(encode(effect).size() / group_size));
    return counts;
}

// ---- clips

// Somebody who speaks, but you don't get a word: vowels are what the mouth leaves of a low voice.
static double mumbling(double t, int number) {
    static constexpr double vowels[][2] = {
        {730, 1090},
        {530, 1840},
        {390, 1990},
        {570, 840 },
        {440, 1020}
    };
    const int syllable = static_cast<int>(t * 6);
    const auto &vowel = vowels[(syllable * 3 + number) % 5];
    const double pitch = 110 + 9 * (number % 7) + 12 * sine(t * 0.7 + number);
    double height = 0;
    for (int i = 1; i < 24; i++)
        for (const double formant : vowel)
            height += sine(i * pitch * t) / (1 + std::pow((i * pitch - formant) / 90, 2));
    const double within = t * 6 - syllable;
    return 0.2 * height * std::sin(std::numbers::pi * within) * (syllable % 5 != 4);
}

static double tinkling(double t, int number) {
    const int note = static_cast<int>(t * 8);
    const double since = t - note / 8.0, pitch = 520 * std::exp2((note * (number + 3) % 5 * 5 % 12) / 12.0);
    return 0.4 * sine(pitch * since) * std::exp(-12 * since);
}

static double rustling(double t, int number) {
    return 0.25 * hiss(t) * (0.5 + 0.5 * sine(t * (1 + number % 5))) +
           0.2 * sine(t * (60 + 20 * number)) * std::exp(-6 * t);
}

using voice = double(double t, int number);

static disc_sector sound_sector(const std::vector<u8> &sound, std::size_t n, int channel) {
    const auto begin = sound.begin() + std::min(n * sound_size, sound.size());
    const auto end = sound.begin() + std::min((n + 1) * sound_size, sound.size());
    return {
        1, static_cast<u8>(channel), audio_sector | form_2 | realtime_sector, coding, {begin, end}
    };
}

static void add_clip_file(test_disc &disc, const std::string &name, voice &voice) {
    constexpr int length = 4; // sectors: 0.85 seconds
    std::vector<disc_sector> sectors(clips_in_file * length);
    for (int number = 0; number < clips_in_file; number++) {
        const auto sound = encode_sound([&](double t, int) { return voice(t, number); }, 0.85, coding);
        const int channel = clip_channel(number);
        for (int i = 0; i < length; i++) sectors[clips_in_file * i + channel] = sound_sector(sound, i, channel);
        sectors[clips_in_file + channel].submode |= trigger_sector; // nobody has to wait for the rest
        sectors[clips_in_file * (length - 1) + channel].submode |= end_of_record;
    }
    sectors.back().submode |= end_of_file_sector;
    disc.add_realtime_file(name, 1, sectors);
}

// The reels' symbols lie far behind the chapters.
static void add_symbols(std::vector<disc_sector> &file) {
    constexpr std::size_t place = 80354, count = 18;
    std::vector<u8> symbols = symbols_of_reels();
    symbols.resize(count * disc_sector_size);
    file.resize(place);
    for (auto at = symbols.begin(); at != symbols.end(); at += disc_sector_size)
        file.push_back({
            1, 0, data_sector | realtime_sector, 0, {at, at + disc_sector_size}
        });
    file.back().submode |= end_of_record;
}

static void add_chapters(test_disc &disc) {
    constexpr int channel = 15, length = chapter_sector(1) - chapter_sector(2);
    std::vector<disc_sector> sectors(chapters * length, {1, 0, data_sector | realtime_sector, 0, {}});
    for (int chapter = 1; chapter <= chapters; chapter++) {
        const auto sound = encode_sound([&](double t, int) { return mumbling(t, chapter); }, 1.2, coding);
        for (int i = 0; i < length; i += clips_in_file)
            sectors[chapter_sector(chapter) + i] = sound_sector(sound, i / clips_in_file, channel);
        sectors[chapter_sector(chapter) + length - clips_in_file].submode |= end_of_record;
    }
    add_symbols(sectors);
    sectors.back().submode |= end_of_file_sector;
    disc.add_realtime_file("chapters", 1, sectors);
}

void add_clips(test_disc &disc) {
    add_clip_file(disc, "advice", tinkling);
    add_clip_file(disc, "noises", rustling);
    add_clip_file(disc, "comments", mumbling);
    add_chapters(disc);
}

void add_film(test_disc &disc, const std::string &name) { add_clip_file(disc, name, mumbling); }
