// The pictures of the sheets as the game gets them.
#include <gtest/gtest.h>

#include <fstream>
#include <set>

#include "engine/device/Resources.h"
#include "engine/draw/SpritePage.h"

namespace {

std::set<std::string> AllSheets() {
    std::ifstream list(ASSETS_FOLDER "/sheets/sheets.txt");
    std::set<std::string> sheets;
    for (std::string kind, sheet, rest; list >> kind >> sheet && std::getline(list, rest);) sheets.insert(sheet);
    return sheets;
}

class Picture {
public:
    explicit Picture(const SpriteInfo& sprite)
        : width(static_cast<int>(sprite.pixels.x)),
          height(static_cast<int>(sprite.pixels.y)),
          pixels(sprite.page->ReadSprite(sprite)) {}

    const std::string& Mistake() const { return pixels.mistake; }
    bool IsPremultiplied() const {
        const PixelBytes& rgba = pixels.rgba;
        for (size_t i = 0; i < rgba.size(); i += 4) {
            if (rgba[i] > rgba[i + 3] || rgba[i + 1] > rgba[i + 3] || rgba[i + 2] > rgba[i + 3]) return false;
        }
        return true;
    }
    bool IsEmpty() const {
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                if (At(x, y)[3]) return false;
            }
        }
        return true;
    }
    // Nothing lies in it, or what lies opposite: then the picture can be laid beside itself.
    bool HasCleanFrame() const {
        bool isEmpty = true, repeats = true;
        for (int y = -Pixels::kFrame; y < height + Pixels::kFrame; ++y) {
            const bool isAbove = y < 0 || y >= height;
            for (int x = -Pixels::kFrame; x < width + Pixels::kFrame; ++x) {
                if (!isAbove && x == 0) x = width;
                const uint8_t *there = At(x, y), *opposite = At((x + width) % width, (y + height) % height);
                isEmpty = isEmpty && there[3] == 0;
                repeats = repeats && std::equal(there, there + 4, opposite);
            }
        }
        return isEmpty || repeats;
    }

private:
    const uint8_t* At(int x, int y) const {
        const int row = (y + Pixels::kFrame) * Pixels::Framed(width);
        return &pixels.rgba[static_cast<size_t>(row + x + Pixels::kFrame) * 4];
    }
    int width, height;
    Pixels pixels;
};

class Sheets : public testing::TestWithParam<std::string> {
protected:
    static void SetUpTestSuite() {
        Resources::SetFolder(ASSETS_FOLDER);
        Sprites::LoadIndex("sheets");
    }
};

}  // namespace

TEST_P(Sheets, EverySpriteHasItsPictureForItself) {
    const std::vector<std::string> names = Sprites::Names(GetParam());
    EXPECT_FALSE(names.empty());
    for (const std::string& name : names) {
        const Picture picture(*Sprites::Find(GetParam(), name));
        ASSERT_EQ(picture.Mistake(), "") << name;
        EXPECT_TRUE(picture.IsPremultiplied()) << name;
        EXPECT_FALSE(picture.IsEmpty()) << name << " shows nothing";
        EXPECT_TRUE(picture.HasCleanFrame()) << "something lies beside " << name;
    }
}
INSTANTIATE_TEST_SUITE_P(All, Sheets, testing::ValuesIn(AllSheets()), [](const auto& info) { return info.param; });
