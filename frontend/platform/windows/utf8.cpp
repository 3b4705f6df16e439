#include "frontend/platform/windows/utf8.h"

#include <windows.h>

std::wstring to_wide(const std::string &narrow) {
    const int length = static_cast<int>(narrow.size());
    std::wstring wide(MultiByteToWideChar(CP_UTF8, 0, narrow.data(), length, nullptr, 0), 0);
    MultiByteToWideChar(CP_UTF8, 0, narrow.data(), length, wide.data(), static_cast<int>(wide.size()));
    return wide;
}

std::string to_utf8(const wchar_t *wide) {
    const int length = static_cast<int>(std::char_traits<wchar_t>::length(wide));
    std::string narrow(WideCharToMultiByte(CP_UTF8, 0, wide, length, nullptr, 0, nullptr, nullptr), 0);
    WideCharToMultiByte(CP_UTF8, 0, wide, length, narrow.data(), static_cast<int>(narrow.size()), nullptr, nullptr);
    return narrow;
}
