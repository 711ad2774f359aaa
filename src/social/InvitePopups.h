// Players who bring friends into the game are rewarded as these arrive.
#pragma once

#include "ui/UIPopup.h"
#include "ui/rewards/ShowRewards.h"

class CountBadge;
class CurrencyDisplay;
class MessageDisplayer;
class SliderController;

// The reward for the first friend. Null once somebody has come: from then on a reward takes several friends.
const CurrencyAmount* RewardForInviting(const GlobalContext& context);

// By the social network or by a link, and what so many friends bring.
class InviteFriendsPopup final : public UIPopup {
    UI_COMPONENT(InviteFriendsPopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Friends/InviteFriendsPopup";

    void Init();
    // For a friend who has just arrived: the rewards have been credited.
    void PlayRewardAnimation(int progressAmount, const Rewards& prizes);
    CustomButton* GetLinkInviteButton() const { return linkInviteButton.get(); }
    CustomButton& FriendsButton() const { return *friendsButton; }

    Ref<Object> detailsSection, progressSection;  // lessons point at them

private:
    void Refresh();
    void ShowFriendCounts();
    int NumTokens() const;
    int NextCost(int tokens) const;
    Routine CountUp(int tokens, Action showPrizes);

    void OnFacebookInviteClicked();
    void OnLinkInviteClicked();
    Routine ShareLink();
    void DoBotInvite();
    void ShowFriends();

    Ref<Object> rewardStep;
    Ref<SliderController> progressSlider;
    std::vector<Ref<CurrencyDisplay>> rewardDisplay;
    Ref<Text> allRewardedText;
    Ref<CustomButton> linkInviteButton, friendsButton;
    Ref<Text> friendsNumberText;
    Ref<CountBadge> unreadMessages;
    Ref<MessageDisplayer> messageDisplayer;

    std::string inviteLink;  // empty until it has been made
};

// For friends in the social network only.
class InvitePopup final : public UIPopup {
    UI_COMPONENT(InvitePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Facebook/InvitePopup";

    void Init(Callback<bool> onClose);  // whether the player has begun to invite

private:
    void OnInviteClicked();

    Ref<Text> guideText;
    Ref<CurrencyDisplay> rewardAmountDisplay;

    bool invited = false;
};
