#include "engine/draw/Pixels.h"

#include <png.h>

#include <algorithm>

std::string ReadPng(const std::string& png, Page& page) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, png.data(), png.size())) return image.message;
    image.format = PNG_FORMAT_RGBA;
    page.width = static_cast<int>(image.width);
    page.height = static_cast<int>(image.height);
    page.rgba.resize(PNG_IMAGE_SIZE(image));
    return png_image_finish_read(&image, nullptr, page.rgba.data(), 0, nullptr) ? "" : image.message;
}

PixelBytes CutOut(const Page& page, int x, int y, int width, int height) {
    constexpr int kFrame = Pixels::kFrame;
    const int across = Pixels::Framed(width), down = Pixels::Framed(height);
    PixelBytes cut(Pixels::Bytes(width, height), 0);
    // Copies the picture with so many more pixels on each side, as far as the page has them.
    const auto copy = [&](int beforeIt, int rightOfIt, int belowIt) {
        const int left = std::max(0, x - beforeIt), right = std::min(page.width, x + width + rightOfIt);
        for (int row = std::max(0, y - beforeIt); row < std::min(page.height, y + height + belowIt); ++row) {
            const auto from = page.rgba.begin() + (row * page.width + left) * 4;
            std::copy(from, from + (right - left) * 4,
                      cut.begin() + ((row - y + kFrame) * across + left - x + kFrame) * 4);
        }
    };
    copy(kFrame, kFrame, kFrame);
    const auto isEmpty = [&](int row, int column) {
        return cut[static_cast<size_t>(row * across + column) * 4 + 3] == 0;
    };
    bool repeats = false;
    for (int column = 0; column < width && !repeats; ++column) repeats = !isEmpty(kFrame - 1, kFrame + column);
    for (int row = 0; row < height && !repeats; ++row) repeats = !isEmpty(kFrame + row, kFrame - 1);
    if (repeats) copy(kFrame, across - width - kFrame, down - height - kFrame);
    return cut;
}
