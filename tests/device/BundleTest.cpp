#include "engine/resources/AssetBundle.h"

#include "engine/App.h"
#include "engine/ui/Widgets.h"
#include "tests/device/DeviceTest.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
using DriverMayLeak = __lsan::ScopedDisabler;  // graphics drivers do, and are gone before leaks are counted
#else
struct DriverMayLeak {};
#endif

namespace {

std::string ReadAsset(const std::string& path) {
    return DeviceFiles::Read(std::string(ASSETS_FOLDER) + "/" + path).value_or("");
}

class BundleTest : public DeviceTest {
protected:
    BundleTest()
        : path(folder + "/lands2"),
          bytes(MakeBundle({{"SlotMachine.txt", ReadAsset("../drawings/SlotMachine.txt")},
                            {"SlotMachine.pictures", ReadAsset("sheets/SlotMachine.pictures")}})) {
        Store(bytes);
    }
    ~BundleTest() override { AssetBundle::UnloadAll(true); }

    void Store(const std::string& content) const {
        DeviceFiles::Write(path, content);
        Background::Finish();  // bundles are opened once the disk has them
    }
    static std::string MistakeIn(const std::string& file) {
        try {
            AssetBundle::Open(file);
            return "";
        } catch (const BundleError& error) {
            return error.what();
        }
    }

    std::string path, bytes;
};

TEST_F(BundleTest, GivesTheSpritesOfItsSheetsUntilItIsUnloaded) {
    const Ref<AssetBundle> bundle = AssetBundle::Open(path), another = AssetBundle::Open(path);
    EXPECT_EQ(bundle->Sheets(), std::vector<std::string>{"SlotMachine"});
    EXPECT_TRUE(bundle->LoadSheet("Land12").empty());
    const auto sprites = bundle->LoadSheet("SlotMachine");
    ASSERT_TRUE(sprites.contains("slot_coin"));
    EXPECT_GT(sprites.at("slot_coin")->size.x, 0);
    bundle->Unload(true);
    EXPECT_FALSE(bundle);
    ASSERT_EQ(AssetBundle::Opened().size(), 1u);
    AssetBundle::UnloadAll(false);
    EXPECT_FALSE(another);
}

// Wherever a download breaks off and whichever byte is wrong, it is said, and nothing is opened.
TEST_F(BundleTest, NoDamageGoesUnseen) {
    EXPECT_EQ(ReadBundle(bytes).size(), 2u);
    const size_t list = bytes.find("\nend ") + 14;
    for (size_t at = 0; at < bytes.size(); at += at < list + 50 ? 1 : bytes.size() / 40) {
        EXPECT_THROW(ReadBundle(std::string_view(bytes).substr(0, at)), BundleError) << "cut at " << at;
        std::string damaged = bytes;
        damaged[at] = static_cast<char>(damaged[at] ^ 4);
        EXPECT_THROW(ReadBundle(damaged), BundleError) << "wrong at " << at;
    }
    EXPECT_THROW(ReadBundle(bytes + "x"), BundleError);

    Store(bytes.substr(0, bytes.size() / 2));
    EXPECT_NE(MistakeIn(path).find("breaks off"), std::string::npos) << MistakeIn(path);
    Store(MakeBundle({{"Land.txt", "page Land 0 10 10\n"}}));  // whole, but its page is missing
    EXPECT_NE(MistakeIn(path).find("line 1"), std::string::npos) << MistakeIn(path);
    EXPECT_NE(MistakeIn(folder + "/none"), "");
    EXPECT_NE(MistakeIn(folder), "");
    EXPECT_TRUE(AssetBundle::Opened().empty());
}

TEST_F(BundleTest, ADownloadIsCheckedWithoutStoppingTheGame) {
    std::vector<std::string> mistakes;
    std::string back;
    AssetBundle::Check(bytes, Unowned([&](AssetBundle::Checked checked) {
                           mistakes.push_back(checked.mistake);
                           back = std::move(checked.bytes);
                       }));
    AssetBundle::Check("<html>", Unowned([&](AssetBundle::Checked checked) { mistakes.push_back(checked.mistake); }));
    ASSERT_TRUE(StepUntil([&] { return mistakes.size() == 2; }));
    EXPECT_EQ(mistakes, (std::vector<std::string>{"", "this is no bundle"}));
    EXPECT_EQ(back, bytes);
}

// A picture goes on showing what came from a bundle that is unloaded, and whose file is replaced.
TEST_F(BundleTest, SpritesOutliveTheirBundle) {
    const std::string assets = folder + "/assets";  // without the game's screens, whose classes are not here
    std::filesystem::create_directories(assets);
    for (const char* part : {"/fonts", "/sheets"}) {
        std::filesystem::create_directory_symlink(ASSETS_FOLDER + std::string(part), assets + part);
    }
    [[maybe_unused]] const DriverMayLeak any;
    App app({.assetsFolder = assets, .dataFolder = folder, .width = 200, .height = 300, .pictures = true});
    auto* image = app.GetScene().Root().AddChild("Picture")->Add<Image>();
    const auto take = [&] {
        for (int i = 0; i < 3; ++i) {
            app.Step(0.01);
            app.Draw();
        }
        app.SavePicture(folder + "/picture.png");
        return *DeviceFiles::Read(folder + "/picture.png");
    };
    const std::string empty = take();
    const Ref<AssetBundle> bundle = AssetBundle::Open(path);
    image->SetSprite(bundle->LoadSheet("SlotMachine").at("slot_coin"));
    DeviceFiles::Delete(path);
    DeviceFiles::Write(path, "something else");
    const std::string shown = take();
    EXPECT_NE(shown, empty);
    bundle->Unload(true);
    EXPECT_EQ(take(), shown);
    image->object->SetActive(false);  // its page leaves memory
    EXPECT_EQ(take(), empty);
    image->object->SetActive(true);
    EXPECT_EQ(take(), shown);
}

}  // namespace
