#include <gtest/gtest.h>

#include "devtools/PNGSequenceExporter.h"
#include "engine/App.h"
#include "engine/device/DeviceFiles.h"
#include "engine/template/Templates.h"

namespace {

TEST(PNGSequenceExporter, WritesEveryFrameOfAnEffectAndNothingElse) {
    const std::string folder = testing::TempDir() + "recorder" + std::to_string(getpid());
    App app(
        {.assetsFolder = ASSETS_FOLDER, .dataFolder = folder, .width = 64, .height = 64, .pictures = true, .seed = 1});
    std::vector<std::string> mistakes;
    const auto built = Templates::Build("effect", R"(
PNGSequenceExporter fileName=Sparks
  particleSystem: particles sprites=spark burst=5 duration=.125 life=.25
)",
                                        mistakes);
    ASSERT_TRUE(built && mistakes.empty());
    auto* exporter = Instantiate<PNGSequenceExporter>(*built, &app.GetScene().Root());
    const auto file = [&](int frame) { return exporter->Folder() + "/Sparks_" + std::to_string(frame) + ".png"; };
    DeviceFiles::CreateFolder(exporter->Folder());
    DeviceFiles::Write(file(100), "of an earlier one");

    exporter->StartRecording();
    EXPECT_FALSE(exporter->IsRecording()) << "there is no camera";
    exporter->camera = {exporter, [&](const std::string& path) { app.SavePicture(path); }};
    exporter->StartRecording();
    for (int i = 0; i < 10 && exporter->IsRecording(); ++i) app.Step(0.125);
    EXPECT_FALSE(exporter->IsRecording());
    EXPECT_TRUE(DeviceFiles::Exists(file(0)));
    EXPECT_TRUE(DeviceFiles::Exists(file(1)));
    EXPECT_FALSE(DeviceFiles::Exists(file(100)));
    DeviceFiles::Delete(folder);
}

}  // namespace
