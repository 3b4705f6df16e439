#!/usr/bin/env bash
# The program finds its disc image, asks for it, or says why it cannot go on.
. "$(dirname "$0")/lib.sh"

start vantorix.exe --headless
check "a headless start without a disc ends with status 1" ended_with 1
check "and says so in the log" logged "FATAL: Could not find the Vantorix disc image."

test_disc demo δίσκος.bin
start vantorix.exe --headless --frames 3 δίσκος.bin
check "a disc is played from a path in any script" ended_with 0
