// Pets on the server's own record.
#pragma once

#include <string_view>

#include "offline/Answers.h"

void RegainMana(PetTO& pet, const OfflineGame& game);  // of one that is at work; others rest without it
// It has done its trick once: that costs mana, and it learns from it.
void TakeHelp(std::string_view petId, OfflineGame& game);
void TakeHelpWithQuest(OfflineGame& game);  // of the one that is unlocked first, should there be several
