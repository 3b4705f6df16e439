/*
 * Checks two steps of the updater on text alone, without a network: whether a release's tag is
 * newer than 1.0.0, and what is read from the JSON that describes a release.
 */
#include "frontend/update.h"

#include <gtest/gtest.h>

TEST(Update, ComparesVersionsFieldByField) {
    // Fields count as numbers and a missing one as 0: 1.0 equals 1.0.0, while 2 is newer. A number
    // too large for the integer types must still count as newer, not overflow into an older one.
    const struct {
        const char *tag;
        bool newer;
    } cases[] = {
        {"v1.0.0",                  false},
        {"1.0",                     false},
        {"1.0.0-beta",              false},
        {"0.9.9",                   false},
        {"",                        false},
        {"V1.0.1",                  true },
        {"v1.0.10",                 true },
        {"1.0.0.1",                 true },
        {"2",                       true },
        {"99999999999999999999999", true }
    };
    for (const auto &[tag, newer] : cases) EXPECT_EQ(upd_is_newer(tag, "1.0.0"), newer) << tag;
}

TEST(Update, FindsTheArchiveAndItsOwnDigest) {
    // The digest stands before the address in some files and after it in others, and must come
    // from the same braces as the archive's address. The name in sums contains -portable.zip too,
    // but goes on with .sha256.
    const std::string sources = R"({"digest": "sha256:aa", "browser_download_url": "http://h/s.zip"}, )";
    const std::string sums = R"({"digest": "sha256:bb", "browser_download_url": "http://h/v-portable.zip.sha256"}, )";
    const std::string archive =
        R"({"uploader": {"id": 1}, "digest": "sha256:cc", "browser_download_url": "http://h/v-Portable.ZIP"}, )";
    const std::string digest_last = R"({"browser_download_url": "http://h/v-portable.zip", "digest": "sha256:dd"}, )";
    const std::string no_digest = R"({"digest": null, "browser_download_url": "http://h/v-portable.zip"}, )";
    const struct {
        std::string files, archive, digest;
    } cases[] = {
        {sources + sums,               "",                        ""  },
        {sources + sums + archive,     "http://h/v-Portable.ZIP", "cc"},
        {sums + digest_last + sources, "http://h/v-portable.zip", "dd"},
        {sources + no_digest + sums,   "http://h/v-portable.zip", ""  },
    };
    for (const auto &[files, address, digest] : cases) {
        const upd_release release = upd_read_release(R"({"url": "u", "tag_name": "v1.2", "assets": [)" + files + "]}");
        EXPECT_EQ(release.tag, "v1.2");
        EXPECT_EQ(release.archive, address);
        EXPECT_EQ(release.archive_digest, digest) << files;
    }
    // The key is there, but without a closing quote or a value.
    EXPECT_EQ(upd_read_release("no JSON at all \"tag_name").tag, "");
}
