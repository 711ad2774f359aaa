// Tables by land have a row only where something changes:
//
//     return ByLand(landNumber, [&](int32_t land) { return config.rows.Find(KeyOf(land)); });
#pragma once

#include <algorithm>
#include <cstdint>

// That of the player's land, or else of the nearest one before it.
template <class Find>
auto ByLand(int32_t landNumber, const Find& find) -> decltype(find(landNumber)) {
    constexpr int32_t kMostLands = 10'000;  // a damaged record may name any: not one look-up for each below it
    for (int32_t land = std::min(landNumber, kMostLands); land >= 1; --land) {
        if (const auto row = find(land)) return row;
    }
    return {};
}
