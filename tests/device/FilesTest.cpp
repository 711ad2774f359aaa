#include <sys/stat.h>
#include <sys/wait.h>
#include <atomic>
#include <csignal>
#include <future>

#include "engine/device/OpenFile.h"
#include "engine/device/Preferences.h"
#include "tests/device/DeviceTest.h"

namespace {

class FilesTest : public DeviceTest {};

// The same size, so that half of one and half of the other would pass for a whole file.
std::string Generation(char letter) {
    return std::string(3'000'000, letter);
}

TEST_F(FilesTest, AKillInTheMiddleOfAWriteLeavesAWholeFile) {
    const std::string file = folder + "/save.bytes", first = Generation('a'), second = Generation('b');
    DeviceFiles::Write(file, first);
    int halves = 0, changed = 0;
    for (int kills = 0; kills < 60 || (kills < 400 && (halves <= 5 || changed == 0)); ++kills) {
        const pid_t child = fork();
        if (child == 0) {
            while (true) {
                DeviceFiles::Write(file, second);
                DeviceFiles::Write(file, first);
            }
        }
        std::this_thread::sleep_for(std::chrono::microseconds(500 + kills * 211));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const auto left = DeviceFiles::Read(file);
        ASSERT_TRUE(left && (*left == first || *left == second)) << "after kill " << kills;
        changed += *left == second;
        struct stat beside;
        halves += stat((file + ".new").c_str(), &beside) == 0;
    }
    EXPECT_GT(halves, 5);  // the kills did hit writes
    EXPECT_GT(changed, 0);
    DeviceFiles::Write(file, "next");  // what a killed write has left is in nobody's way
    EXPECT_EQ(DeviceFiles::Read(file), "next");
}

// The disk never gets to anything here, so all that was written lies beside the old file.
TEST_F(FilesTest, NobodyWaitsForTheDiskAndAPowerFailureLeavesAWholeFile) {
    namespace fs = std::filesystem;
    const std::string data = folder + "/data", file = data + "/save.bytes";
    DeviceFiles::CreateFolder(data);
    DeviceFiles::Write(file, "old");
    Background::Finish();
    std::promise<void> goOn;
    Background::Run([until = goOn.get_future()] { return until.wait(), true; }, [](bool) {}, Background::Queue::Disk);
    for (const char* text : {"first", "second", "third"}) {
        DeviceFiles::Write(file, text);
        EXPECT_EQ(DeviceFiles::Read(file), text);
    }
    EXPECT_EQ(DeviceFiles::List(data), std::vector<std::string>{"save.bytes"});

    std::vector<std::string> beside;  // the oldest first
    for (const auto& entry : fs::directory_iterator(data)) beside.push_back(entry.path().filename());
    std::sort(beside.begin(), beside.end());
    ASSERT_EQ(beside.size(), 4u);
    const struct {
        std::vector<size_t> cut;  // of what a power failure has left less than was written
        const char* left;
    } cases[] = {{{}, "third"}, {{3}, "second"}, {{2}, "third"}, {{1, 2, 3}, "old"}};
    for (const auto& [cut, left] : cases) {
        for (const uintmax_t size : {0, 4}) {
            const std::string copy = folder + "/copy", copied = copy + "/save.bytes";
            fs::remove_all(copy);
            fs::copy(data, copy);
            for (const size_t which : cut) fs::resize_file(copy + "/" + beside[which], size);
            EXPECT_EQ(DeviceFiles::Read(copied), left);
            DeviceFiles::SetAside(copied);
            EXPECT_EQ(DeviceFiles::Read(copied), std::nullopt) << "an older one counts again";
            EXPECT_EQ(DeviceFiles::Read(copied + ".damaged"), left);
        }
    }
    goOn.set_value();
    Background::Finish();
    EXPECT_EQ(OpenFile::ReadWhole(file), "third");
    EXPECT_EQ(std::distance(fs::directory_iterator(data), {}), 1) << "something still lies beside it";
}

TEST_F(FilesTest, WritesInTheBackgroundKeepTheirOrder) {
    const std::string file = folder + "/a/b/c/file";
    DeviceFiles::CreateFolder(folder + "/a/b/c");
    int done = 0;
    for (int i = 0; i < 20; ++i) {
        const std::string bytes = std::string(100'000, 'x') + std::to_string(i);
        const Callback<std::optional<DeviceError>> written =
            Unowned([&](const std::optional<DeviceError>& error) { done += !error; });
        DeviceFiles::WriteSoon({{file, bytes}}, written);
    }
    EXPECT_TRUE(DeviceFiles::Read(file)->ends_with("x19"));  // waits for those before it
    EXPECT_EQ(done, 0);                                      // but calls come between two frames
    DeviceFiles::Write(file, "last");
    EXPECT_TRUE(StepUntil([&] { return done == 20; }));
    EXPECT_EQ(DeviceFiles::Read(file), "last");
}

TEST_F(FilesTest, AFullDiskIsToldApartAndKeepsTheOldFile) {
    const std::string file = folder + "/save.bytes";
    DeviceFiles::Write(file, "old");
    const auto write = [&](const std::string& path) {
        std::optional<DeviceError> failure;
        bool done = false;
        DeviceFiles::WriteSoon({{path, "new"}}, Unowned([&](std::optional<DeviceError> error) {
                                   failure = std::move(error);
                                   done = true;
                               }));
        EXPECT_TRUE(StepUntil([&] { return done; }));
        return failure;
    };
    std::filesystem::create_symlink("/dev/full", file + ".new");  // a device that is always full
    const auto full = write(file);
    ASSERT_TRUE(full);
    EXPECT_TRUE(full->isDiskFull) << full->what();
    EXPECT_EQ(DeviceFiles::Read(file), "old");
    std::filesystem::create_symlink("/dev/full", file + ".new");
    DeviceFiles::WriteSoon({{file, "new"}, {folder + "/beside", "new"}});
    EXPECT_FALSE(DeviceFiles::Exists(folder + "/beside"));  // they belong together
    EXPECT_FALSE(write(file));                              // the failed half is gone
    EXPECT_EQ(DeviceFiles::Read(file), "new");

    const auto noFolder = write(folder + "/none/file");
    ASSERT_TRUE(noFolder);
    EXPECT_FALSE(noFolder->isDiskFull) << noFolder->what();
}

TEST_F(FilesTest, WhatCannotBeReadIsNotWrittenOver) {
    const std::string path = DeviceFiles::Folder() + "/record";
    std::filesystem::create_symlink("record", path);  // root may read all but a link to itself
    EXPECT_FALSE(DeviceFiles::Read(path));
    DeviceFiles::Write(path, "new");
    DeviceFiles::SetAside(path);  // it is damaged, too
    EXPECT_TRUE(std::filesystem::is_symlink(path + ".damaged"));
    EXPECT_TRUE(std::filesystem::is_regular_file(path + ".damaged2"));
}

TEST_F(FilesTest, DamagedPreferencesAreSetAside) {
    Preferences::SetString("@guestID", "one");
    Preferences::Save();
    struct stat status;
    const std::string file = folder + "/preferences.json";
    Background::Finish();
    ASSERT_EQ(stat(file.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);
    const std::string whole = *DeviceFiles::Read(file);
    DeviceFiles::SetFolder(folder + "/other");  // a second start
    DeviceFiles::Write(folder + "/other/preferences.json", whole.substr(0, whole.size() / 2));
    EXPECT_EQ(Preferences::GetString("@guestID", "none"), "none");
    Preferences::SetString("@guestID", "two");
    Preferences::Save();
    EXPECT_TRUE(DeviceFiles::Exists(folder + "/other/preferences.json.damaged"));
    EXPECT_NE(DeviceFiles::Read(folder + "/other/preferences.json")->find("two"), std::string::npos);
}

// The reader may have been queued first: the write behind it must not be waited for.
TEST_F(FilesTest, WorkInTheBackgroundReadsAFileThatIsWrittenAfterIt) {
    const std::string file = folder + "/save.bytes";
    DeviceFiles::Write(file, "old");
    std::atomic<bool> goOn = false;
    std::optional<std::string> read;
    const auto work = [&] {
        while (!goOn) std::this_thread::yield();
        return DeviceFiles::Read(file);
    };
    Background::Run(work, [&](std::optional<std::string> bytes) { read = std::move(bytes); });
    DeviceFiles::WriteSoon({{file, "new"}});
    goOn = true;
    EXPECT_TRUE(StepUntil([&] { return read.has_value(); }));
    EXPECT_EQ(read, "old");
    EXPECT_EQ(DeviceFiles::Read(file), "new");
}

Routine Listen(Answer<int> answer, std::string* heard) {
    try {
        *heard = std::to_string(co_await answer);
    } catch (const std::exception& error) {
        *heard = error.what();
    }
}

TEST_F(FilesTest, AFailureInTheBackgroundReachesWhoeverWaits) {
    struct Owner : RoutineOwner {
    } owner;
    std::string heard;
    bool isCalled = false;
    const Answer<int> answer;
    const auto fail = []() -> int { throw std::runtime_error("damaged"); };
    owner.StartRoutine(Listen(answer, &heard));
    Background::Run(fail, answer);
    Background::Run(fail, [&](int) { isCalled = true; });  // nobody can be told: the log is
    EXPECT_TRUE(StepUntil([&] { return !heard.empty() && !errors.empty(); }));
    EXPECT_EQ(heard, "damaged");
    EXPECT_FALSE(isCalled);
    EXPECT_EQ(std::exchange(errors, {}), std::vector<std::string>{"background work failed: damaged"});
}

template <class T>
concept CanBeSet = requires(T value) {
    Preferences::SetInt("a", value);
};
static_assert(CanBeSet<int> && CanBeSet<bool> && !CanBeSet<int64_t> && !CanBeSet<size_t>);  // a time would be cut

}  // namespace
