// Tables by land have a row only where something changes:
//
//     return ByLand(landNumber, [&](int32_t land) { return config.rows.Find(KeyOf(land)); });
#pragma once

#include <algorithm>
#include <cstdint>

// The row of the player's land, or else of the nearest land before it that has one.
template <class Find>
auto ByLand(int32_t landNumber, const Find& find) -> decltype(find(landNumber)) {
    constexpr int32_t kMostLands = 10'000;  // a damaged record may name any land: look-ups must stay few
    for (int32_t land = std::min(landNumber, kMostLands); land >= 1; --land) {
        if (const auto row = find(land)) return row;
    }
    return {};
}
