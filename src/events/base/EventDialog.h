// A full screen of an event: its name, the time it still has, and the way out. The theme's `eventDialog` brings these,
// and the template the `leaderboardButton` where others play for places too:
//
//     LadderMetaGameDialog+eventDialog scene=scene_morning ribbon=ribbon_morning
//       ...                                            # what it is about
//
// With `music=music/game_calm` it has its own as long as it is open.
//
//     void LadderMetaGameDialog::Init(const LadderMetaGameTemplate& event, Action whenClosed) {
//         ShowEvent(event, std::move(whenClosed));
#pragma once

#include "engine/sound/Sounds.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "schema/forward.h"
#include "ui/UIDialog.h"

class EndTimeDisplay;
class LeaderboardButton;
class TokenDispenser;

void BehindWave(GlobalContext& context, Action change);  // which covers the screen for a moment

class EventDialog : public GameUIDialog {
    UI_COMPONENT(EventDialog, GameUIDialog)
public:
    void InitDependencies(GlobalContext& context) override;
    void Close() override;
    void OnClosed() override;

protected:
    void ShowEvent(const MetaGameTemplate& event, Action whenClosed);  // the action runs in any case
    bool HasEnded() const;                                             // since the screen was opened: no new game then
    std::string Translate(const char* key) const;
    // What has been won flies: points to the button with the player's place, prizes to where they gather.
    void FlyPoints(const Object& from, int64_t points);
    void FlyPrizes(const protobuf::MessageList<CurrencyAmount>& prizes, Object& from, Object& tray) const;

    Ref<GlobalContext> globalContext;
    Ref<Text> titleText;
    Ref<EndTimeDisplay> endTimeDisplay;
    Optional<LeaderboardButton> leaderboardButton;

private:
    Ref<Animator> animator;
    Ref<CustomButton> closeButton;
    Sound music;

    std::string eventId;
    bool wasRunning = false;  // when this was opened
    Ref<TokenDispenser> pointDispenser;
    Action onClosed;
};
