// make_test_disc PROGRAM IMAGE: writes a disc image that runs a guest program of this folder.
#include <cstdio>

#include "tests/support/test_sounds.h"

int main(int count, char **arguments) {
    if (count != 3) return std::fprintf(stderr, "make_test_disc PROGRAM IMAGE\n"), 1;
    test_disc disc(arguments[1]);
    add_sounds(disc);
    disc.write(arguments[2]);
}
