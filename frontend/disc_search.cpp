/*
 * A path given by name is the sole candidate; otherwise the remembered path is tried, then the
 * folders around the working directory and the program. Whatever the way, a file counts when
 * disc_is_cdi_image accepts it, and a cue sheet is first exchanged for the image it names. An
 * empty string means that nothing was found. The dialog stores the path as chosen, so a remembered
 * cue sheet is read anew at the next start.
 */
#include "frontend/disc_search.h"

#include <filesystem>
#include <sstream>

#include "frontend/edition.h"
#include "frontend/platform/platform.h"
#include "frontend/program.h"
#include "frontend/program_settings.h"
#include "runtime/machine/disc.h"
#include "runtime/machine/files.h"
#include "runtime/machine/text.h"

// As players know it from their host: the log shows the paths that are put together here.
static const std::string separator(1, static_cast<char>(std::filesystem::path::preferred_separator));

// A cue sheet names its image, which lies beside it, in a line like: FILE "game.bin" BINARY
static std::string disc_parse_cue(const std::string &cue) {
    std::istringstream lines(host_read_text(cue));
    for (std::string line; std::getline(lines, line);) {
        // In a line without quotes, open + 1 wraps round to 0 and close is npos as well, so the
        // line is passed over.
        const std::size_t open = line.find('"'), close = line.find('"', open + 1);
        if (!line.starts_with("FILE") || close == std::string::npos) continue;
        // Without a slash, npos + 1 is 0 and the folder is empty: "discs/a.cue" leads to
        // "discs/a.bin", but "a.cue" to "a.bin".
        return cue.substr(0, cue.find_last_of("/\\") + 1) + line.substr(open + 1, close - open - 1);
    }
    return cue;
}

static std::string file_meant(const std::string &named) {
    return ends_ignoring_case(named, ".cue") ? disc_parse_cue(named) : named;
}

std::string disc_refusal(const std::string &named) {
    const std::string file = file_meant(named);
    if (host_file_size(file) < 0) return file + "\nThere is no such file.";
    return file + "\nThat file is not a CD-i disc image (raw 2352-byte sectors, .bin with its .cue).";
}

static std::string image_at(const std::string &path) {
    const std::string image = file_meant(path);
    return disc_is_cdi_image(image) ? image : std::string();
}

static std::string disc_scan_bins(const std::string &folder) {
    // The ending is compared first, so files of other kinds are not opened for the test.
    for (const std::string &name : host_list_files(folder))
        if (const std::string path = folder + separator + name;
            ends_ignoring_case(name, ".bin") && disc_is_cdi_image(path))
            return path;
    return {};
}

static std::string remembered_image() {
    const std::string path = host_ini_get("rom").value_or("");
    if (path.empty()) return {};
    // The setting may hold a file or a folder; what has neither ending is taken for a folder.
    return ends_ignoring_case(path, ".cue") || ends_ignoring_case(path, ".bin") ? image_at(path) : disc_scan_bins(path);
}

std::string disc_find_image(const std::string &named) {
    if (!named.empty()) return image_at(named);
    if (const std::string image = remembered_image(); !image.empty()) return image;
    // From each start the search looks in the folder and its four parents, "rom" first: "./rom",
    // ".", "./../rom", "./.." and so on.
    for (std::string folder : {std::string("."), exe_dir})
        for (int level = 0; level < 5; level++, folder += separator + "..")
            for (const std::string &place : {folder + separator + "rom", folder})
                if (const std::string image = disc_scan_bins(place); !image.empty()) return image;
    return {};
}

std::string disc_ask_for_image() {
    for (;;) {
        const std::string chosen = platform_choose_disc("Locate the Vantorix disc image (.cue or .bin)");
        if (chosen.empty()) return {};
        if (const std::string image = image_at(chosen); !image.empty()) {
            host_ini_set("rom", chosen);
            return image;
        }
        platform_message(program_title, disc_refusal(chosen).c_str(), icon_warning);
    }
}
