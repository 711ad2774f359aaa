#include "Packing.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <stdexcept>

Pages Pack(const std::vector<Picture>& pictures) {
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return pictures[a].height > pictures[b].height; });

    Pages result;
    result.places.resize(pictures.size());
    std::vector<int> widths, heights;
    int x = kPageSize, y = kPageSize, shelf = 0;  // full: the first picture opens a page
    for (const size_t index : order) {
        const Picture& picture = pictures[index];
        if (picture.width + 2 * kGutter > kPageSize || picture.height + 2 * kGutter > kPageSize) {
            throw std::runtime_error("a sprite is larger than a page");
        }
        if (x + picture.width + kGutter > kPageSize) {
            y += shelf + kGutter;
            x = kGutter;
            shelf = 0;
        }
        if (y + picture.height + kGutter > kPageSize) {
            widths.push_back(0);
            heights.push_back(0);
            x = y = kGutter;
            shelf = 0;
        }
        result.places[index] = {static_cast<int>(widths.size()) - 1, x, y};
        x += picture.width + kGutter;
        shelf = std::max(shelf, picture.height);
        widths.back() = std::max(widths.back(), x);
        heights.back() = std::max(heights.back(), y + picture.height + kGutter);
    }
    for (size_t i = 0; i < widths.size(); ++i) {
        result.pages.push_back({widths[i], heights[i], {}});
        result.pages[i].rgba.resize(static_cast<size_t>(widths[i]) * static_cast<size_t>(heights[i]) * 4);
    }
    for (size_t i = 0; i < pictures.size(); ++i) {
        const Placed& place = result.places[i];
        Picture& page = result.pages[static_cast<size_t>(place.page)];
        const size_t row = static_cast<size_t>(pictures[i].width) * 4;
        for (int line = 0; line < pictures[i].height; ++line) {
            const size_t to =
                (static_cast<size_t>(place.y + line) * static_cast<size_t>(page.width) + static_cast<size_t>(place.x)) *
                4;
            std::memcpy(&page.rgba[to], &pictures[i].rgba[static_cast<size_t>(line) * row], row);
        }
    }
    return result;
}
