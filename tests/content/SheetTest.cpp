// The sprite sheets as the build drew them.
#include <gtest/gtest.h>
#include <png.h>

#include <fstream>
#include <map>
#include <set>
#include <sstream>

namespace {

struct Page {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;

    const uint8_t* At(int x, int y) const {
        return &rgba[(static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)) * 4];
    }
    bool Repeats(int x, int y, int w, int h, int gutter) const {
        const auto pixel = [this](int column, int row) {
            return &rgba[static_cast<size_t>((row * width + column) * 4)];
        };
        bool gutterIsEmpty = true;
        for (int row = y - gutter; row < y + h + gutter; ++row) {
            for (int column = x - gutter; column < x + w + gutter; ++column) {
                const uint8_t* inside = pixel(x + (column - x + w) % w, y + (row - y + h) % h);
                if (!std::equal(inside, inside + 4, pixel(column, row))) return false;
                const bool inGutter = row < y || row >= y + h || column < x || column >= x + w;
                gutterIsEmpty = gutterIsEmpty && !(inGutter && pixel(column, row)[3]);
            }
        }
        return !gutterIsEmpty;
    }
    bool Empty(int left, int top, int right, int bottom) const {
        for (int y = top; y < bottom; ++y) {
            for (int x = left; x < right; ++x) {
                if (At(x, y)[3]) return false;
            }
        }
        return true;
    }
};

Page Load(const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str())) throw std::runtime_error(file + ": " + image.message);
    image.format = PNG_FORMAT_RGBA;
    Page page{static_cast<int>(image.width), static_cast<int>(image.height), {}};
    page.rgba.resize(PNG_IMAGE_SIZE(image));
    png_image_finish_read(&image, nullptr, page.rgba.data(), 0, nullptr);
    return page;
}

std::set<std::string> AllSheets() {
    std::ifstream list(ASSETS_FOLDER "/sheets/sheets.txt");
    std::set<std::string> sheets;
    for (std::string kind, sheet, rest; list >> kind >> sheet && std::getline(list, rest);) sheets.insert(sheet);
    return sheets;
}

class Sheets : public testing::TestWithParam<std::string> {};

}  // namespace

// A neighbour that reaches into the gutter shows as a fringe when the sprite is drawn small.
TEST_P(Sheets, EverySpriteLiesFreeOnItsPage) {
    constexpr int kGutter = 4;
    std::ifstream list(ASSETS_FOLDER "/sheets/" + GetParam() + ".txt");
    std::map<std::string, Page> pages;
    size_t sprites = 0;
    for (std::string kind, sheet, name; list >> kind >> sheet;) {
        if (kind == "page") {
            int number = 0, width = 0, height = 0;
            list >> number >> width >> height;
            const std::string key = sheet + "-" + std::to_string(number);
            const Page& page = pages[key] = Load(ASSETS_FOLDER "/sheets/" + key + ".png");
            EXPECT_EQ(std::pair(page.width, page.height), std::pair(width, height)) << key;
            EXPECT_LE(std::max(width, height), 2048) << key;
            for (size_t i = 0; i < page.rgba.size(); i += 4) {
                const uint8_t* p = &page.rgba[i];
                ASSERT_LE(std::max({p[0], p[1], p[2]}), p[3]) << key << " is not premultiplied";
            }
            continue;
        }
        int number = 0, x = 0, y = 0, w = 0, h = 0;
        double scale = 0;
        ASSERT_TRUE(list >> name >> number >> x >> y >> w >> h >> scale);
        const Page& page = pages.at(sheet + "-" + std::to_string(number));
        ASSERT_GE(std::min(x, y), kGutter) << name;
        ASSERT_LE(x + w + kGutter, page.width) << name;
        ASSERT_LE(y + h + kGutter, page.height) << name;
        EXPECT_FALSE(page.Empty(x, y, x + w, y + h)) << name << " shows nothing";
        if (page.Repeats(x, y, w, h, kGutter)) continue;  // a tile: it must find its own other side there
        const int left = x - kGutter, top = y - kGutter, right = x + w + kGutter, bottom = y + h + kGutter;
        EXPECT_TRUE(page.Empty(left, top, right, y) && page.Empty(left, y + h, right, bottom) &&
                    page.Empty(left, y, x, y + h) && page.Empty(x + w, y, right, y + h))
            << "something lies in the gutter of " << name;
        ++sprites;
    }
    EXPECT_GT(sprites, 0u);
}
INSTANTIATE_TEST_SUITE_P(All, Sheets, testing::ValuesIn(AllSheets()), [](const auto& info) { return info.param; });
