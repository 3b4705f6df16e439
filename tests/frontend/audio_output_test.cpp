// What is heard of a tone when the program and the sound device do not keep step.
#include "frontend/audio_output.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <numeric>
#include <vector>

constexpr double loudness = 16000, turn = 2 * std::numbers::pi * 1000 / audio_rate; // of the tone, in a frame

// The device asks for more every 5 ms. `fields` says how many the program has made at a time in seconds.
struct heard_tone {
    std::vector<double> sound; // from its first frame on
    int in_hand;               // in frames, at the end

    heard_tone(double seconds, double device_rate, const std::function<double(double)> &fields) {
        static sound_queue queue;
        queue = {};
        std::vector<stereo_frame> device;
        std::size_t played = 0;
        const auto in_device = [&] {
            const auto blocks = (device.size() - played + sound_block_frames - 1) / sound_block_frames;
            return static_cast<int>(blocks) * sound_block_frames;
        };
        int made = 0, frames = 0, heard = 0;
        for (double time = 0; time < seconds; time += 0.005) {
            for (; made < fields(time); made++) {
                stereo_frame field[735];
                for (stereo_frame &frame : field)
                    frame.left = frame.right = static_cast<i16>(loudness * std::cos(turn * frames++));
                sound_queue_add(queue, field, 735, in_device());
            }
            for (; heard < device_rate * time; heard++) {
                const double height = played < device.size() ? device[played++].left / loudness : 0;
                if (height || !sound.empty()) sound.push_back(height);
            }
            stereo_frame block[sound_block_frames];
            while (in_device() < sound_blocks * sound_block_frames && sound_queue_take(queue, block, in_device()))
                device.insert(device.end(), block, std::end(block));
        }
        in_hand = queue.count + in_device();
    }

    // A tone has an even bend. A click has a sharper one.
    double sharpest_bend() const {
        double sharpest = 0;
        for (std::size_t i = 1; i + 1 < sound.size(); i++)
            sharpest = std::max(sharpest, std::abs(sound[i - 1] - 2 * sound[i] + sound[i + 1]));
        return sharpest / (turn * turn);
    }
    double silence() const {
        int frames = 0, quiet = 0;
        for (const double height : sound) {
            quiet = std::abs(height) < 0.01 ? quiet + 1 : 0;
            frames += quiet > 10;
        }
        return static_cast<double>(frames) / audio_rate;
    }
    // How far the tone is off its pitch in the worst half second. Waves that a fade has changed do not count.
    double out_of_tune() const {
        double worst = 0, last_rise = 0;
        std::vector<double> waves;
        for (std::size_t i = 1; i < sound.size(); i++) {
            if (sound[i - 1] >= 0 || sound[i] < 0) continue;
            const double rise = static_cast<double>(i) - sound[i] / (sound[i] - sound[i - 1]);
            waves.push_back(rise - last_rise);
            last_rise = rise;
            if (waves.size() < 500) continue;
            std::ranges::sort(waves);
            const double middle = std::accumulate(waves.begin() + 125, waves.end() - 125, 0.0) / 250;
            worst = std::max(worst, std::abs(middle * turn / (2 * std::numbers::pi) - 1));
            waves.clear();
        }
        return worst;
    }
};

TEST(AudioOutput, IsInTuneAndWithoutClicksWhateverTheProgramDoes) {
    const auto steady = [](double time) { return 60 * time; };
    const auto stall = [](double time) { return 60 * (time > 2 && time < 2.2 ? 2 : time); };
    const auto fast = [](double time) { return 60 * (time + 20 * std::clamp(time - 2, 0.0, 1.0)); };
    const auto slow = [](double time) { return 50 * time; };
    const struct {
        const char *when;
        double device_rate;
        std::function<double(double)> fields;
        double longest_silence; // in all
    } cases[] = {
        {"the device is slow",       43950, steady, 0       },
        {"the device is fast",       44250, steady, 0       },
        {"the program stands still", 44100, stall,  0.2     },
        {"time flies for a second",  44100, fast,   0       },
        {"the program is too slow",  44100, slow,   15 * 0.2},
    };
    for (const auto &c : cases) {
        const heard_tone heard(15, c.device_rate, c.fields);
        EXPECT_LT(heard.sharpest_bend(), 1.5) << c.when;
        EXPECT_LE(heard.silence(), c.longest_silence) << c.when;
        EXPECT_LT(heard.out_of_tune(), 0.005) << c.when;
        EXPECT_LT(heard.in_hand, 2 * sound_in_hand) << c.when;
    }
}
