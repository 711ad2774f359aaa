// Places pictures on as few pages as it can, with a transparent gutter round each.
#pragma once

#include <vector>

#include "Drawing.h"

struct Placed {
    int page = 0, x = 0, y = 0;
};
struct Pages {
    std::vector<Picture> pages;
    std::vector<Placed> places;  // by picture
};
constexpr int kGutter = 4, kPageSize = 2048;

Pages Pack(const std::vector<Picture>& pictures);  // throws when one is larger than a page
