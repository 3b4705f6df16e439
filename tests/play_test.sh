#!/usr/bin/env bash
# What `play` starts. The commands that it uses only pretend here, and `wine` writes down what it is to run.
set -eu
work=$(mktemp -d)
trap 'rm -rf "$work"' EXIT
cp -r "$(dirname "$0")"/../{play,tools} "$work"
cd "$work"

pretend() { # NAME SCRIPT
    printf '#!/bin/sh\n%s\n' "$2" >"commands/$1"
    chmod +x "commands/$1"
}
mkdir commands
pretend dpkg-query 'echo ok installed'
pretend cmake 'mkdir -p build/windows && cd build/windows && touch vantorix.exe vantorix_hd.exe
    echo "CMAKE_HOME_DIRECTORY:INTERNAL=${PWD%/build/*}" >>CMakeCache.txt
    [ $(sort -u CMakeCache.txt | wc -l) = 1 ] # it goes on only where it began'
pretend wine 'test -e "$1" && echo "$@" >started && mkdir -p "$(dirname "$1")/saves"'

starts() { # EXPECTED ARGUMENT...
    local expected=$1
    shift
    PATH=$work/commands:$PATH ./play "$@" >/dev/null
    [ "$(sed "s#$work/##g" started)" = "$expected" ] && return
    echo "FAILED: play $*: $(cat started)"
    exit 1
}
starts "game/vantorix.exe --no-update build/windows/game.bin"
starts "game/vantorix.exe --no-update build/windows/game.bin --gdi" --gdi
starts "game/vantorix_hd.exe --no-update build/windows/game.bin --size 800x600 my disc.bin" --size 800x600 "my disc.bin" --hd

mv "$work" "$work.moved"
work+=.moved
cd "$work"
starts "game/vantorix.exe --no-update build/windows/game.bin"

rm -r build
find . -name saves | grep -q . || { echo "FAILED: saved games went with the build"; exit 1; }
