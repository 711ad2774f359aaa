// How the main screen opens the chests that a feature gives.
#include "game/cards/ChestDialog.h"
#include "ui/Assured.h"
#include "ui/MainDialog.h"

void MainDialog::ShowChest(std::vector<std::string> chestIds, bool isRewardChest, Action onComplete) {
    ChestDialog::Show(*globalContext, std::move(chestIds), {.isRewardChest = isRewardChest},
                      Assured(std::move(onComplete)));
}
