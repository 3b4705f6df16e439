#include "runtime/machine/disc.h"

int disc_open(const std::string &) { return -1; }
int disc_count() { return 0; }
const disc_dir_entry *disc_entry(int) { return nullptr; }
const disc_dir_entry *disc_lookup(const char *) { return nullptr; }
std::vector<u8> disc_read_file(const disc_dir_entry &) { return {}; }
void disc_read_sector(u32, u8 *raw) { std::memset(raw, 0, disc_raw_sector_size); }
