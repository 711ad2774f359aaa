// How the main screen opens the chests that a feature gives.
#include "config/GameConfigConstants.h"
#include "game/cards/ChestDialog.h"
#include "ui/Assured.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

void MainDialog::ShowChest(std::vector<std::string> chestIds, bool isRewardChest, Action onComplete) {
    const Action whenOver = Assured(std::move(onComplete));
    if (chestIds.empty()) return whenOver();
    const std::string first = chestIds.front();
    chestIds.erase(chestIds.begin());
    auto* dialog = globalContext->rootUI->ShowDialogByDefault<ChestDialog>(GameConfigConstants::ChestDialogPath);
    if (!dialog) return whenOver();
    ChestCallbacks callbacks;
    callbacks.onPlayerCurrencyChanged = {this,
                                         [this](CurrencyType type) { RefreshCurrencyShowParticles(type, nullptr); }};
    callbacks.onChestProcessFinished = {
        this, [this, chestIds, isRewardChest, whenOver] { ShowChest(chestIds, isRewardChest, whenOver); }};
    dialog->Init(first, {.isRewardChest = isRewardChest}, callbacks);
}
