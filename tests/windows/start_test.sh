#!/usr/bin/env bash
# The program finds its disc image, asks for it, or says why it cannot go on.
. "$(dirname "$0")/lib.sh"

start vantorix.exe --headless
check "a headless start without a disc ends with status 1" ended_with 1
check "and says so in the log" logged "FATAL: Could not find the Vantorix disc image."

mkdir Δίσκοι
test_disc demo Δίσκοι/spiel.bin
echo 'FILE "spiel.bin" BINARY' >Δίσκοι/spiel.cue

start vantorix.exe --headless --frames 3 Δίσκοι/spiel.cue
check "a disc is played from a path in any script" ended_with 0

start vantorix.exe --no-update
check "without a disc the program asks for it" shows "Locate the Vantorix disc image"
look dialog
press Escape
check "who cancels is told why the program ends" shows "Recomp fatal error"
look fatal_report
press Return
check "and it ends with status 1" ended_with 1
