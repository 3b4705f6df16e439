// Guest memory, written like C: records, pointers and arrays. Their numbers lie there big-endian and at any address; to
// read or set one is a load or a store and a byte swap.
//
//     struct play_control : in_guest_memory { u16 status, signal; i32 records; };
//     auto &play = record<play_control>(address);
//     if (play.status & 0x100) play.records--;
#pragma once
#include <array>
#include <bit>
#include <compare>
#include <cstddef>
#include <type_traits>
#include <utility>

#include "runtime/machine/cpu.h"
#include "runtime/machine/log.h"

template <class T> struct big_endian {
    using number = T;
    std::array<u8, sizeof(T)> bytes;

    constexpr big_endian() : bytes() {} // not trivial: none can be declared where a wait would lose it
    constexpr big_endian(T value) : bytes(std::bit_cast<decltype(bytes)>(swap_bytes(value))) {}
    constexpr operator T() const { return swap_bytes(std::bit_cast<T>(bytes)); }
    big_endian &operator=(T value) { return *this = big_endian(value); }
    template <class Call> auto operator=(const Call &call) -> decltype(call.into(*this)) { return call.into(*this); }
};

template <class T>
using in_memory = std::conditional_t<std::is_integral_v<T> && !std::is_same_v<T, char>, big_endian<T>, T>;

// A record may start in the last bytes of guest memory: it ends in the spare room behind them.
template <class T> in_memory<T> &record(u32 address) {
    static_assert(sizeof(in_memory<T>) <= guest_ram_spare);
    return *reinterpret_cast<in_memory<T> *>(ram_at(address));
}
inline u32 address_of(const void *in_ram) {
    const auto address = static_cast<const u8 *>(in_ram) - guest_ram;
    if (address < 0 || address >= guest_ram_size + guest_ram_spare) log_fatal("a host address given to the guest");
    return static_cast<u32>(address);
}

template <class T> struct pointer_to {
    big_endian<u32> address;

    pointer_to() = default;
    constexpr explicit pointer_to(u32 at) : address(at) {}
    constexpr pointer_to(std::nullptr_t) : address(0) {}
    pointer_to(T *in_ram) : address(address_of(in_ram)) {}
    template <class Call> auto operator=(const Call &call) -> decltype(call.into(*this)) { return call.into(*this); }
    explicit operator bool() const { return address != 0; }
    bool operator==(const pointer_to &) const = default;
    T &operator*() const { return record<T>(address); }
    T *operator->() const { return &**this; }
    T &operator[](i32 i) const { return *(*this + i); }
    pointer_to operator+(i32 n) const { return pointer_to(static_cast<u32>(address + n * sizeof(T))); }
    pointer_to operator-(i32 n) const { return *this + -n; }
    i32 operator-(pointer_to p) const { return static_cast<i32>(address - p.address) / static_cast<i32>(sizeof(T)); }
    pointer_to &operator+=(i32 n) { return *this = *this + n; }
    pointer_to operator++(int) { return std::exchange(*this, *this + 1); }
    auto operator<=>(const pointer_to &p) const { return u32{address} <=> u32{p.address}; }
};
template <class T> using pointer = pointer_to<in_memory<T>>;
using text = pointer<char>; // characters up to a NUL

template <class T> pointer<u8> bytes_of(T &in_ram) { return pointer<u8>(address_of(&in_ram)); }

template <class T, u32 Length> struct array {
    in_memory<T> items[Length];

    // What lies before and behind an array is guest memory too.
    in_memory<T> &operator[](u32 i) { return i < Length ? items[i] : pointer<T>(items)[i]; }
    operator pointer<T>() { return items; }
    pointer<T> operator+(i32 n) { return pointer<T>(items) + n; }
};

// Inside a record a number is one in guest memory. A record that begins with another one inherits from it instead: C++
// keeps two members of this kind a byte apart.
struct in_guest_memory {
    using i8 = big_endian<::i8>;
    using u8 = big_endian<::u8>;
    using i16 = big_endian<::i16>;
    using u16 = big_endian<::u16>;
    using i32 = big_endian<::i32>;
    using u32 = big_endian<::u32>;
};

// The arithmetic of numbers in guest memory.
template <class N>
concept guest_number = std::is_integral_v<typename std::remove_cvref_t<N>::number>;
template <guest_number N> using number_in = typename std::remove_cvref_t<N>::number;

template <guest_number N> decltype(auto) operator++(N &&n) { return n = static_cast<number_in<N>>(n + 1); }
template <guest_number N> decltype(auto) operator--(N &&n) { return n = static_cast<number_in<N>>(n - 1); }
template <guest_number N> number_in<N> operator++(N &&n, int) { return static_cast<number_in<N>>(++n - 1); }
template <guest_number N> number_in<N> operator--(N &&n, int) { return static_cast<number_in<N>>(--n + 1); }

// clang-format off
#define GUEST_ARITHMETIC(op)                                                                                           \
    template <guest_number N, class V> decltype(auto) operator op##=(N &&n, const V &v) {                              \
        return n = static_cast<number_in<N>>(n op v);                                                                  \
    }
GUEST_ARITHMETIC(+) GUEST_ARITHMETIC(-) GUEST_ARITHMETIC(*) GUEST_ARITHMETIC(/) GUEST_ARITHMETIC(%)
GUEST_ARITHMETIC(&) GUEST_ARITHMETIC(|) GUEST_ARITHMETIC(^) GUEST_ARITHMETIC(<<) GUEST_ARITHMETIC(>>)
#undef GUEST_ARITHMETIC
