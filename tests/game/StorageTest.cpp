#include <gtest/gtest.h>

#include <filesystem>

#include "devtools/GameRun.h"
#include "engine/device/DeviceFiles.h"

// The player is told, once, and plays on.
TEST(Storage, APlayerHearsThatTheDeviceIsFull) {
    std::string name = testing::TempDir() + "storage-XXXXXX";
    const std::string folder = mkdtemp(name.data());
    {
        GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .seed = 1});
        ASSERT_TRUE(run.WaitFor("LoginDialog"));
        std::filesystem::create_symlink("/dev/full", folder + "/save.bytes.new");
        EXPECT_THROW(DeviceFiles::Write(folder + "/save.bytes", "x"), DeviceError);
        ASSERT_TRUE(run.WaitFor("ConfirmationPopup", 5));
        EXPECT_EQ(run.TextOf(*run.Find("questionText")).substr(0, 19), "Your device is full");
        EXPECT_EQ(run.Tap("btnConfirm"), "");
        EXPECT_TRUE(run.WaitUntilGone("ConfirmationPopup", 5));
        EXPECT_THROW(DeviceFiles::Write(folder + "/none/save.bytes", "x"), DeviceError);
        run.Advance(1);
        EXPECT_FALSE(run.Find("ConfirmationPopup"));
    }
    std::filesystem::remove_all(folder);
}
