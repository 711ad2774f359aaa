// How the next fight ends, for plays and tests. What is left open is drawn, as it is for the fights after that.
#pragma once

#include <optional>

struct ForcedFight {  // in the server's memory
    enum class Defence { Nobody, Shield, Pet };
    std::optional<Defence> defence;  // of the land that is attacked
    std::optional<int> finds;        // of a raid's digs
    std::optional<bool> hasChest;
};
