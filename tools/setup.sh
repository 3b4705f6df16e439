# Sourced by `play` and `test`: what both need to have installed, and how they build.
build_tools=(cmake ninja-build g++ ccache googletest binutils-m68k-linux-gnu g++-mingw-w64-x86-64-posix wine wine64)
export WINEDEBUG=${WINEDEBUG:--all}

# Installs the Debian packages that are missing.
need() {
    local missing=() as_root=()
    for package in "$@"; do
        dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
    done
    [ ${#missing[@]} = 0 ] && return
    [ "$(id -u)" = 0 ] || as_root=(sudo)
    echo "installing ${missing[*]}"
    "${as_root[@]}" apt-get update -qq
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -qq -y --no-install-recommends "${missing[@]}" >/dev/null
}

# Says nothing unless something is wrong. Without targets it builds all.
build() {
    local folder=build/$1 options=$2 log=build/$1.log
    shift 2
    mkdir -p build
    # CMake refuses to go on where the project was moved or copied.
    [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null)" -ef . ] || rm -rf "$folder"
    echo "building $folder"
    if ! { cmake -S . -B "$folder" -G Ninja $options && cmake --build "$folder" --target "${@:-all}"; } >"$log" 2>&1; then
        cat "$log"
        return 1
    fi
}
build_native() { build native "-DVANTORIX_SANITIZE=ON -DCMAKE_BUILD_TYPE=Debug" "$@"; }
build_windows() { build windows "--toolchain cmake/windows.cmake" "$@"; }
