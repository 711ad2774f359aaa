// The hugs event: whom the player can hug, who has hugged the player, and what so many accepted hugs bring.
#pragma once

#include "events/base/BaseMetaGamePopup.h"
#include "schema/forward/progress.h"
#include "social/base/FriendLists.h"
#include "social/base/FriendMessages.h"

class CountBadge;
class CurrencyDisplay;
class EndTimeDisplay;
class MetaGameMarkerProgressBar;
class ToggleButtonGroup;

// Each friend can be hugged again after some hours, and so many of them at a time.
class HugsFriendList final : public SelectableFriendList {
    UI_COMPONENT(HugsFriendList, SelectableFriendList)
public:
    Event<> onLoaded;

    void Init(GlobalContext& context, const FriendMessageMetaGameTemplate& event);
    void Refresh();  // some were hugged
    int CalculateMaxSelectable() const;
    bool CanBeHugged(const std::string& playerId) const { return IsSelectable(playerId); }
    int64_t GetNextHugTime() const;  // when one of the friends can be hugged again; 0: nobody has to wait

protected:
    bool IsSelectable(const std::string& playerId) const override;
    void OnFriendsLoaded() override {
        SelectableFriendList::OnFriendsLoaded();
        onLoaded();
    }

private:
    const AdditionalMetaProgressInfo* LatestHug(const std::string& playerId) const;  // null: too long ago to count

    std::string eventId;
    int64_t hugDelayTime = 0;  // milliseconds
    int maxHugsPerDay = 0;
};

// Hugs that wait for an answer.
class HugRequestsList final : public Component {
    UI_COMPONENT(HugRequestsList, Component)
public:
    Event<> onProgressRefresh;

    void Init(GlobalContext& context);
    void Refresh();
    void CollectAll();

private:
    void FillRow(Object& row, int index);
    void AcceptHugInvite(const FriendMessage& hug);
    void ViewProfile(const FriendMessage& hug);

    Ref<ListStates> requestStates;
    Ref<LongList> messageParent;

    Ref<GlobalContext> globalContext;
    std::vector<FriendMessage> requests;
};

class HugsMetaGamePopup final : public UIPopup {
    UI_COMPONENT(HugsMetaGamePopup, UIPopup)
public:
    void Init(const FriendMessageMetaGameTemplate& event);

protected:
    void OnFrame(float) override;

private:
    int NumHugs() const;
    void RefreshProgressBar();
    void RewardSpriteClicked(int rewardIndex, Vec2 position);
    void ChangeTab();
    void AddFriends();
    void UpdateHugInstruction();
    void SendHugInvitesToSelected();
    void OnHugAccepted();
    bool IsShowingRequests() const;

    Ref<ToggleButtonGroup> toggleButtonGroup;
    Ref<HugsFriendList> friendTab;
    Ref<HugRequestsList> requestsTab;
    Ref<CountBadge> notificationObject;
    Ref<CustomButton> sendHugsButton, selectAllButton, collectAllButton;
    Ref<Object> addFriendsButton;
    Ref<Text> instructionalHugText;
    Ref<EndTimeDisplay> endTimeText, instructionalHugTime;
    Ref<MetaGameMarkerProgressBar> markerProgressBar;
    std::vector<Ref<CurrencyDisplay>> rewardCurrencyDisplays;

    int shownHugs = 0;
    int64_t endTime = 0;                          // of the event, in milliseconds
    Shared<FriendMessageMetaGameTemplate> event;  // a copy: logins replace the configuration
};

// Explains hugs once, before the first of them.
class HugsInfoPopup final : public BaseMetaGamePopup {
    UI_COMPONENT(HugsInfoPopup, BaseMetaGamePopup)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/HugsInfoPopup";

    std::string popupDialogPrefabPath() const override { return "PopupDialog_WideTitle"; }
};
