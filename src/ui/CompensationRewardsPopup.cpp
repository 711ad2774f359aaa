#include "ui/CompensationRewardsPopup.h"

#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "schema/progress.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CompensationRewardsPopup, descText, currencyDisplays, chestDisplays)

void CompensationRewardsPopup::Init(const CurrencyList& rewards, const std::string& titleTextInput,
                                    const std::string& descTextInput) {
    if (!titleTextInput.empty()) title = titleTextInput;
    if (!descTextInput.empty()) descText->SetText(descTextInput);
    ShowCurrencies(*globalContext, currencyDisplays, rewards);
    ShowChests();
}

void CompensationRewardsPopup::ShowChests() {
    std::vector<const RewardChestInfo*> unopened;
    for (const RewardChestInfo& chest : globalContext->Player().gameData->rewardChests) {
        const bool isKnown = globalContext->Config().GetChestById(chest.chestId) != nullptr;
        if (isKnown && chest.numberOfFreeOpenings > 0) unopened.push_back(&chest);
    }
    ShowEach(chestDisplays, unopened, [this](ChestDisplay& display, const RewardChestInfo* chest) {
        display.InitDependencies(*globalContext);
        display.Init(chest->chestId, chest->numberOfFreeOpenings, false);
        display.object->MoveToFront();  // after the currencies
    });
}
