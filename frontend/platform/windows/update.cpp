#include "frontend/platform/update.h"
#include "runtime/machine/text.h"

#include <windows.h>

#include <bcrypt.h>
#include <objbase.h>
#include <sddl.h>
#include <winhttp.h>

#include <new>

struct http_handle {
    HINTERNET handle;
    ~http_handle() {
        if (handle) WinHttpCloseHandle(handle);
    }
    operator HINTERNET() const { return handle; }
};

bool upd_http_get(const std::string &agent, const std::string &url, std::size_t most, std::string &body) {
    wchar_t host[256], path[1024];
    URL_COMPONENTS parts{};
    parts.dwStructSize = sizeof parts;
    parts.lpszHostName = host, parts.dwHostNameLength = std::size(host);
    parts.lpszUrlPath = path, parts.dwUrlPathLength = std::size(path);
    if (!WinHttpCrackUrl(to_wide(url).c_str(), 0, 0, &parts)) return false;

    const http_handle session{
        WinHttpOpen(to_wide(agent).c_str(), WINHTTP_ACCESS_TYPE_AUTOMATIC_PROXY, nullptr, nullptr, 0)};
    if (!session) return false;
    WinHttpSetTimeouts(session, 5000, 5000, 10000, 60000);
    const http_handle connection{WinHttpConnect(session, host, parts.nPort, 0)};
    if (!connection) return false;
    const DWORD secure = parts.nScheme == INTERNET_SCHEME_HTTPS ? WINHTTP_FLAG_SECURE : 0;
    const http_handle request{WinHttpOpenRequest(connection, L"GET", path, nullptr, nullptr, nullptr, secure)};
    if (!request) return false;

    DWORD status = 0, size = sizeof status;
    if (!WinHttpSendRequest(request, L"Accept: application/vnd.github+json\r\n", -1, nullptr, 0, 0, 0) ||
        !WinHttpReceiveResponse(request, nullptr) ||
        !WinHttpQueryHeaders(request, WINHTTP_QUERY_STATUS_CODE | WINHTTP_QUERY_FLAG_NUMBER, nullptr, &status, &size,
                             nullptr) ||
        status != 200)
        return false;

    body.clear();
    char piece[65536];
    DWORD length;
    try {
        while (WinHttpReadData(request, piece, sizeof piece, &length) && length) {
            if (length > most - body.size()) return false;
            body.append(piece, length);
        }
    } catch (const std::bad_alloc &) {
        return false;
    }
    return true;
}

// In one call this would be shorter, but then the program would not start on Windows before 10.
std::string platform_sha256(const std::string &bytes) {
    UCHAR digest[32];
    BCRYPT_ALG_HANDLE algorithm = nullptr;
    BCRYPT_HASH_HANDLE hash = nullptr;
    const auto data = reinterpret_cast<UCHAR *>(const_cast<char *>(bytes.data()));
    const bool digested = BCryptOpenAlgorithmProvider(&algorithm, BCRYPT_SHA256_ALGORITHM, nullptr, 0) >= 0 &&
                          BCryptCreateHash(algorithm, &hash, nullptr, 0, nullptr, 0, 0) >= 0 &&
                          BCryptHashData(hash, data, static_cast<ULONG>(bytes.size()), 0) >= 0 &&
                          BCryptFinishHash(hash, digest, sizeof digest, 0) >= 0;
    if (hash) BCryptDestroyHash(hash);
    if (algorithm) BCryptCloseAlgorithmProvider(algorithm, 0);
    if (!digested) return {};
    std::string text;
    for (const UCHAR byte : digest) text += "0123456789abcdef"[byte >> 4], text += "0123456789abcdef"[byte & 15];
    return text;
}

std::string platform_private_folder(const std::string &name_start) {
    wchar_t parent[MAX_PATH + 1] = {}, id[39];
    GUID guid;
    SECURITY_ATTRIBUTES access{sizeof access, nullptr, FALSE};
    // For its owner, the system and administrators; and so for all that will lie in it.
    constexpr const wchar_t *rights = L"D:P(A;OICI;FA;;;OW)(A;OICI;FA;;;SY)(A;OICI;FA;;;BA)";
    if (!GetTempPathW(std::size(parent), parent) || CoCreateGuid(&guid) || !StringFromGUID2(guid, id, std::size(id)) ||
        !ConvertStringSecurityDescriptorToSecurityDescriptorW(rights, SDDL_REVISION_1, &access.lpSecurityDescriptor,
                                                              nullptr))
        return {};
    const std::wstring folder = parent + to_wide(name_start) + std::wstring(id + 1, 36); // without its braces
    const bool created = CreateDirectoryW(folder.c_str(), &access);
    LocalFree(access.lpSecurityDescriptor);
    return created ? to_utf8(folder.c_str()) + '\\' : std::string();
}

unsigned long platform_process_id() { return GetCurrentProcessId(); }

// The shell is the system's own, wherever a program of that name may lie.
bool platform_start_powershell(const std::string &arguments) {
    wchar_t system[MAX_PATH + 1] = {};
    GetSystemDirectoryW(system, std::size(system));
    const std::wstring program = std::wstring(system) + L"\\WindowsPowerShell\\v1.0\\powershell.exe";
    std::wstring command_line = L"powershell.exe " + to_wide(arguments);
    STARTUPINFOW start{};
    start.cb = sizeof start;
    PROCESS_INFORMATION process;
    if (!CreateProcessW(program.c_str(), command_line.data(), nullptr, nullptr, FALSE, CREATE_NO_WINDOW, nullptr,
                        nullptr, &start, &process))
        return false;
    CloseHandle(process.hThread);
    CloseHandle(process.hProcess);
    return true;
}
