#!/usr/bin/env bash
# The program finds its disc image, asks for it, or says why it cannot go on.
. "$(dirname "$0")/lib.sh"

start vantorix.exe --headless
check "a headless start without a disc ends with status 1" ended_with 1
check "and says so in the log" logged "FATAL: Could not find the Vantorix disc image."

start vantorix.exe --no-update
check "without a disc the program asks for it" shows "Locate the Vantorix disc image"
look dialog
press Escape
check "who cancels is told why the program ends" shows "Recomp fatal error"
look fatal_report
press Return
check "and it ends with status 1" ended_with 1

mkdir discs
test_disc demo discs/game.bin
echo 'FILE "game.bin" BINARY' >discs/game.cue
echo 'no disc' >discs/other.bin

start vantorix.exe --no-update --frames 60
check "the program asks again" shows "Locate the Vantorix disc image"
enter_text 'discs\other.bin'
press Return
check "what is no disc is refused" shows "Vantorix"
look refused
press Return
check "and another one asked for" shows "Locate the Vantorix disc image"
enter_text game.cue # the dialog has stayed in that folder
press Return
check "the disc is played" ended_with 0

start vantorix_hd.exe --headless --frames 3
check "and found again" ended_with 0
check "under its name in any script" logged "Spiele für Ωμέγα\\discs\\game.bin"
