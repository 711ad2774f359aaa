#include "ui/CompensationRewardsPopup.h"

#include "config/GameConfig.h"
#include "engine/ui/Widgets.h"
#include "schema/progress.h"
#include "ui/currency/ChestDisplay.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(CompensationRewardsPopup, descText, chestDisplays)

void CompensationRewardsPopup::Init(const CurrencyList& rewards, const std::string& titleTextInput,
                                    const std::string& descTextInput) {
    title = titleTextInput;
    descText->SetText(descTextInput.empty() ? Translate("CompensationRewardsPopup_Desc") : descTextInput);
    ShowRewards(rewards);
    ShowChests();
}

void CompensationRewardsPopup::ShowChests() {
    std::vector<const RewardChestInfo*> unopened;
    for (const RewardChestInfo& chest : std::as_const(*globalContext->player).gameData->rewardChests) {
        const bool isKnown = globalContext->Config().GetChestById(chest.chestId) != nullptr;
        if (isKnown && chest.numberOfFreeOpenings > 0) unopened.push_back(&chest);
    }
    ScrollItemManager<ChestDisplay>(chestDisplays).GetScrollItems(static_cast<int>(unopened.size()));
    for (size_t i = 0; i < unopened.size(); ++i) {
        chestDisplays[i]->InitDependencies(*globalContext);
        chestDisplays[i]->Init(unopened[i]->chestId, unopened[i]->numberOfFreeOpenings, false);
        chestDisplays[i]->object->MoveToFront();  // after the currencies
    }
}

std::string CompensationRewardsPopup::GetTitleText() const {
    return title.empty() ? Translate("CompensationRewardsPopup_Title") : title;
}
