// What friends have sent the player, and what the player sends them.
#pragma once

#include "ui/UIPopup.h"

class CountBadge;
class SocialGiftList;
class ToggleButton;
class ToggleButtonGroup;

class SocialGiftsPopup final : public UIPopup {
    UI_COMPONENT(SocialGiftsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Friends/SocialGiftsPopup";

    void Init();

    static int GetNumNotifications(GlobalContext& context);  // for the menu: what can be claimed, and one for sending
    void SetTabToGifts();
    void SetTabToPumpkin();
    void ShowTips();

protected:
    void OnFrame(float seconds) override;

private:
    void LoadFriends();
    void OnFriendsFound(const std::vector<Shared<PlayerTO>>& found);
    void OnFriendsUnreachable();
    void RefreshNotificationNumbers();
    void ShowNoFriends();
    bool AreOthersUnlocked() const;  // gifts that are not pumpkins
    void OnSendCardsClicked();
    void OnAddFriendsClicked();

    Ref<ToggleButtonGroup> tabButtonGroup;
    Ref<SocialGiftList> energyGifts, cardGifts, pumpkinGifts;
    Ref<CountBadge> energyGiftNotificationObject, cardGiftNotificationObject, pumpkinGiftNotificationObject;
    Ref<CustomButton> sendCardsShorcutButton;
    Ref<Object> noFriendsGraphic;

    Ref<ToggleButton> pumpkinGiftsToggle, energyGiftsToggle, cardGiftsToggle;  // in this order
    int shownGifts = 0;
    int64_t shownDay = 0;  // when that day ends
    RoutineHandle loadingAgain;
};
