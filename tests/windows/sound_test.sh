#!/usr/bin/env bash
# The program plays its sound on the device of the host, and does without when there is none.
. "$(dirname "$0")/lib.sh"

export PULSE_RUNTIME_PATH=$work/pulse
mkdir "$PULSE_RUNTIME_PATH"
test_disc sounds sounds.bin

start vantorix.exe --no-update --gdi sounds.bin
check "without a device the program says so" logged "waveOutOpen failed; audio disabled"
check "and plays on" logged "a film"
wineserver -k

# Tones of 441, 882, 441 and 300 Hz, for 1/2, 1/2, 1/4 and 3.4 seconds: 1,795 waves. A busy host loses some.
is_heard() {
    local waves
    waves=$(od -An -v -w4 -t d2 "$work/heard" | awk '$1 < -1000 { low = 1 } $1 > 1000 && low { n++; low = 0 } END { print n + 0 }')
    [ "$waves" -gt 1200 ] && [ "$waves" -lt 1850 ]
}

# On a busy host a sound server with real-time threads can be ended by the system: this one has none. Should it end all the
# same, the next try has another.
pulse= recorder=
silence() { [ -z "$pulse" ] || { kill $recorder $pulse; wait $recorder $pulse; }; } 2>/dev/null
trap 'silence; finish' EXIT
plays_on_a_device() {
    silence
    rm -f "$work/heard"
    pulseaudio -n --realtime=no --exit-idle-time=-1 -L "module-null-sink sink_name=device rate=44100" \
        -L module-native-protocol-unix 2>/dev/null &
    pulse=$!
    until pactl info >/dev/null 2>&1; do kill -0 $pulse || return; sleep 0.1; done
    parec --device device.monitor --latency-msec=20 --format=s16le --rate=44100 --channels=2 \
        >"$work/heard" 2>/dev/null &
    recorder=$!
    until [ -s "$work/heard" ]; do kill -0 $recorder || return; sleep 0.1; done # it begins two seconds late

    rm saves/recomp.log
    start vantorix.exe --no-update --gdi --frames 320 sounds.bin
    wait $program && logged "-- the end" && is_heard
}
check "with a device its sound is heard there" plays_on_a_device
