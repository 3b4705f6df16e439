#include "tests/disc/areas/fields.h"

#include <array>
#include <map>

#include "tests/disc/areas/landscape.h"

// A pixel has the colour of the foremost layer that has one. From the colour the game knows what hides people.
enum { behind_people, water, before_people, layer_count };
using layers = std::array<pixels, layer_count>;
constexpr u32 first_colours[] = {first_cell_colour, first_wave_colour, first_front_colour, spare_colour};

constexpr int first_to_look_at = 128;
constexpr std::size_t most_tiles = 1024;

static layers tile(int code, const scenery &colours, const drawing &behind) {
    layers result;
    result.fill(pixels(cell_size * cell_size, key));
    result[behind_people] = behind.colours;
    const drawing cell = ::cell(code, colours);
    pixels &layer = result[is_in_front(code) ? before_people : is_water(code) ? water : behind_people];
    for (std::size_t i = 0; i < layer.size(); i++)
        if (cell.colours[i] != key) layer[i] = cell.colours[i];
    return result;
}

static bytes coded(const std::vector<layers> &tiles, numbers &colours) {
    pixels all(spare_colour + 1);
    bytes result(tiles.size() * cell_size * cell_size);
    for (int layer = 0; layer < layer_count; layer++) {
        pixels joined;
        for (const layers &tile : tiles) joined.insert(joined.end(), tile[layer].begin(), tile[layer].end());
        const u32 first = first_colours[layer];
        pixels palette = palette_of(joined, first_colours[layer + 1] - first);
        if (layer == water) palette = {std::begin(wave_colours), std::end(wave_colours)}, palette.push_back(key);
        std::copy(palette.begin(), palette.end() - 1, all.begin() + first);
        const bytes numbers = indices(joined, cell_size, palette);
        for (std::size_t i = 0; i < joined.size(); i++)
            if (joined[i] != key) result[i] = static_cast<u8>(first + numbers[i]);
    }
    const std::vector<u32> instructions = load_colours(all, 0);
    colours.assign(instructions.begin(), instructions.end());
    colours[1] = 0x80101018;
    return result;
}

struct tile_set {
    std::vector<layers> tiles;
    std::map<layers, int> known;

    int number_of(const layers &tile) {
        const auto [found, is_new] = known.try_emplace(tile, static_cast<int>(tiles.size()));
        if (is_new) tiles.push_back(tile);
        return found->second;
    }
};

static bytes grid_of(const area &area, const location &location, tile_set &set) {
    const drawing behind = landscape(area, location);
    module_part grid(2 * grid_columns * grid_rows);
    for_each_cell(location, [&](int column, int row, int code) {
        if (code == 0 || code >= first_to_look_at) {
            const drawing here = part(behind, column * cell_size, row * cell_size, cell_size, cell_size);
            code = set.number_of(tile(code, area.colours, here));
        }
        grid.words(static_cast<u32>(2 * (row * grid_columns + column)), {code});
    });
    return grid.content;
}

play_fields fields_of(const area &area) {
    tile_set set;
    for (int code = 0; code < first_to_look_at; code++)
        set.tiles.push_back(tile(code, area.colours, drawing(cell_size, cell_size)));

    play_fields result;
    for (const location &location : area.locations) result.grids.push_back(grid_of(area, location, set));
    if (const auto count = set.tiles.size(); count > most_tiles)
        fail(source_line::current(), std::string(area.name) + " has " + std::to_string(count) + " tiles");
    result.tiles = coded(set.tiles, result.colours);
    return result;
}
