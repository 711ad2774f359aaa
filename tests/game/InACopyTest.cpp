#include "devtools/InACopy.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"

namespace {

TEST(InACopyTest, TellsTheAnswerOrWhyThereIsNoneAndChangesNothingHere) {
    const std::string folder = testing::TempDir() + "copied" + std::to_string(getpid()), file = folder + "/file";
    DeviceFiles::SetFolder(folder);
    DeviceFiles::Write(file, "here");
    Preferences::SetString("place", "here");
    int steps = 0;
    const auto playOn = [&] {
        ++steps;
        Preferences::SetString("place", "there");
        Preferences::Save();
        DeviceFiles::Write(DeviceFiles::Folder() + "/file", "there");
    };
    const std::string much(300'000, 'x');
    const struct {
        std::function<std::string()> work;
        std::string told;
    } kCases[] = {
        {[&] { return much; }, much},
        {[&] { return *DeviceFiles::Read(DeviceFiles::Folder() + "/file") + Preferences::GetString("place", ""); },
         "therethere"},
        {[]() -> std::string { throw std::runtime_error("no way"); }, "failed: no way"},
        {[]() -> std::string { std::abort(); }, "failed: the game ends: Aborted"},
        {[] { return Log::Write(Log::Error, "oh"), "fine"; }, "failed: error: oh"},
        {[] { return raise(SIGSEGV), "fine"; }, "failed: the game ends: Segmentation fault"},
        {[] { return raise(SIGALRM), "fine"; }, "failed: the game hangs"},
        {[]() -> std::string { _exit(0); }, "failed: the game ends"},
    };
    for (const auto& [work, told] : kCases) {
        std::string heard;
        try {
            heard = InACopy([&] { return playOn(), work(); });
        } catch (const std::runtime_error& failure) {
            heard = std::string("failed: ") + failure.what();
        }
        EXPECT_EQ(heard, told);
    }
    EXPECT_EQ(steps, 0);
    EXPECT_EQ(DeviceFiles::Read(file), "here");
    EXPECT_EQ(Preferences::GetString("place", ""), "here");
    EXPECT_FALSE(std::filesystem::exists(folder + "-copy"));
    Preferences::Close();
    std::filesystem::remove_all(folder);
}

}  // namespace
