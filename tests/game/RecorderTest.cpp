#include <gtest/gtest.h>

#include "devtools/PNGSequenceExporter.h"
#include "engine/App.h"
#include "engine/device/DeviceFiles.h"
#include "engine/draw/Pixels.h"
#include "engine/template/Templates.h"

namespace {

TEST(PNGSequenceExporter, WritesEveryFrameOfAnEffectAloneAndNothingElse) {
    const std::string folder = testing::TempDir() + "recorder" + std::to_string(getpid());
    App app(
        {.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .width = 64, .height = 64, .pictures = true, .seed = 1});
    std::vector<std::string> mistakes;
    const auto built = Templates::Build("effect", R"(
box
  image sprite=white
  PNGSequenceExporter fileName=Sparks
    image sprite=white color=#ff0000 anchors=0,0,.25,1
    particleSystem: particles sprites=spark burst=5 duration=.125 life=.25
)",
                                        mistakes);
    ASSERT_TRUE(built && mistakes.empty());
    Instantiate(*built, &app.GetScene().Root());
    std::vector<PNGSequenceExporter*> exporters;
    app.GetScene().Root().CollectInChildren(exporters, true);
    PNGSequenceExporter* exporter = exporters.at(0);
    const auto file = [&](int frame) { return exporter->Folder() + "/Sparks_" + std::to_string(frame) + ".png"; };
    DeviceFiles::CreateFolder(exporter->Folder());
    DeviceFiles::Write(file(100), "of an earlier one");

    exporter->StartRecording();
    EXPECT_FALSE(exporter->IsRecording()) << "there is no camera";
    PNGSequenceExporter::camera = {
        exporter, [&](const Object& effect, const std::string& path) { app.SavePictureOf(effect, path); }};
    exporter->StartRecording();
    for (int i = 0; i < 10 && exporter->IsRecording(); ++i) app.Step(0.125);
    EXPECT_FALSE(exporter->IsRecording());
    EXPECT_TRUE(DeviceFiles::Exists(file(0)));
    EXPECT_TRUE(DeviceFiles::Exists(file(1)));
    EXPECT_FALSE(DeviceFiles::Exists(file(100)));
    Page page;
    ASSERT_EQ(ReadPng(DeviceFiles::Read(file(0)).value_or(""), page), "");
    const auto at = [&](int x, int y) {
        const uint8_t* pixel = &page.rgba[static_cast<size_t>(y * page.width + x) * 4];
        return std::vector<int>(pixel, pixel + 4);
    };
    EXPECT_EQ(at(2, 32), (std::vector{255, 0, 0, 255}));
    EXPECT_EQ(at(60, 2), (std::vector{0, 0, 0, 0})) << "what lies behind it is in the picture";
    DeviceFiles::Delete(folder);
}

}  // namespace
