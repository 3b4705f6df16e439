// Sounds for test discs and soundmaps, and the program's own output to compare them with.
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "runtime/machine/host.h"
#include "tests/disc/test_disc.h"

// What the coding byte of a soundmap or a sector says.
enum sound_coding : u8 { mono = 0, stereo = 0x01, rate_37800 = 0, rate_18900 = 0x04, four_bit = 0, eight_bit = 0x10 };

// ADPCM groups of 128 bytes. The wave gives a channel's height at a time in seconds, from -1 to 1.
std::vector<u8> encode_sound(const std::function<double(double, int)> &wave, double seconds, int coding);

// The same with a tone, at half the highest volume. Stereo has it an octave higher on the right.
std::vector<u8> test_tone(double frequency, double seconds, int coding);

// Notes that fill a sector each, given by their waves. They begin and end at the top of one: so they can follow each other in
// any order, and the smallest pause between them clicks. One lasts as long as so many sectors take to come.
constexpr int note_coding = mono | rate_18900, sectors_per_note = 16;
std::vector<std::vector<u8>> notes_of(const std::vector<int> &waves);

// A film of 3.4 seconds in four records. Channel 0 has its sound, a tone of 300 Hz; the 64 sectors of channel 1 (pictures)
// and 64 of channel 2 (data) are filled with their number there, from 1 on. Sectors of another file lie between.
constexpr u8 test_film_file_number = 1;
std::vector<disc_sector> test_film();

// What the program `sounds` plays: the film, and half a second each of a low tone (441 Hz) and a high one (882 Hz).
void add_sounds(test_disc &disc);

void add_music(test_disc &disc); // 16 seconds for the demo

std::vector<stereo_frame> read_wav(const std::string &path);
