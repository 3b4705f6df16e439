#include "frontend/update.h"

#include <algorithm>
#include <cstdio>
#include <thread>

#include "frontend/edition.h"
#include "frontend/input.h"
#include "frontend/platform/platform.h"
#include "frontend/platform/update.h"
#include "runtime/machine/files.h"
#include "runtime/machine/log.h"
#include "runtime/machine/text.h"

constexpr const char *release_service = "https://api.github.com";
constexpr const char *latest_release = "/repos/korvath/vantorix-static-recomp/releases/latest";
constexpr const char *archive_ending = "-portable.zip";
constexpr const char *box_title = "Vantorix update";
constexpr std::size_t longest_description = 4 << 20, longest_archive = 256 << 20; // in bytes

// Runs when this program has ended. Paths go to .NET as they are, since many of the shell's own commands take brackets
// in them for a pattern. From the moment when the archive's digest is taken, the open file cannot be changed.
constexpr const char *installer = R"(param([int]$WaitPid, [string]$Zip, [string]$Digest, [string]$Dest, [string]$Exe)
$ErrorActionPreference = 'Stop'

$Dest += '\' # without it, the root of a drive is whatever folder was last used there

function Copy-Folder($from, $to) {
    [void][IO.Directory]::CreateDirectory($to)
    foreach ($file in [IO.Directory]::GetFiles($from)) {
        if ([IO.Path]::GetExtension($file) -eq '.ini') { continue }
        [IO.File]::Copy($file, [IO.Path]::Combine($to, [IO.Path]::GetFileName($file)), $true)
    }
    foreach ($folder in [IO.Directory]::GetDirectories($from)) {
        $name = [IO.Path]::GetFileName($folder)
        if ($from -eq $source -and $name -eq 'saves') { continue }
        Copy-Folder $folder ([IO.Path]::Combine($to, $name))
    }
}

try { Wait-Process -Id $WaitPid -Timeout 60 } catch { }
$temporary = [IO.Path]::GetDirectoryName($Zip)
$work = [IO.Path]::Combine($temporary, 'unpacked')
try {
    $package = [IO.File]::OpenRead($Zip)
    $found = [BitConverter]::ToString([Security.Cryptography.SHA256]::Create().ComputeHash($package)) -replace '-'
    if ($found -ne $Digest) { throw 'The downloaded file has been changed.' }
    Add-Type -AssemblyName System.IO.Compression, System.IO.Compression.FileSystem
    $archive = New-Object IO.Compression.ZipArchive $package
    [IO.Compression.ZipFileExtensions]::ExtractToDirectory($archive, $work)
    $source = $work
    $items = [IO.Directory]::GetFileSystemEntries($work)
    if ($items.Count -eq 1 -and [IO.Directory]::Exists($items[0])) { $source = $items[0] }
    Copy-Folder $source $Dest
} catch {
    Add-Type -AssemblyName System.Windows.Forms
    $reason = $_.Exception.GetBaseException().Message
    [void][Windows.Forms.MessageBox]::Show("The update could not be installed: $reason", 'Update')
}
if ($package) { $package.Close() }
try { [IO.Directory]::Delete($temporary, $true) } catch { }

$program = New-Object Diagnostics.ProcessStartInfo $Exe
$program.WorkingDirectory = $Dest
$program.UseShellExecute = $false
[void][Diagnostics.Process]::Start($program)
)";

// The value of the first such key from a place on, and the place behind it; the place is npos when there is none.
static std::string upd_json_string(const std::string &text, const std::string &key, std::size_t &place) {
    const std::size_t at = text.find('"' + key + '"', place);
    const std::size_t begin = at == text.npos ? at : text.find('"', at + key.size() + 2);
    const std::size_t end = begin == text.npos ? begin : text.find('"', begin + 1);
    place = end == text.npos ? end : end + 1;
    return end == text.npos ? std::string() : text.substr(begin + 1, end - begin - 1);
}

upd_release upd_read_release(const std::string &description) {
    std::size_t place = 0;
    upd_release release{upd_json_string(description, "tag_name", place).substr(0, 63), {}, {}};
    place = 0;
    do release.archive = upd_json_string(description, "browser_download_url", place);
    while (place != description.npos && !ends_ignoring_case(release.archive, archive_ending));
    if (release.archive.empty()) return release;

    // Every file has a digest: its own stands between the same braces as its address.
    const std::size_t begin = description.rfind('{', place) + 1, end = description.find('}', place);
    const std::string file = description.substr(begin, end - begin), kind = "sha256:";
    place = 0;
    const std::string digest = upd_json_string(file, "digest", place);
    if (digest.starts_with(kind)) release.archive_digest = digest.substr(kind.size());
    return release;
}

// The agent's name is no static: this thread may still run when the program's end destroys those.
static bool http_get(const std::string &url, std::size_t longest, std::string &body) {
    return upd_http_get(std::string("vantorix-updater/") + program_version, url, longest, body);
}

bool upd_latest_release(const std::string &service, upd_release &release) {
    std::string description;
    if (!http_get(service + latest_release, longest_description, description)) return false;
    release = upd_read_release(description);
    return true;
}

bool upd_is_newer(const std::string &tag, const std::string &version) {
    const char *a = tag.c_str(), *b = version.c_str();
    if (*a == 'v' || *a == 'V') a++;
    const auto next_number = [](const char *&text) {
        unsigned long long number = 0;
        for (; *text >= '0' && *text <= '9'; text++) number = std::min(number * 10 + (*text - '0'), 1ull << 32);
        if (*text == '.') text++;
        return number;
    };
    for (int field = 0; field < 4; field++) {
        const auto mine = next_number(b), theirs = next_number(a);
        if (theirs != mine) return theirs > mine;
    }
    return false;
}

bool upd_fetch_archive(const upd_release &release, std::string &archive) {
    if (release.archive_digest.empty() || !http_get(release.archive, longest_archive, archive)) return false;
    return equal_ignoring_case(platform_sha256(archive).c_str(), release.archive_digest.c_str());
}

// As the started program takes its command line apart: between quotes, only a quote and the backslashes before one are
// special.
std::string upd_quoted(const std::string &argument) {
    std::string quoted = "\"";
    std::size_t backslashes = 0;
    for (const char c : argument) {
        if (c == '"') quoted.append(backslashes + 1, '\\');
        backslashes = c == '\\' ? backslashes + 1 : 0;
        quoted += c;
    }
    return quoted.append(backslashes, '\\') + '"';
}

bool upd_install(const std::string &archive, const std::string &program_folder) {
    const std::string folder = platform_private_folder("vantorix_update_");
    if (folder.empty()) return false;
    const std::string zip = folder + "vantorix-update.zip", script = folder + "vantorix-update.ps1";
    if (host_write_file(zip, archive) && host_write_file(script, installer) &&
        platform_start_powershell("-NoProfile -ExecutionPolicy Bypass -WindowStyle Hidden -File " + upd_quoted(script) +
                                  " -WaitPid " + std::to_string(platform_process_id()) + " -Zip " + upd_quoted(zip) +
                                  " -Digest " + platform_sha256(archive) + " -Dest " + upd_quoted(program_folder) +
                                  " -Exe " + upd_quoted(platform_program_path())))
        return true;
    for (const std::string &left : {zip, script, folder}) host_remove_file(left);
    return false;
}

// It writes to the log at level 0: others are dropped while the main thread runs ahead.
void upd_thread(const std::string &service, const std::string &folder, bool without_asking) {
    upd_release release;
    if (!upd_latest_release(service, release)) {
        log_message(0, "update check: no answer from GitHub");
        return;
    }
    if (!upd_is_newer(release.tag, program_version)) {
        log_message(0, "update check: %s is the latest version", program_version);
        return;
    }
    log_message(0, "update check: version %s is available (this is %s)", release.tag.c_str(), program_version);
    if (release.archive.empty()) return;

    const std::string version = release.tag.substr(release.tag.starts_with('v'));
    const std::string question = "Version " + version + " of Vantorix is available (you have " + program_version +
                                 ").\n\nDownload and install it now? The game restarts when it is done.\n"
                                 "Your saves and settings are kept.";
    if (!without_asking && !platform_ask(box_title, question.c_str())) return;

    std::string archive;
    if (!upd_fetch_archive(release, archive)) {
        platform_message(box_title, "The update could not be downloaded.", icon_warning);
    } else if (!upd_install(archive, folder)) {
        platform_message(box_title, "The update could not be started.", icon_warning);
    } else {
        log_message(0, "update check: installing %s, the game restarts", release.tag.c_str());
        quit_flag = true;
    }
}

void upd_start(const std::string &program_folder, bool without_asking) {
    std::thread(upd_thread, release_service, program_folder, without_asking).detach();
}
