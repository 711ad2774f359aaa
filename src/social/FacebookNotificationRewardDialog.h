// Tells who has come aboard, and what they brought: a letter arrives, opens and names up to three of them. The balances
// have the rewards already.
//
//     dialog->Init(rewards, players, Action::To<&Listener::OnShown>(this));
//     dialog->Closed.Add(...);
#pragma once

#include <vector>

#include "engine/core/Callback.h"
#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "schema/profiles.h"
#include "ui/UIDialog.h"
#include "ui/currency/HeldBack.h"

class CurrencyDisplay;
class FacebookPlayerDisplay;

class FacebookNotificationRewardDialog : public GameUIDialog {
    UI_COMPONENT(FacebookNotificationRewardDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/Facebook/FriendNotificationRewardDialog";

    using Players = std::vector<Shared<PlayerInfoTO>>;

    std::string GetDialogID() const override { return "FacebookNotificationRewardDialog"; }
    void Close() override;

    // The action comes once the player sees who it is about: whoever arrives later needs another dialog.
    void Init(const CurrencyList& rewards, Players players, Action onNotificationDisplayed);

    void AssignRewards() { ShowRewards(); }  // by the clip, once all has disappeared

    static constexpr size_t MaxPlayersToShow = 3;

protected:
    virtual void SetLocalisationText();
    virtual void SetPlayerNameText(const std::string& names);  // with a blank at the end
    virtual void ShowRewards();

    Ref<CustomButton> collectButton;
    Ref<Text> titleText, playerNameText;

    CurrencyList rewardCurrencies;
    HeldBack heldBack;  // these, until they are shown
    Players playerInfos;

private:
    Routine OpenAfterDelay(Action onNotificationDisplayed);
    void ShowCurrencies();
    void ShowPlayers();
    void Reward_RoutineEnd() { CloseImmediate(); }

    Ref<Animator> animator;
    std::vector<Ref<CurrencyDisplay>> currencyDisplays;
    std::vector<Ref<FacebookPlayerDisplay>> facebookPlayerDisplays;
    float waitTimeBeforeOpening = 3;  // seconds
    Sound appearAudio, openAudio;
};
