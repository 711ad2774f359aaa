// A letter in the news: its title, and opened what it says and what it brings.
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/forward/friends.h"

class CurrencyDisplay;
class GlobalContext;
class GraphicChanger;
class ListItemAnimator;

class MailboxElement final : public Component {
    UI_COMPONENT(MailboxElement, Component)
public:
    void Init(GlobalContext& context, const MailboxMailInfo& mail, Action refreshNotifications);

private:
    void ToggleExpand();
    void ClaimReward();
    void RefreshMailIcon();
    Routine StayInView();

    Ref<CustomButton> claimButton;
    Ref<Text> mailTitleText, mailReceivedTimeText, mailContentText, mailExpireTimeText;
    Ref<GraphicChanger> graphicChanger;  // new or known
    Ref<Object> expandArrow, rewardAndClaimButtonParent;
    Ref<ListItemAnimator> contentPanel;
    std::vector<Ref<CurrencyDisplay>> rewardDisplays;

    Ref<GlobalContext> globalContext;
    Action whenChanged;
    std::string mailId;
    bool hasGift = false, expanded = false;
    double moveEnd = 0;  // seconds
};
