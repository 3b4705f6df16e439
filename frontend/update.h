// Looks for a newer release when the program starts, on a thread of its own, and has it installed if the player wishes:
// the archive is checked against the digest that the release names before anything of it touches the disk.
#pragma once
#include <string>

void upd_start(const std::string &program_folder, bool without_asking);
void upd_thread(const std::string &service, const std::string &program_folder, bool without_asking); // what it starts

// ---- the steps, each without a word to the player

struct upd_release {
    std::string tag;
    std::string archive;        // its address; empty when the release has none for this program
    std::string archive_digest; // SHA-256 in lower-case hexadecimal; empty when none is published
};
bool upd_latest_release(const std::string &service, upd_release &release); // false without an answer
bool upd_is_newer(const std::string &tag, const std::string &version);
bool upd_fetch_archive(const upd_release &release, std::string &archive); // false unless it is what the release names
bool upd_install(const std::string &archive, const std::string &program_folder); // once this program has ended

upd_release upd_read_release(const std::string &description);
std::string upd_quoted(const std::string &argument); // for a command line, where it arrives as it is
