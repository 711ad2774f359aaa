#include "events/base/MetaGamePopupUI.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameRewardMarkerProgressBar.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(MetaGamePopupUI, endTimeDisplay, enjoyText, closeText, metaGameMarkerProgressBar, rewardInformationBubble,
            infoTextBubble, rewardCurrencyDisplays, rewardInfoButton, showEndTime)

void MetaGamePopupUI::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    if (!metaGameMarkerProgressBar) return;
    metaGameMarkerProgressBar.get()->InitDependencies(context);
    metaGameMarkerProgressBar.get()->object->SetActive(false);
}

void MetaGamePopupUI::Init(const MetaGameTemplate& event, bool openingOnLaunch) {
    metaGameTemplate = Shared<MetaGameTemplate>(event.CloneMessage());
    const LocalisationRepository& texts = *globalContext->localisation;
    if (enjoyText) enjoyText.get()->SetText(texts.GetTranslation("MetaGame_Enjoy"));
    if (closeText) closeText.get()->SetText(texts.GetTranslation("ItemInfoPopup_TapToClose"));
    if (openingOnLaunch && infoTextBubble) infoTextBubble.get()->SetTextBubbleActive(true);
    if (endTimeDisplay) endTimeDisplay.get()->Init(EndOfRun(*globalContext, event), *globalContext);
    SetShowEndTime(showEndTime);
}

void MetaGamePopupUI::SetShowEndTime(bool show) {
    showEndTime = show;
    if (endTimeDisplay) endTimeDisplay.get()->SetOn(show);
    if (enjoyText) enjoyText.get()->object->SetActive(!show);
}

void MetaGamePopupUI::ShowProgressBar(std::string_view currencyId, const MetaGame::Levels& rewards) {
    MetaGameRewardMarkerProgressBar* bar = metaGameMarkerProgressBar.get();
    if (!bar) return;
    bar->object->SetActive(true);
    bar->Init(*metaGameTemplate, currencyId, rewards, RewardMarkerProgressBarMode::Normal);
}

void MetaGamePopupUI::ShowProgressiveProgressBar(const MetaGame::Levels& rewards) {
    MetaGameRewardMarkerProgressBar* bar = metaGameMarkerProgressBar.get();
    if (!bar) return;
    bar->object->SetActive(true);
    bar->Init(*metaGameTemplate, {}, rewards, RewardMarkerProgressBarMode::ProgressivePoint);
    const int32_t next = MetaGameService::GetProgressLevel(*globalContext->player->coreInfo, metaGameTemplate->id);
    if (const MetaGameReward* reward = rewards.Find(next)) InitRewardTextBubble(*reward);
}

void MetaGamePopupUI::InitRewardTextBubble(const MetaGameReward& reward) {
    if (rewardCurrencyDisplays.empty()) return;
    const CurrencyList amounts = globalContext->Config().GetRewardKeyCurrencyAmounts(
        reward.rewardkeys, globalContext->player->coreInfo->landProgress->landNumber);
    for (size_t i = 0; i < rewardCurrencyDisplays.size(); ++i) {
        CurrencyDisplay& display = *rewardCurrencyDisplays[i].get();
        display.object->SetActive(i < amounts.size());
        if (i >= amounts.size()) continue;
        display.InitDependencies(*globalContext);
        display.ShowCurrency(amounts[i], {.showSingleAmount = true, .showAnimation = true});
    }
    if (rewardInfoButton && rewardInformationBubble) {
        rewardInfoButton.get()->SetAction<&TextBubble::ToggleTextBubble>(rewardInformationBubble.get());
    }
}
