#!/usr/bin/env bash
# A newcomer has a folder with both programs and a disc image, and nothing else.
. "$(dirname "$0")/lib.sh"

cp "$build/game.bin" .

colourful() { [ "$(import -window "$window" -depth 8 rgb:- | od -An -v -w3 -t x1 | sort -u | wc -l)" -gt 500 ]; }
reaches_panel() { press z && logged "I\$Open 'tunes'"; } # its music

# By GDI, since where the processor has to draw for Direct3D, the program gives it up, and its window with it.
start vantorix.exe --no-update --gdi --size 800x450
check "the game begins" shows Vantorix
check "with a picture" colourful
look game_begins
check "the player cuts the opening short" reaches_panel
check "and sees where he is" colourful
look game_panel
press F2
check "there he saves" logged "Saved to slot 1"
press Escape
check "and ends the game" ended_with 0

start vantorix_hd.exe --no-update --gdi --size 800x450 --frames 2400
check "the HD edition begins, too" shows 'Vantorix HD'
press F4
check "and goes on where the other has saved" logged "Loaded slot 1"
check "with its picture" colourful
look game_panel_hd
xdotool keydown Tab
check "Tab lets time fly" ended_with 0
xdotool keyup Tab

# ---- damaged disc images

: >empty.bin
head -c 150000 game.bin >cut.bin
start vantorix.exe --no-update empty.bin
check "an empty disc image is refused" shows "Recomp fatal error"
press Return
check "which ends the program" ended_with 1
check "with a reason" logged "That file is not a CD-i disc image"
start vantorix_hd.exe --no-update cut.bin
check "where the game's programs are cut off, the player is told so" shows "Recomp fatal error"
look game_cut_off
press Return
check "before the program ends" ended_with 1
check "and why" logged "FATAL: program module 'cdi_space' cannot be started from the disc"

dd if=/dev/urandom of=game.bin bs=1M seek=4 count=200 conv=notrunc 2>/dev/null
start vantorix.exe --headless --fuzz 1 --frames 5000 game.bin
check "nonsense for pictures and sounds can be played" ended_with 0
