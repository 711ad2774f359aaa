#include "tests/config/Patches.h"

#include <gtest/gtest.h>

#include "config/BinaryPatch.h"
#include "config/ContentVersion.h"

namespace {

constexpr int64_t kMaxSize = 1000;

TEST(BinaryPatch, TakesFromTheOldFileInAnyOrder) {
    const std::string old = "one two three";
    // "three", " and ", then "one" with its first letter changed
    const std::string patch =
        MakePatch({{0, 0, 8}, {5, 5, -13}, {3, 0, 0}}, std::string(5, '\0') + std::string("\x10\0\0", 3), " and ", 13);
    EXPECT_EQ(ApplyPatch(old, patch, kMaxSize), "three and \x7fne");
    EXPECT_EQ(ApplyPatch(old, MakePatch(old, ""), kMaxSize), "");
    EXPECT_EQ(ApplyPatch("", MakePatch("", old), kMaxSize), old);
}

TEST(BinaryPatch, RefusesWhatIsDamagedOrHostile) {
    const std::string old(100, 'a'), zeros(200, '\0');
    const int64_t huge = INT64_MAX;
    const struct {
        const char* what;
        std::string patch;
    } cases[] = {
        {"empty", ""},
        {"an error page", "<html>not found</html> with more than 32 characters"},
        {"only a header", MakePatch(old, old).substr(0, 32)},
        {"negative parts", MakePatch({{-1, 101, 0}}, zeros, zeros, 100)},
        {"more than the new file", MakePatch({{50, 51, 0}}, zeros, zeros, 100)},
        {"a sum that overflows", MakePatch({{huge, huge, 0}}, zeros, zeros, 100)},
        {"beyond the old file", MakePatch({{101, 0, 0}}, zeros, "", 101)},
        {"before the old file", MakePatch({{10, 0, -11}, {10, 0, 0}}, zeros, "", 20)},
        {"a move that overflows", MakePatch({{10, 0, huge}, {10, 0, 0}}, zeros, "", 20)},
        {"too large", MakePatch({{0, 1001, 0}}, "", std::string(1001, 'x'), 1001)},
        {"a negative size", MakePatch({}, "", "", -5)},
        {"steps that lead nowhere", MakePatch(std::vector<PatchStep>(100000, {0, 0, 0}), "", "", 10)},
        {"too few steps", MakePatch({{10, 0, 0}}, zeros, "", 20)},
        {"too few differences", MakePatch({{20, 0, 0}}, "abc", "", 20)},
    };
    for (const auto& refused : cases) {
        EXPECT_THROW(ApplyPatch(old, refused.patch, kMaxSize), PatchError) << refused.what;
    }
    const std::string made(150, 'b'), whole = MakePatch(old, made);
    for (size_t size = 0; size < whole.size(); ++size) {
        try {
            EXPECT_EQ(ApplyPatch(old, whole.substr(0, size), kMaxSize), made) << "cut after " << size;
            EXPECT_GT(size + 20, whole.size());  // only the end mark is missing
        } catch (const PatchError&) {
        }
    }
}

TEST(ContentVersion, KeepsANumberAndALabel) {
    const struct {
        const char* text;
        int32_t num;
        const char *tag, *version;
    } cases[] = {
        {"0012", 12, "", "12"},
        {"12.beta", 12, "beta", "12.beta"},
        {"12.beta.3", 12, "beta", "12.beta"},
        {"12.", 12, "", "12"},
        {"abc", 0, "", "0"},
        {"x.y", 0, "y", "0.y"},
        {"", 0, "", "0"},
        {" +7 .a", 7, "a", "7.a"},
        {"-3", -3, "", "-3"},
        {"2147483648", 0, "", "0"},
        {"1 2", 0, "", "0"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.text);
        const ContentVersion version(expected.text);
        EXPECT_EQ(version.num, expected.num);
        EXPECT_EQ(version.tag, expected.tag);
        EXPECT_EQ(version.version, expected.version);
    }
    EXPECT_EQ(ContentVersion().version, "0");
}

}  // namespace
