#include "tests/disc/bumper/start_animation.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "tests/disc/coded_pictures.h"
#include "tests/disc/test_sounds.h"

using bytes = std::vector<u8>;

constexpr int width = 384, height = 240, sector_size = 2324;
constexpr double line_height = 1.2; // in pixels

static void append(bytes &to, const bytes &more) { to.insert(to.end(), more.begin(), more.end()); }
static void append(bytes &to, u32 number) {
    for (int shift : {24, 16, 8, 0}) to.push_back(static_cast<u8>(number >> shift));
}

// ---- the film: rings of light, whose colours wander outwards

constexpr int ring_sectors = 22, pictures_per_ring = 12, film_colours = 120;

static std::vector<u32> film_palette() {
    pixels palette;
    for (int i = 0; i < film_colours; i++) {
        const auto wave = [=](double phase) {
            return static_cast<u32>(127 + 127 * std::sin(2 * std::numbers::pi * (i / double{film_colours} + phase)));
        };
        palette.push_back(wave(0.2) << 16 | wave(0) / 2 << 8 | wave(0.6) / 2);
    }
    return load_colours(palette, 0);
}

static bytes film_picture(int moment) {
    const double sun_y = 300 - 1.5 * moment;
    bytes colours;
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            const double distance = std::hypot((x - width / 2) / line_height, y - sun_y);
            const int ring = std::min(static_cast<int>(std::sqrt(distance / 40)), 3);
            colours.push_back(static_cast<u8>((ring * 30 + film_colours - moment % film_colours) % film_colours));
        }
    }
    return run_lengths(colours, {}).data;
}

struct film {
    bytes rings;              // one buffer behind the other
    std::vector<u32> offsets; // of each picture in its buffer
};

static film make_film(int pictures) {
    film result;
    bytes ring;
    for (int i = 0; i < pictures; i++) {
        result.offsets.push_back(static_cast<u32>(ring.size()));
        append(ring, film_picture(i));
        if (i + 1 < pictures && (i + 1) % pictures_per_ring) continue;
        if (ring.size() > ring_sectors * sector_size) std::abort();
        ring.resize(ring_sectors * sector_size);
        append(result.rings, ring);
        ring.clear();
    }
    return result;
}

// ---- the still picture, and the figure in it: a moon with its phases

static picture scene(const bumper_edition &edition, double phase) {
    picture result = photograph();
    write(result, "VANTORIX", 76, 200, 28, 0xFFF0A0, 0xF06030);
    const double middle_x = edition.x + edition.width / 2, middle_y = edition.y + edition.height / 2, radius = 26;
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < 2 * width; x++) {
            const double right = (x / 2.0 - middle_x) / line_height / radius, up = (middle_y - y) / radius;
            const double towards_us = std::sqrt(std::max(1 - right * right - up * up, 0.0));
            if (towards_us == 0) continue;
            const double light = std::sin(phase) * right - std::cos(phase) * towards_us;
            const u32 shade = static_cast<u32>(60 + 190 * std::clamp(light, 0.0, 1.0));
            result[y * 2 * width + x] = shade << 16 | shade << 8 | shade * 7 / 8;
        }
    }
    return result;
}

struct figure {
    bytes still, frames;
    std::vector<u32> offsets;
};

// The lines' sums are the same behind every frame, since the sky beside the moon is of one colour.
static figure make_figure(const bumper_edition &edition) {
    figure result;
    for (int frame = 0; frame < 15; frame++) {
        const bytes coded = dyuv(scene(edition, frame * 2 * std::numbers::pi / 15), 1).data;
        if (frame == 0) result.still = coded;
        result.offsets.push_back(static_cast<u32>(result.frames.size()));
        for (int y = edition.y; y < edition.y + edition.height; y++) {
            const auto begin = coded.begin() + y * width + edition.x;
            result.frames.insert(result.frames.end(), begin, begin + edition.width);
        }
    }
    result.still.resize(edition.still_sectors * sector_size);
    result.frames.resize(edition.figure_sectors * sector_size);
    return result;
}

// ---- the stream

std::vector<disc_sector> start_animation(const bumper_edition &edition) {
    constexpr int sectors = 705, sound_every = sectors_per_note, ring_time = 30; // in sectors
    constexpr u8 file = 1, film_channel = 15, still_channel = 16, video = video_sector | form_2 | realtime_sector;
    const film film = make_film(edition.pictures);
    const figure figure = make_figure(edition);
    const std::vector<bytes> notes = notes_of({56, 70, 84, 112, 84, 70});

    std::vector<u32> table = film_palette();
    table.resize(edition.instructions, 0x10000000);
    table.insert(table.end(), film.offsets.begin(), film.offsets.end());
    table.insert(table.end(), figure.offsets.begin(), figure.offsets.end());
    bytes table_sector, still = figure.still;
    for (u32 number : table) append(table_sector, number);
    append(still, figure.frames);

    std::vector<disc_sector> stream{
        {file, film_channel, data_sector | realtime_sector, 0, table_sector}
    };
    std::size_t film_at = 0, still_at = 0;
    const auto next = [](const bytes &from, std::size_t &at) {
        const auto begin = from.begin() + at;
        at += sector_size;
        return bytes(begin, begin + sector_size);
    };
    for (int i = 1; i < sectors; i++) {
        if (i % sound_every == 0) {
            const bytes &note = notes[i / sound_every % notes.size()];
            stream.push_back({file, film_channel, audio_sector | form_2 | realtime_sector, note_coding, note});
        } else if (film_at < film.rings.size() && film_at / sector_size * ring_time < std::size_t(i) * ring_sectors) {
            stream.push_back({file, film_channel, video, 0, next(film.rings, film_at)});
            if (film_at == 10 * sector_size) stream.back().submode |= trigger_sector;
        } else if (still_at < still.size()) {
            stream.push_back({file, still_channel, video, 0, next(still, still_at)});
        } else {
            stream.push_back({file, 0, data_sector | realtime_sector, 0, {}});
        }
    }
    stream.back().submode |= end_of_record | end_of_file_sector;
    return stream;
}

void add_start_animation(test_disc &disc) {
    disc.add_realtime_file("start_ntsc.rtf", 1, start_animation(ntsc_edition));
    disc.add_realtime_file("start_pal.rtf", 1, start_animation(pal_edition));
}
