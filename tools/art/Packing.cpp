#include "Packing.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <numeric>
#include <optional>
#include <stdexcept>

namespace {

// How far down each column of a page is taken. A picture goes where it lies highest.
class Skyline {
public:
    std::optional<Placed> Place(int width, int height) {
        int bestX = 0, bestY = INT_MAX;
        for (int x = kGutter; x + width + kGutter <= kPageSize; ++x) {
            const auto column = taken.begin() + x;
            if (x > kGutter && column[0] == column[-1]) continue;  // only where a step begins
            const int y = *std::max_element(column, column + width + kGutter);
            if (y < bestY) bestX = x, bestY = y;
        }
        if (bestY == INT_MAX || bestY + height + kGutter > kPageSize) return {};
        std::fill_n(taken.begin() + bestX, width + kGutter, bestY + height + kGutter);
        right = std::max(right, bestX + width + kGutter);
        return Placed{0, bestX, bestY};
    }
    Picture EmptyPage() const {
        Picture page{right, *std::max_element(taken.begin(), taken.end()), {}};
        page.rgba.resize(static_cast<size_t>(page.width) * static_cast<size_t>(page.height) * 4);
        return page;
    }

private:
    std::vector<int> taken = std::vector<int>(kPageSize, kGutter);
    int right = 0;
};

void Copy(const Picture& picture, Picture& page, const Placed& place) {
    const auto offset = [](const Picture& p, int x, int y) {
        return (static_cast<size_t>(y) * static_cast<size_t>(p.width) + static_cast<size_t>(x)) * 4;
    };
    for (int y = 0; y < picture.height; ++y) {
        std::memcpy(&page.rgba[offset(page, place.x, place.y + y)], &picture.rgba[offset(picture, 0, y)],
                    static_cast<size_t>(picture.width) * 4);
    }
}

}  // namespace

Pages Pack(const std::vector<Picture>& pictures) {
    std::vector<size_t> order(pictures.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return pictures[a].height > pictures[b].height; });

    std::vector<Skyline> pages;
    Pages result;
    result.places.resize(pictures.size());
    for (const size_t index : order) {
        const Picture& picture = pictures[index];
        std::optional<Placed> place;
        size_t page = 0;
        for (; page < pages.size() && !place; ++page) place = pages[page].Place(picture.width, picture.height);
        if (!place) {
            place = pages.emplace_back().Place(picture.width, picture.height);
            page = pages.size();
        }
        if (!place) throw std::runtime_error("a sprite is larger than a page");
        place->page = static_cast<int>(page) - 1;
        result.places[index] = *place;
    }
    for (const Skyline& page : pages) result.pages.push_back(page.EmptyPage());
    for (size_t i = 0; i < pictures.size(); ++i) {
        Copy(pictures[i], result.pages[static_cast<size_t>(result.places[i].page)], result.places[i]);
    }
    return result;
}
