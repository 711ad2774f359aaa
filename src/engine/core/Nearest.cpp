#include "engine/core/Nearest.h"

#include <algorithm>
#include <cctype>

std::string Quoted(std::string_view text) {
    return "'" + std::string(text) + "'";
}

// Edits between two names; two swapped letters count as one, letter case counts as nothing.
static int Distance(std::string_view a, std::string_view b) {
    std::vector<std::vector<int>> edits(a.size() + 1, std::vector<int>(b.size() + 1));
    const auto same = [&](size_t i, size_t j) {
        return std::tolower(static_cast<unsigned char>(a[i])) == std::tolower(static_cast<unsigned char>(b[j]));
    };
    for (size_t i = 0; i <= a.size(); ++i) {
        for (size_t j = 0; j <= b.size(); ++j) {
            int& here = edits[i][j];
            if (i == 0 || j == 0) {
                here = static_cast<int>(i + j);
                continue;
            }
            here = std::min({edits[i - 1][j] + 1, edits[i][j - 1] + 1, edits[i - 1][j - 1] + !same(i - 1, j - 1)});
            if (i > 1 && j > 1 && same(i - 1, j - 2) && same(i - 2, j - 1))
                here = std::min(here, edits[i - 2][j - 2] + 1);
        }
    }
    return edits[a.size()][b.size()];
}

std::string Nearest(std::string_view name, const std::vector<std::string>& names) {
    int best = 1 + static_cast<int>(name.size()) / 2;
    const std::string* nearest = nullptr;
    for (const std::string& candidate : names) {
        const int lengths = static_cast<int>(name.size()) - static_cast<int>(candidate.size());
        if (std::abs(lengths) >= best) continue;  // it takes at least that many edits
        const int distance = Distance(name, candidate);
        if (distance < best) {
            best = distance;
            nearest = &candidate;
        }
    }
    return nearest ? "; did you mean " + Quoted(*nearest) + "?" : "";
}
