// The host's bad moments, for whatever writes files. Linux only.
#pragma once
#include <functional>

// Another process does it, and is killed before its n-th call of the operating system. False when it was done by then.
bool killed_before_call(int n, const std::function<void()> &work);

// Files cannot grow beyond that size, as on a disk that fills up.
void with_full_disk(int bytes_free, const std::function<void()> &work);
