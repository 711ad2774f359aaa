// What the scratch cards' event is about, how many cards the player has, and the way to play them. Its button counts
// them, too, whatever currency the event names.
#pragma once

#include "engine/motion/SpriteList.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/base/MetaGameButtonUpdater.h"

class CurrencyDisplay;

class ScratchcardMetaGamePopup : public BaseMetaGamePopup {
    UI_COMPONENT(ScratchcardMetaGamePopup, BaseMetaGamePopup)
protected:
    void OnInit() override;

private:
    void OnScratchButtonClicked();

    Ref<Text> numScratchcardsText;
    Ref<Object> scratchcardsAvailableObject;
    Ref<CustomButton> scratchCardPlayButton, scratchCardPlayButtonWithPurchase;
    Ref<CurrencyDisplay> purchaseCostCurrencyDisplay;
};

// With a picture of the next reward, where the event has levels.
class ScratchcardProgressiveMetaGamePopup final : public ScratchcardMetaGamePopup {
    UI_COMPONENT(ScratchcardProgressiveMetaGamePopup, ScratchcardMetaGamePopup)
protected:
    void OnInit() override;

private:
    Ref<Image> rewardImage;
    SpriteList rewardSprites;  // by level, the last one for all further ones
};

class ScratchcardMetaGameButtonUpdater final : public NotificationMetaGameButtonUpdater {
    UI_COMPONENT(ScratchcardMetaGameButtonUpdater, NotificationMetaGameButtonUpdater)
protected:
    int64_t NotificationNumber() const override;
};
