// CD-ROM XA ADPCM. A group of 128 bytes holds eight sound units of 4-bit samples or four of 8-bit samples, 28 samples
// each. A unit's parameter says how far its samples are shifted, and how the sample before them is predicted to go on.
//
//     0    the parameters, once more than needed
//     4    the parameter of unit 0, 1, ...
//     16   for each sample of the units one row of four bytes, with a nibble or a byte for each unit
#include <algorithm>

#include "runtime/drivers/audio.h"
#include "runtime/machine/save_stream.h"

constexpr int unit_samples = 28;

int audio_xa_decode_group(const u8 *group, int coding, xa_decoder &decoder, stereo_frame *frames) {
    static constexpr int weight_1[] = {0, 60, 115, 98}, weight_2[] = {0, 0, -52, -55}; // in 1/64
    const bool eight_bit = (coding >> 4 & 3) == 1, stereo = (coding & 3) == 1;
    const int units = eight_bit ? 4 : 8;

    for (int unit = 0; unit < units; unit++) {
        const int parameter = group[4 + unit], shift = parameter & 15, filter = parameter >> 4 & 3;
        const int channel = stereo ? unit & 1 : 0;
        stereo_frame *frame = frames + (stereo ? unit / 2 : unit) * unit_samples;
        int s1 = decoder.s1[channel], s2 = decoder.s2[channel];

        for (const u8 *row = group + 16; row < group + xa_group_size; row += 4, frame++) {
            const int bits = eight_bit ? row[unit] << 8 : unit & 1 ? row[unit / 2] >> 4 << 12 : row[unit / 2] << 12;
            const int predicted = (weight_1[filter] * s1 + weight_2[filter] * s2 + 32) >> 6;
            const int sample = std::clamp((static_cast<i16>(bits) >> shift) + predicted, -32768, 32767);
            s2 = s1;
            s1 = sample;
            if (channel == 0) frame->left = static_cast<i16>(sample);
            if (channel == 1 || !stereo) frame->right = static_cast<i16>(sample);
        }
        decoder.s1[channel] = s1;
        decoder.s2[channel] = s2;
    }
    return units * unit_samples / (stereo ? 2 : 1);
}

stereo_frame audio_between(stereo_frame a, stereo_frame b, double fraction) {
    return {static_cast<i16>((b.left - a.left) * fraction + a.left),
            static_cast<i16>((b.right - a.right) * fraction + a.right)};
}

void audio_xa_decoder_io(save_stream &stream, xa_decoder &decoder) {
    save_stream_item(stream, decoder);
    for (const i32 sample : {decoder.s1[0], decoder.s1[1], decoder.s2[0], decoder.s2[1]})
        if (sample != static_cast<i16>(sample)) stream.error = save_damaged;
}
