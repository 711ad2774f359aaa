// A full screen of an event: its name, the time it still has, and the way out. The theme's `eventDialog` brings these,
// and the template the `leaderboardButton` where others play for places too:
//
//     LadderMetaGameDialog+eventDialog scene=scene_morning ribbon=ribbon_morning
//       ...                                            # what it is about
//
// With `music=music/game_calm` it has its own as long as it is open. Its info button opens the tips that `tips=` names,
// below UI/MetaGame.
//
//     void LadderMetaGameDialog::Init(const LadderMetaGameTemplate& event, Action whenClosed) {
//         ladder = event.Clone();
//         ShowEvent(ladder, std::move(whenClosed));
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "model/PlayerCurrencyService.h"
#include "schema/events.h"
#include "schema/request_types.h"
#include "ui/UIDialog.h"

class CurrencyDisplay;
class EndTimeDisplay;
class LeaderboardButton;
class PrizeRow;
class TokenDispenser;

// Changes what is on the screen while a transition covers it.
void BehindWave(GlobalContext& context, Action change, const std::string& transition = "UI/ScreenTransitionDialog");

class EventDialog : public AnimatedDialog {
    UI_COMPONENT(EventDialog, AnimatedDialog)
public:
    void OnClosed() override;

protected:
    // Keeps the event, which its configuration may have lost meanwhile. The action runs in any case.
    void ShowEvent(Shared<MetaGameTemplate> event, Action whenClosed);
    MetaGameProgress& Progress() const;
    bool HasEnded() const;         // since the screen was opened: no new game then
    virtual void OnEventOver() {}  // just before what was won is paid; may come more than once
    virtual void ShowInfo();
    void ShowBalance(CurrencyDisplay& display, const CurrencyId& currency) const;
    // Winnings fly: points to the button with the player's place, prizes to where they gather.
    void FlyPoints(const Object& from, int64_t points);
    void FlyPrizes(const CurrencyList& prizes, Object& from, const PrizeRow& tray) const;
    // Tells why the server has not gone on with a game. Without a response it only says that this has failed.
    template <class Resp>
    void ShowRefusal(const Shared<Resp>& response) const {
        using Status = decltype(Resp::status);
        const bool isOver = response && (response->status == Status::MetaGameNotAvailable || HasEnded());
        const bool hasNone = response && response->status == Status::NoGameInProgress;
        ShowMessage(isOver    ? kIsOver
                    : hasNone ? "PickOrBankPlayPick_NoGameInProgress"
                              : "PickOrBankPlayPick_GenericFailure");
    }
    void ShowMessage(const char* key, Action whenRead = {}) const;
    static constexpr const char* kIsOver = "PickOrBankPlayPick_MetaGameNotAvailable";

    Ref<Text> titleText;
    Ref<EndTimeDisplay> endTimeDisplay;
    Optional<LeaderboardButton> leaderboardButton;
    std::string tips;

private:
    bool IsRunning() const;
    void FinishWhenOver();
    bool HasRankingLeft() const;  // it can be looked at after the event's end

    Optional<CustomButton> infoButton;
    Sound music;

    Shared<MetaGameTemplate> shownEvent;
    bool wasRunning = false;  // when this was opened
    Ref<TokenDispenser> pointDispenser;
    Action onClosed;
};
