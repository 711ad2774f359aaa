// Which accounts of the social network belong to a game already.
#pragma once

#include <set>
#include <string>

struct FacebookAccounts {
    std::set<std::string> ofOtherPlayers;
};
