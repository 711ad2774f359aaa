// What the people of the offline game say to a player, in the player's language.
#pragma once

#include "schema/translation.h"

struct Words {
    const char *english, *german;

    const char* In(Language language) const { return language == Language::German ? german : english; }
};
