#include "DrawRun.h"
#include "engine/device/Log.h"

#include <png.h>

#include <filesystem>
#include <fstream>

namespace {

constexpr int kSheetSide = 128;

void WriteSheet(const std::string& folder) {
    std::filesystem::create_directories(folder);
    std::ofstream list(folder + "/sheets.txt");
    list << "page Broken 0 64 64\nsprite Broken broken 0 8 8 16 16 1\n";
    list << "page Test 0 " << kSheetSide << " " << kSheetSide << "\n";
    std::vector<uint8_t> pixels(kSheetSide * kSheetSide * 4);
    int x = 8;
    for (const auto& [name, r, g, b] :
         {std::tuple{"red", 255, 0, 0}, {"green", 0, 255, 0}, {"blue", 0, 0, 255}, {"white", 255, 255, 255}}) {
        list << "sprite Test " << name << " 0 " << x << " 8 16 16 1\n";
        for (int i = 0; i < 16 * 16; ++i) {
            uint8_t* pixel = &pixels[static_cast<size_t>(((8 + i / 16) * kSheetSide + x + i % 16) * 4)];
            pixel[0] = static_cast<uint8_t>(r);
            pixel[1] = static_cast<uint8_t>(g);
            pixel[2] = static_cast<uint8_t>(b);
            pixel[3] = 255;
        }
        x += 24;
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = image.height = kSheetSide;
    image.format = PNG_FORMAT_RGBA;
    png_image_write_to_file(&image, (folder + "/Test-0.png").c_str(), 0, pixels.data(), 0, nullptr);
    std::ofstream(folder + "/Broken-0.png") << "no picture";
}

}  // namespace

std::ostream& operator<<(std::ostream& out, const Pixel& pixel) {
    return out << "(" << pixel.r << ", " << pixel.g << ", " << pixel.b << ")";
}

DrawRun::DrawRun() {
    std::string name = (std::filesystem::temp_directory_path() / "draw-XXXXXX").string();
    folder = mkdtemp(name.data());
    WriteSheet(folder + "/sheets");
    std::filesystem::create_directories(folder + "/ui");
    std::filesystem::create_directory_symlink(ASSETS_FOLDER "/fonts", folder + "/fonts");
    std::ofstream(folder + "/ui/theme.ui") << "colors gold=#ffd95e\n"
                                              "textstyle body font=body size=40 color=#ffffff\n"
                                              "textstyle loud font=title size=80 color=#ff0000 outline=.1\n"
                                              "effect lined outline=40 outlineColor=#ff0000\n"
                                              "effect grey grey=1\n"
                                              "effect dark tint=#808080\n"
                                              "effect lit glow=#ff000080\n"
                                              "effect shape shape=1\n";
    listener = Log::AddListener([this](Log::Level level, std::string_view text) {
        if (level == Log::Error) errors.emplace_back(text);
    });
}

DrawRun::~DrawRun() {
    app.reset();
    Log::RemoveListener(listener);
    std::filesystem::remove_all(folder);
}

void DrawRun::Start(bool pictures) {
    app.reset();         // one at a time
    Templates::Clear();  // those in the folder may be others now
    app = std::make_unique<App>(AppSettings{
        .assetsFolder = folder, .dataFolder = folder + "/data", .width = 216, .height = 384, .pictures = pictures});
}

Object* DrawRun::Show(const std::string& templateText) {
    std::vector<std::string> mistakes;
    const std::shared_ptr<Object> built = Templates::Build("test", templateText, mistakes);
    EXPECT_EQ(mistakes, std::vector<std::string>());
    return built ? Instantiate(*built, &app->GetScene().Root()) : nullptr;
}

void DrawRun::TakePicture() {
    app->Step(1.0 / 60);
    app->SavePicture(folder + "/picture.png");
    ReadPicture();
}

void DrawRun::ReadPicture() {
    const std::string file = folder + "/picture.png";
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    ASSERT_TRUE(png_image_begin_read_from_file(&image, file.c_str()));
    image.format = PNG_FORMAT_RGB;
    picture.resize(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, picture.data(), 0, nullptr);
    width = static_cast<int>(image.width);
    height = static_cast<int>(image.height);
}

Pixel DrawRun::At(float x, float y) const {
    const float scale = static_cast<float>(width) / 1080;
    const int column = static_cast<int>(x * scale), row = height - 1 - static_cast<int>(y * scale);
    const uint8_t* pixel = &picture[static_cast<size_t>((row * width + column) * 3)];
    return {pixel[0], pixel[1], pixel[2]};
}
