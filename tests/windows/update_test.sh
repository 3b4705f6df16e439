#!/usr/bin/env bash
# The player is asked before an update, and told when it fails.
. "$(dirname "$0")/lib.sh"

start "$build/tests/frontend_tests.exe" --gtest_also_run_disabled_tests --gtest_filter='UpdateCheck.*' >"$work/results"
check "an update that the player declines or that is forged is not installed" ended_with 0
[ $failed = 0 ] || cat "$work/results"
