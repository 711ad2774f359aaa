// The program and its data folder.
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/App.h"
#include "engine/device/FolderLock.h"
#include "engine/device/Preferences.h"
#include "engine/device/System.h"
#include "tests/device/DeviceTest.h"

namespace {

class AppTest : public DeviceTest {
protected:
    AppSettings In(const std::string& data) const { return {.assetsFolder = folder + "/none", .dataFolder = data}; }
};

TEST_F(AppTest, AFolderBelongsToOneGame) {
    const std::string data = folder + "/new/data";
    {
        const FolderLock first(data), elsewhere(folder);
        EXPECT_THROW(FolderLock second(data), FolderInUse);
    }
    const pid_t child = fork();  // a game that is killed leaves the folder free
    if (child == 0) {
        const FolderLock killed(data);
        raise(SIGKILL);
    }
    waitpid(child, nullptr, 0);
    auto ending = std::make_unique<FolderLock>(data);
    std::jthread end([&ending] {
        std::this_thread::sleep_for(std::chrono::milliseconds(150));
        ending.reset();
    });
    const FolderLock next(data, 5);          // started at once
    const FolderLock nowhere("/proc/none");  // nothing can be saved there: nobody is in the way
}

TEST_F(AppTest, AKillLosesNoSettingOfAnEarlierFrame) {
    const std::string data = folder + "/data", file = data + "/preferences.json";
    const pid_t child = fork();
    if (child == 0) {
        App app(In(data));
        for (int i = 0; i < 100; ++i) Preferences::SetInt("star" + std::to_string(i), i);
        if (std::filesystem::exists(file)) _exit(1);  // one write for all of them
        app.Step(0.01);
        raise(SIGKILL);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status)) << "each setting is written by itself";
    {
        const App app(In(data));
        EXPECT_EQ(Preferences::GetInt("star99"), 99);
        Preferences::SetInt("last", 1);  // as the game ends
    }
    EXPECT_NE(DeviceFiles::Read(file)->find("last"), std::string::npos);
}

// Nothing can be stored there, but the game goes on and says so once.
TEST_F(AppTest, AFolderThatCannotBeWrittenIsToldAndStopsNothing) {
    for (const std::string data : {"/proc/none/x", "/proc/self"}) {
        App app(In(data));
        int told = 0;
        DeviceFiles::OnTrouble().Set(Unowned([&](const DeviceError& error) { told += !error.isDiskFull; }));
        for (int frame = 0; frame < 10; ++frame) {
            Preferences::SetInt("a", frame);
            EXPECT_THROW(DeviceFiles::Write(data + "/save.bytes", "x"), DeviceError);
            app.Step(0.01);
        }
        EXPECT_EQ(Preferences::GetInt("a"), 9);
        EXPECT_EQ(System::DeviceId().size(), 32u);
        EXPECT_EQ(told, 1) << data;
    }
    DeviceFiles::OnTrouble().Clear();
}

}  // namespace
