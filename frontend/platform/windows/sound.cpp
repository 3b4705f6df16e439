#include "frontend/platform/sound.h"

#include <windows.h>

#include <mmsystem.h>

#include <algorithm>

static HWAVEOUT device;
static WAVEHDR headers[sound_blocks];
static stereo_frame samples[sound_blocks][sound_block_frames];

bool platform_open_sound(int rate) {
    WAVEFORMATEX format{};
    format.wFormatTag = WAVE_FORMAT_PCM;
    format.nChannels = 2;
    format.nSamplesPerSec = rate;
    format.nAvgBytesPerSec = rate * sizeof(stereo_frame);
    format.nBlockAlign = sizeof(stereo_frame);
    format.wBitsPerSample = 16;
    for (WAVEHDR &header : headers) header.dwFlags = WHDR_DONE;
    return waveOutOpen(&device, WAVE_MAPPER, &format, 0, 0, CALLBACK_NULL) == MMSYSERR_NOERROR;
}

bool platform_sound_block_free(int block) {
    return static_cast<const volatile WAVEHDR &>(headers[block]).dwFlags & WHDR_DONE; // set by the device's thread
}

void platform_play_sound_block(int block, const stereo_frame *frames) {
    WAVEHDR &header = headers[block];
    if (header.dwFlags & WHDR_PREPARED) waveOutUnprepareHeader(device, &header, sizeof header);
    std::copy_n(frames, sound_block_frames, samples[block]);
    header = {};
    header.lpData = reinterpret_cast<char *>(samples[block]);
    header.dwBufferLength = sizeof samples[block];
    waveOutPrepareHeader(device, &header, sizeof header);
    if (waveOutWrite(device, &header, sizeof header))
        header.dwFlags |= WHDR_DONE; // the device is gone: none waits for it
}

void platform_close_sound() {
    waveOutReset(device);
    waveOutClose(device);
}
