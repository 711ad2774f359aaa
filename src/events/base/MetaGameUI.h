// What the player sees of a timed event: how it opens, and how it looks on the main screen. Each kind says so beside
// its screens; its rules are a MetaGame, which the game server has too:
//
//     class ScratchCardEvent final : public MetaGameUIOf<ScratchCardMetaGameTemplate> {
//         using MetaGameUIOf::MetaGameUIOf;
//         void ShowMetaGameDialog(GlobalContext& context, const MetaGameOpening& opening) const override {
//             ShowEventPopup(context, event, opening);
//         }
//     };
//     META_GAME_UI(ScratchCardEvent)
//
//     MetaGameUI::Of(event)->ShowMetaGameDialog(context, {.onClosed = ...});
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "model/MetaGame.h"

class GlobalContext;
class LocalisationRepository;

struct MetaGameOpening {
    Callback<int> onPlayerPositionUpdatedOnTournament = {};
    Action onClosed = {};          // always runs, also when there was nothing to open
    bool openingOnLaunch = false;  // it opens by itself
};

class MetaGameUI : public EventKinds<MetaGameUI> {
public:
    virtual ~MetaGameUI() = default;

    virtual void ShowMetaGameDialog(GlobalContext&, const MetaGameOpening& opening) const { opening.onClosed(); }
    // For an event that has a land: its dialog shows the way there on the world map, whose marker calls this.
    virtual void OpenFromMap(GlobalContext&, const MetaGameOpening& opening) const { opening.onClosed(); }
    // After gains: for events that claim what was reached in a way of their own.
    virtual void UpdateProgress(GlobalContext&) const {}
    virtual bool IsButtonPlacedOnTheRightSide() const { return true; }
    // The picture that flies to the event's button. Empty: that of the currency which the event brings.
    virtual std::string_view GetDispenseTokenSpriteName(const GameConfig&) const { return {}; }

    // Only events with a leaderboard have these: events/tournament/TournamentOf.h.
    virtual void ShowMetaGamePopup(GlobalContext&, const MetaGameOpening& opening) const { opening.onClosed(); }
    virtual std::string GetRewardPopupPath() const { return {}; }  // its template
    virtual std::string GetTournamentTitle(const LocalisationRepository&) const { return {}; }
    virtual std::string_view GetTournamentIconName() const { return {}; }
};

template <class T>
class MetaGameUIOf : public MetaGameUI {
public:
    using Template = T;
    explicit MetaGameUIOf(const T& event) : event(event) {}

protected:
    const T& event;
};

#define META_GAME_UI(Kind) [[maybe_unused]] static const bool metaGameUI##Kind = MetaGameUI::Register<Kind>();
