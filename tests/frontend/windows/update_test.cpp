// The update check against a release service of our own on this machine.
#include "frontend/update.h"

#include <winsock2.h>

#include <windows.h>

#include <shellapi.h>

#include <gtest/gtest.h>

#include <map>
#include <thread>

#include "frontend/input.h"
#include "frontend/platform/update.h"
#include "runtime/machine/files.h"
#include "runtime/machine/text.h"

namespace {

// Answers each path with the response given for it, whole, and closes the connection.
struct service {
    std::map<std::string, std::string> responses;
    // Stored before the answer goes out, so a client that has its answer finds its own request
    // here.
    std::string last_request;
    SOCKET listener = INVALID_SOCKET;
    std::thread thread;

    service() {
        WSADATA data;
        WSAStartup(MAKEWORD(2, 2), &data);
        listener = socket(AF_INET, SOCK_STREAM, 0);
        // The port stays 0, which lets Windows choose a free one; address() asks the socket which
        // it is.
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(listener, reinterpret_cast<sockaddr *>(&address), sizeof address);
        listen(listener, 5);
        // Comes last, for serve() needs the listening socket. A client may connect even before the
        // thread gets to accept, since listen already queues it.
        thread = std::thread([this] { serve(); });
    }
    ~service() {
        // This makes the waiting accept fail, which ends the loop in serve(); joining first would
        // wait for ever.
        closesocket(listener);
        thread.join();
    }
    std::string address() const {
        sockaddr_in address{};
        int size = sizeof address;
        getsockname(listener, reinterpret_cast<sockaddr *>(&address), &size);
        return "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }
    void serve() {
        for (SOCKET client; (client = accept(listener, nullptr, nullptr)) != INVALID_SOCKET; closesocket(client)) {
            std::string request;
            char piece[1024];
            // A request can arrive in pieces, so it is read up to the empty line that ends its
            // headers. A GET has no body after that.
            while (request.find("\r\n\r\n") == request.npos) {
                const int length = recv(client, piece, sizeof piece, 0);
                if (length <= 0) break;
                request.append(piece, length);
            }
            last_request = request;
            // The path starts after the four characters of "GET " and ends at the next space: GET
            // /archive HTTP/1.1 gives the 8 characters /archive. A path without a response gets an
            // empty one, and the client sees only a closed connection.
            const std::string path = request.substr(4, request.find(' ', 4) - 4), &response = responses[path];
            send(client, response.data(), static_cast<int>(response.size()), 0);
            shutdown(client, SD_SEND);
        }
    }
};

// missing is added to the announced length but never sent, so that the answer looks cut short.
std::string answer(const std::string &status, const std::string &body, std::size_t missing = 0) {
    return "HTTP/1.1 " + status + "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size() + missing) +
           "\r\n\r\n" + body;
}

const std::string latest = "/repos/korvath/vantorix-static-recomp/releases/latest";
// The length is given because a constructor that looks for the end would stop at the zero byte
// inside.
const std::string archive_bytes("PK\3\4 and\0 more", 14);

} // namespace

TEST(UpdateService, TellsOfTheLatestRelease) {
    service releases;
    upd_release release;
    releases.responses[latest] = answer("200 OK", R"({"tag_name": "v1.1"})");
    ASSERT_TRUE(upd_latest_release(releases.address(), release));
    EXPECT_EQ(release.tag, "v1.1");
    EXPECT_NE(releases.last_request.find("User-Agent: vantorix-updater/1.0.0\r\n"), std::string::npos);
    EXPECT_NE(releases.last_request.find("Accept: application/vnd.github+json\r\n"), std::string::npos);

    // The body is still a good one, so only the status can be the reason to refuse it.
    releases.responses[latest] = answer("403 Forbidden", R"({"tag_name": "v1.1"})");
    EXPECT_FALSE(upd_latest_release(releases.address(), release));
    releases.responses[latest] = "";
    EXPECT_FALSE(upd_latest_release(releases.address(), release));
    EXPECT_FALSE(upd_latest_release("http://127.0.0.1:1", release));
}

TEST(UpdateService, GivesOnlyTheArchiveThatTheReleaseNames) {
    service releases;
    upd_release release{"v1.1", releases.address() + "/archive", platform_sha256(archive_bytes)};
    std::string archive;

    releases.responses["/archive"] = answer("200 OK", archive_bytes);
    ASSERT_TRUE(upd_fetch_archive(release, archive));
    EXPECT_EQ(archive, archive_bytes);

    releases.responses["/archive"] = answer("200 OK", archive_bytes.substr(0, 9), 5);
    EXPECT_FALSE(upd_fetch_archive(release, archive)) << "cut short";
    // Whole and with the right length announced, so only the digest can tell.
    releases.responses["/archive"] = answer("200 OK", archive_bytes + "!");
    EXPECT_FALSE(upd_fetch_archive(release, archive)) << "another file";
    releases.responses["/archive"] = answer("404 Not Found", archive_bytes);
    EXPECT_FALSE(upd_fetch_archive(release, archive));
    releases.responses["/archive"] = answer("200 OK", archive_bytes);
    // The right bytes are served again; without a digest to compare they are refused all the same.
    release.archive_digest = "";
    EXPECT_FALSE(upd_fetch_archive(release, archive)) << "no digest";
}

TEST(UpdateService, SendsNoMoreThanExpected) {
    service releases;
    std::string body;
    const std::string endless(300'000, '!');
    releases.responses["/endless"] = answer("200 OK", endless);
    // The limit is one byte less than the body; a limit of exactly its size, as below, lets it
    // through.
    EXPECT_FALSE(upd_http_get("test", releases.address() + "/endless", endless.size() - 1, body));
    EXPECT_LT(body.size(), endless.size());
    ASSERT_TRUE(upd_http_get("test", releases.address() + "/endless", endless.size(), body));
    EXPECT_EQ(body, endless);
}

// Whoever knows where the installer will lie could put his own there before.
TEST(UpdateFolder, IsANewOneEachTime) {
    const std::string folders[] = {platform_private_folder("vantorix_test_"),
                                   platform_private_folder("vantorix_test_")};
    EXPECT_NE(folders[0], folders[1]);
    for (const std::string &folder : folders) {
        const std::string file = folder + "file";
        EXPECT_NE(folder.find("vantorix_test_"), folder.npos);
        EXPECT_TRUE(host_write_file(file, [](std::FILE *to) { std::fputs("text", to); }));
        EXPECT_EQ(host_read_text(file), "text");
        EXPECT_TRUE(host_remove_file(file));
        EXPECT_TRUE(host_remove_file(folder));
    }
}

// What the next message box says, which is then answered by a key.
static std::string answer_box(WPARAM key) {
    // The box blocks the thread that opened it until it is answered, so this one polls: first for
    // the window, then for its text, and last until it is gone, or the next call could find the
    // same box again.
    HWND box;
    while (!(box = FindWindowW(nullptr, L"Vantorix update"))) Sleep(10);
    wchar_t text[400] = {};
    constexpr int text_control = 0xFFFF;
    while (!GetDlgItemTextW(box, text_control, text, std::size(text))) Sleep(10);
    // Posted rather than sent, so that it passes through the box's own message loop, which turns
    // keys into buttons.
    PostMessageW(box, WM_KEYDOWN, key, 0);
    while (IsWindow(box)) Sleep(10);
    return to_utf8(text);
}

// On a desktop only, where tests/windows runs it.
TEST(UpdateCheck, DISABLED_InstallsNothingButWhatThePlayerWantsAndTheReleaseNames) {
    service releases;
    const auto check = [&](const std::string &digest) {
        releases.responses[latest] =
            answer("200 OK", R"({"tag_name": "v1.1", "assets": [{"digest": "sha256:)" + digest +
                                 R"(", "browser_download_url": ")" + releases.address() + R"(/v-portable.zip"}]})");
        releases.responses["/v-portable.zip"] = answer("200 OK", archive_bytes);
        // upd_thread waits at its message boxes, so it needs a thread of its own while the test
        // answers them.
        return std::thread(upd_thread, releases.address(), "no folder", false);
    };

    std::thread declined = check(platform_sha256(archive_bytes));
    // Return takes the default button, which declines: the last request is still the one for the
    // release.
    EXPECT_EQ(answer_box(VK_RETURN), "Version 1.1 of Vantorix is available (you have 1.0.0).\n\n"
                                     "Download and install it now? The game restarts when it is done.\n"
                                     "Your saves and settings are kept.");
    declined.join();
    EXPECT_EQ(releases.last_request.find("v-portable.zip"), std::string::npos);

    // Y agrees to the download, which then fails on a digest that was not computed from the
    // archive. The game is not told to quit.
    std::thread forged = check(std::string(64, '0'));
    answer_box('Y');
    EXPECT_EQ(answer_box(VK_RETURN), "The update could not be downloaded.");
    forged.join();
    EXPECT_FALSE(quit_flag);
}

TEST(UpdateCommand, HandsOverEveryPathAsItIs) {
    const std::string paths[] = {R"(C:\)",
                                 R"(C:\My games\$HOME [1]\)",
                                 R"(C:\a'b;&|`%PATH%)",
                                 R"(C:\quoted"here)",
                                 R"(back\\"slashes\\)",
                                 "C:\\\xC3\xA4\xCE\xA9",
                                 ""};
    // Windows splits off the program's name by other rules than the arguments, so the paths have
    // to follow one.
    std::string line = "powershell.exe";
    for (const std::string &path : paths) line += ' ' + upd_quoted(path);
    int count;
    wchar_t **arguments = CommandLineToArgvW(to_wide(line).c_str(), &count);
    ASSERT_EQ(count, 1 + static_cast<int>(std::size(paths)));
    for (int i = 1; i < count; i++) EXPECT_EQ(to_utf8(arguments[i]), paths[i - 1]);
    LocalFree(arguments);
}
