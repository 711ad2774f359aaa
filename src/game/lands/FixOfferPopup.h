// Offers to watch an advert for a cheaper repair. Who declines pays the full price.
#pragma once

#include "engine/template/Fields.h"
#include "schema/ads.h"
#include "ui/UIPopup.h"

class FixOfferPopup final : public UIPopup {
    UI_COMPONENT(FixOfferPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/FixOfferPopup";

    void Init(const CurrencyAdReward& advert, int64_t originalPrice, Action onNoThanksClicked, Action onWatched);

    // Offers last as long as the advert's pause, counted from the start of the player's day, and end with it. The day
    // begins when its date does in UTC. All are milliseconds, and the pause is not 0.
    static int64_t EndOfOffer(int64_t nowMs, int64_t dayStartMs, int64_t pauseMs);

    static constexpr const char* kId = "FixOfferPopup";

protected:
    void OnFrame(float seconds) override;

private:
    void OnNoThanksClicked();
    void OnWatchClicked();

    Ref<Text> instructionText, priceText, saveText, endTimeText;
    Ref<CustomButton> watchButton;

    std::string advertId;
    Action onNoThanks, onWatched;
    int64_t endTime = 0;  // server milliseconds
};
