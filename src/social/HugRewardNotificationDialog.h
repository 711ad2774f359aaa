// Tells who has hugged the player, and hands out the prizes that so many hugs have reached.
#pragma once

#include "social/FacebookNotificationRewardDialog.h"

class HugRewardNotificationDialog final : public FacebookNotificationRewardDialog {
    UI_COMPONENT(HugRewardNotificationDialog, FacebookNotificationRewardDialog)
public:
    static constexpr const char* kTemplate = "UI/Friends/Hugs/HugRewardNotificationDialog";

    // The highest of the prizes, by its place in the event; below 0: none was reached.
    void Init(const CurrencyList& rewards, Players players, Action onNotificationDisplayed, int32_t rewardIndex);

protected:
    void SetLocalisationText() override;
    void SetPlayerNameText(const std::string& names) override;
    void ShowRewards() override;

private:
    void FlyHearts(const Action& whenSeen) const;  // to the event's button
    void OpenPresent();                            // after the hearts, which it would cover
    void FlyPrize();                               // the player has read of it already, so no card shows it again

    Ref<Text> rewardText;  // how many hugs

    int32_t prizeIndex = -1;
};
