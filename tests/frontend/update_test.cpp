#include "frontend/update.h"

#include <gtest/gtest.h>

TEST(Update, ComparesVersionsFieldByField) {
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
    const std::string sources =
        R"({"name": "sources.zip", "digest": "sha256:aa", "browser_download_url": "http://h/s.zip"})";
    const std::string sums = R"({"digest": "sha256:bb", "browser_download_url": "http://h/v-portable.zip.sha256"})";
    const std::string archive = R"({"digest": "sha256:cc", "browser_download_url": "http://h/v-Portable.ZIP"})";
    const std::string no_digest = R"({"name": "v", "browser_download_url": "http://h/v-portable.zip"})";
    const auto read = [](const std::string &assets) {
        return upd_read_release(R"({"url": "u", "tag_name": "v1.2", "assets": [)" + assets + "]}");
    };

    upd_release release = read(sources + "," + sums + "," + archive);
    EXPECT_EQ(release.tag, "v1.2");
    EXPECT_EQ(release.archive, "http://h/v-Portable.ZIP");
    EXPECT_EQ(release.archive_digest, "cc");

    release = read(sources + "," + no_digest + "," + archive);
    EXPECT_EQ(release.archive, "http://h/v-portable.zip");
    EXPECT_EQ(release.archive_digest, "") << "another file's digest says nothing of this one";

    EXPECT_EQ(read(sources + "," + sums).archive, "");
    EXPECT_EQ(upd_read_release("no JSON at all \"tag_name").tag, "");
}
