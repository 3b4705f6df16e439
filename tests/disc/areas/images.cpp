#include "tests/disc/areas/images.h"

#include <algorithm>

#include "runtime/machine/disc.h"
#include "tests/disc/areas/player.h"
#include "tests/disc/areas/things.h"

// The instructions that load them, without the one that selects their bank
numbers colours_from(u32 first, const pixels &palette, std::size_t count) {
    pixels colours(palette.begin(), palette.end() - 1);
    colours.resize(count);
    const std::vector<u32> instructions = load_colours(colours, first);
    return {instructions.begin() + 1, instructions.end()};
}

// A byte for each pixel, but two for a run of those that are left out
bytes coded(const drawing &image, const pixels &palette, u32 first_colour) {
    const u8 left_out = static_cast<u8>(palette.size() - 1);
    const bytes codes = indices(image.colours, image.width, palette);
    bytes result;
    for (int y = 0; y < image.height; y++) {
        const auto row = codes.begin() + y * image.width, end = row + image.width;
        for (auto at = row; at != end;) {
            if (*at != left_out) {
                result.push_back(static_cast<u8>(first_colour + *at++));
                continue;
            }
            const auto next = std::find_if(at, end, [=](u8 code) { return code != left_out; });
            result.insert(result.end(), {0, static_cast<u8>(next - at)});
            at = next;
        }
    }
    return result;
}

static pixels joined(const std::vector<drawing> &images) {
    pixels all;
    for (const drawing &image : images) all.insert(all.end(), image.colours.begin(), image.colours.end());
    return all;
}

pixels common_palette(const std::vector<drawing> &images, std::size_t size) { return palette_of(joined(images), size); }

bytes images_of_player() {
    std::vector<drawing> images;
    for (int i = 0; i < player_images; i++) images.push_back(image_of_player(i));

    constexpr int number_of_blade = 3; // the game has a colour for each blade
    pixels all = joined(images);
    std::ranges::replace(all, blade_colour, key);
    pixels palette = palette_of(all, 15);
    palette.insert(palette.begin() + number_of_blade, blade_colour);

    constexpr u32 places = 64, data = 256;
    module_part file(28 * disc_sector_size);
    file.longs(0, colours_from(first_player_colour, palette, 16));
    u32 at = 0;
    for (u32 i = 0; i < images.size(); i++) {
        const bytes image = coded(images[i], palette, first_player_colour);
        file.words(places + 2 * i, {at});
        file.put(data + at, image, source_line::current());
        at += static_cast<u32>(image.size());
    }
    return file.content;
}

bytes images_of_things() {
    std::vector<drawing> images;
    for (int kind = 0; kind < 128; kind++) images.push_back(thing(kind));
    const pixels palette = common_palette(images, 30);

    constexpr u32 colours = 32 * 4, row = 2048, quarter = 64;
    bytes sheet(colours + 16 * row);
    module_part instructions(colours);
    instructions.longs(4, colours_from(first_thing_colour, palette, 31));
    std::copy(instructions.content.begin(), instructions.content.end(), sheet.begin());
    for (u32 i = 0; i < images.size(); i++) {
        const bytes codes = indices(images[i].colours, thing_pixels, palette);
        for (u32 y = 0; y < thing_pixels; y++)
            for (u32 x = 0; x < thing_pixels; x++) {
                const u32 cell = i / 16 * 2 * row + i % 16 * 2 * quarter + y / 8 * row + x / 8 * quarter;
                const u32 code = codes[y * thing_pixels + x];
                sheet[colours + cell + y % 8 * 8 + x % 8] = static_cast<u8>(code + 1 < palette.size() ? code + 1 : 0);
            }
    }
    return sheet;
}
