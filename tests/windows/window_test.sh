#!/usr/bin/env bash
# The player sees the game in its window, and changes how it stands there.
. "$(dirname "$0")/lib.sh"

colour_at() { # X Y: in the window
    import -window "$window" -crop "1x1+$1+$2" +repage -depth 8 txt:- 2>/dev/null | grep -oE '#[0-9A-F]{6}'
}
pixels() { # "X Y COLOUR"...; ? stands for any digit
    local pixel x y colour
    for pixel; do
        read -r x y colour <<<"$pixel"
        [[ $(colour_at "$x" "$y") == $colour ]] || return 1
    done
}
shows_message() { press F3 && import -window "$window" -depth 8 txt:- | grep -q '#FFE070'; }
has_size() { xdotool getwindowgeometry "$window" | grep -q "Geometry: $1"; }
settings() { [ "$(tr '\r\n' '  ' <saves/settings.ini)" = "$1 " ]; }
red=#FF0000 green=#00FF00 blue=#0000FF white=#FFFFFF black=#000000
card=("120 20 $red" "680 20 $green" "120 430 $blue" "680 430 $white") # at 4:3 in the middle of 800 x 450

test_disc test_card card.bin

VX_KEEP_DIRECT3D=1 start vantorix.exe --no-update --size 800x450 card.bin
check "the game has a window" shows 'Vantorix  \[4:3 \+ blurred sides, sharp\]  F2 save, F3 slot, F4 load, F5 invincible, F9 aspect'
check "with the picture in its middle" pixels "${card[@]}"
check "and a dark one of it behind" pixels "50 50 #[78]?0000" "750 50 #00[78]?00"
look direct3d

check "a message tells what a hotkey did" shows_message
for filter in smooth CRT nearest sharp; do
    press F10
    check "the filter changes to $filter" shows "Vantorix  \\[4:3 \\+ blurred sides, $filter\\]"
    check "and shows the picture" pixels "${card[@]}"
done
press F9
check "the sides can be black" pixels "${card[@]}" "50 50 $black"
press F9
check "the picture can be stretched" pixels "5 5 $red" "795 5 $green" "5 445 $blue" "795 445 $white"
press F9
check "or zoomed" shows 'Vantorix  \[zoom to fill width, sharp\]'
check "with messages where they can be seen" shows_message
look zoomed

press F11
check "it can fill the screen" has_size 1280x960
check "with the picture" pixels "5 5 $red" "1275 955 $white"
look fullscreen
press alt+Return
check "and go back" has_size 800x450
press F10 alt+Return
press Escape
check "Escape ends the program" ended_with 0
check "which keeps the settings" settings "aspect=3 filter=1 fullscreen=1"

LP_NUM_THREADS=0 start vantorix.exe --no-update card.bin # one processor draws what a graphics card should
check "where Direct3D is too slow, there comes a simpler picture" shows 'Vantorix  \(GDI\)$'
check "in the same place" has_size 1280x960
check "of the same game" pixels "5 5 $red" "1275 955 $white"
press Escape
check "which ends like the other" ended_with 0

start vantorix_hd.exe --no-update --windowed --size 800x450 --gdi card.bin
check "the player can ask for it" shows 'Vantorix HD  \(GDI\)$'
check "in its middle too" pixels "${card[@]}" "50 50 $black"
look gdi
check "with messages" shows_message
xdotool windowsize --sync "$window" 600 600
check "in windows of any shape" pixels "10 85 $red" "590 515 $white" "10 65 $black" "10 535 $black"
wine taskkill /im vantorix_hd.exe >/dev/null 2>&1 # asks its windows to close
check "closing the window ends the program" ended_with 0

cp vantorix.exe no_direct3d.exe
wine reg add 'HKCU\Software\Wine\AppDefaults\no_direct3d.exe\Direct3D' /v renderer /d no3d /f >/dev/null 2>&1
start no_direct3d.exe --no-update --windowed --size 800x450 card.bin
check "it comes of itself where Direct3D fails" shows 'Vantorix  \(GDI\)$'
check "as the log explains" logged 'Direct3D 11 unavailable (80004005); using GDI'
check "and shows the game" pixels "${card[@]}"
press Escape
check "until Escape" ended_with 0
