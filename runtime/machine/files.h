// Host files by their UTF-8 names, the same on both hosts.
#pragma once
#include <cstdio>
#include <ctime>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/machine/cpu.h"

std::FILE *host_open_file(const std::string &path, const char *mode);   // as fopen
bool host_seek(std::FILE *file, i64 position);                          // images can be larger than 2 GiB
bool host_remove_file(const std::string &path);                         // false when it is still there
bool host_replace_file(const std::string &from, const std::string &to); // in one step: `to` is the old or the new one
i64 host_file_size(const std::string &path);                            // -1 when there is no such file
bool host_file_time(const std::string &path, std::time_t &modified);    // false when there is no such file
void host_create_folder(const std::string &path);
std::vector<std::string> host_list_files(const std::string &folder); // the names of the plain files in it

std::optional<std::string> host_read_file(const std::string &path, std::size_t longest); // cut off there

std::string host_read_text(const std::string &path); // in UTF-8, see text.h; empty when there is no such file

// The whole new file, safely on the disk, or the old one as it was: wherever the program ends or the disk is full. Until
// it is whole it has a name that ends in `unfinished_file`.
constexpr const char *unfinished_file = "~new";
bool host_write_file(const std::string &path, const std::function<void(std::FILE *)> &write);
bool host_write_file(const std::string &path, std::string_view content);
