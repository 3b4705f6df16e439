# Sourced by the tests of the Windows programs: NAME_test.sh BUILD_FOLDER. The programs run through Wine in a virtual
# display, where keys can be pressed and the screen looked at. Each check prints a line; one that fails fails the test.
set -u
build=$(realpath "$1")
export LC_ALL=C.UTF-8 WINEDEBUG=-all
export WINEPREFIX=$build/wine # a desktop of their own: Windows has one, and other tests run theirs unseen

# The program folder: names as players have them, and no disc image of ours in the folders above.
work=$(mktemp -d)
home="$work/1/2/3/4/Spiele für Ωμέγα"
mkdir -p "$home"
cp "$build"/vantorix*.exe "$home"
cd "$home"

Xvfb -displayfd 3 -screen 0 1280x960x24 3>"$work/display" 2>/dev/null &
xvfb=$!
while [ ! -s "$work/display" ] && kill -0 $xvfb; do sleep 0.1; done
export DISPLAY=:$(cat "$work/display")
wineboot --init >/dev/null 2>&1

program= failed=0
finish() {
    wineserver -k # its own prefix only
    kill $xvfb
    wait 2>/dev/null
    rm -rf "$work"
    exit $failed
}
trap finish EXIT

# check "what should be so" COMMAND...: COMMAND gets half a minute to succeed
check() {
    local what=$1 end=$((SECONDS + 30))
    shift
    until "$@"; do
        if [ $SECONDS -ge $end ]; then
            echo "FAILED: $what"
            failed=1
            look "failure $what"
            return 1
        fi
        sleep 0.2
    done
    echo "ok: $what"
}

test_disc() { # the program of tests/disc/programs that it runs, the image's name
    wine "$build/tests/make_test_disc.exe" "$1" disc.new && mv disc.new "$2"
}
start() { # PROGRAM ARGUMENT...
    wine "$@" 2>"$work/stderr" &
    program=$!
}
ended_with() { # STATUS
    ! kill -0 $program 2>/dev/null && { wait $program; [ $? = "$1" ]; }
}
shows() { # TITLE: a window with this title, which then gets the keys
    window=$(xdotool search --onlyvisible --name "^$1" 2>/dev/null | tail -1)
    [ -n "$window" ] && xdotool windowfocus --sync "$window"
}
logged() { grep -qsF -- "$1" saves/recomp.log; }
press() { xdotool key --delay 50 "$@"; }
enter_text() { xdotool type --delay 20 "$1"; }
look() { import -window root "$build/screenshots/$1.png"; } # to see what a person would

mkdir -p "$build/screenshots"
