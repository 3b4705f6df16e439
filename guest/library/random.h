// Chance, as the games have it: a number of eight digits, multiplied and cut off again and again. Its halves are multiplied one
// by one, as in school, since the product would not fit 32 bits. The time of day begins the series.
#pragma once
#include "guest/library/system_calls.h"

struct random_series : in_guest_memory {
    i32 low_factor, high_factor, factor, state;

    static constexpr ::i32 half = 10000, whole = half * half;

    void begin() {
        state = time_of_day() % whole;
        factor = state << 3 | 31415821;
        high_factor = factor / half;
        low_factor = factor % half;
    }
    ::i32 product() const {
        const ::i32 high = state / half, low = state % half;
        return (high * low_factor + low * high_factor) % half * half + low * low_factor;
    }
    ::i32 below(::i32 count) {
        state = (product() + 1) % whole;
        return state / half % std::max(count, 1);
    }
};
