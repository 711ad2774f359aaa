#include "events/minigames/ScratchcardMetaGamePopup.h"

#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGamePopupUI.h"
#include "events/minigames/ScratchCards.h"
#include "model/CurrencyHelper.h"
#include "schema/progress.h"
#include "schema/shop.h"
#include "ui/currency/CurrencyDisplay.h"

UI_TEMPLATE(ScratchcardMetaGamePopup, numScratchcardsText, scratchcardsAvailableObject, scratchCardPlayButton,
            scratchCardPlayButtonWithPurchase, purchaseCostCurrencyDisplay)
UI_TEMPLATE(ScratchcardProgressiveMetaGamePopup, rewardImage, rewardSprites)
UI_TEMPLATE(ScratchcardMetaGameButtonUpdater)

void ScratchcardMetaGamePopup::OnInit() {
    const auto* event = EventAs<ScratchCardMetaGameTemplate>();
    const InGameProduct* offer = event ? ScratchCards::Offer(*globalContext, *event) : nullptr;
    const int64_t cards = ScratchCards::Owned(*globalContext);
    numScratchcardsText->SetText(CurrencyHelper::FormatCurrencyAmount(cards));
    scratchcardsAvailableObject->SetActive(cards > 0);
    scratchCardPlayButton->object->SetActive(cards > 0);
    scratchCardPlayButton->SetAction<&ScratchcardMetaGamePopup::OnScratchButtonClicked>(this);
    scratchCardPlayButtonWithPurchase->object->SetActive(cards < 1 && offer);
    scratchCardPlayButtonWithPurchase->SetAction<&ScratchcardMetaGamePopup::OnScratchButtonClicked>(this);
    if (offer) {
        ScratchCards::ShowOffer(*globalContext, *offer, *scratchCardPlayButtonWithPurchase,
                                *purchaseCostCurrencyDisplay);
    }
    if (event && !event->rewards.empty()) {
        Body().ShowProgressBar(*event, {}, event->rewards, RewardMarkerProgressBarMode::ProgressivePoint);
    }
}

void ScratchcardMetaGamePopup::OnScratchButtonClicked() {
    GlobalContext& context = *globalContext;
    const Shared<ScratchCardMetaGameTemplate> event = EventAs<ScratchCardMetaGameTemplate>()->Clone();
    Close();
    ScratchCards::Play(context, *event);
}

void ScratchcardProgressiveMetaGamePopup::OnInit() {
    ScratchcardMetaGamePopup::OnInit();
    const auto* event = EventAs<ScratchCardMetaGameTemplate>();
    const int32_t last = static_cast<int32_t>(rewardSprites.all.size()) - 1;
    rewardImage->object->SetActive(event && !event->rewards.empty() && last >= 0);
    if (!rewardImage->object->IsActive()) return;
    const int32_t claimed = ProgressOf(*globalContext, *event).lastClaimedLevel;
    rewardImage->SetSprite(rewardSprites.all[static_cast<size_t>(std::clamp(claimed, 0, last))]);
}

int64_t ScratchcardMetaGameButtonUpdater::NotificationNumber() const {
    return ScratchCards::Owned(*globalContext);
}
