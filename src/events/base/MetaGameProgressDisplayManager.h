// The buttons of the running events, in a list at each side of the main screen. What the player gains of an event's
// currency flies there as tokens, and the button's bar fills as they land. Whoever has given it may tell in the same
// frame where that was; else they come from the middle, as soon as nothing covers the buttons:
//
//     mainDialog->metaGameManager().TokensComeFrom(*chest->object);
#pragma once

#include <map>

#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"
#include "events/base/EventClaims.h"
#include "schema/config_types.h"
#include "schema/currency.h"
#include "schema/events.h"
#include "schema/forward/event_requests.h"

class ExpandableUIIconList;
class GlobalContext;
class MetaGameButtonUpdater;
class MetaGameProgressUpdater;
class MetaGameRewardMarkerProgressBar;
class NextLevelMetaGameButton;
class TokenDispenser;

class MetaGameProgressDisplayManager final : public Component {
    UI_COMPONENT(MetaGameProgressDisplayManager, Component)
public:
    Event<> onListsChanged;                   // a side has got its first button, or lost its last one
    Event<const MetaGameTemplate&> onGained;  // the event's tokens are about to fly

    void Init(GlobalContext& context, MetaGameRewardMarkerProgressBar* barOfMergePage);
    void SetMainDialogPage(MainDialogPageType page, int iconsInClosedList);
    void LevelIncreased();
    void ArrangeButtons();  // also when the offers' button has come or gone

    MetaGameButtonUpdater* GetMetaGameButton(std::string_view eventId) const;  // null: it does not run
    MetaGameButtonUpdater* ButtonInSight(std::string_view eventId) const;      // null also where the page has none
    ExpandableUIIconList& leftIconList() const { return *m_LeftIconList; }
    ExpandableUIIconList& rightIconList() const { return *m_RightIconList; }
    void CollapseAllMetaGameLists();
    Routine ShowWhereTheyOpen(std::vector<std::string> events, Action whenSeen);

    // ---- Currency of events: src/events/base/EventTokens.cpp
    void ShowGains(bool hasBalanceChanged);
    void TokensComeFrom(const Object& source) { tokenSource = TokenSource{source.WorldRect().Center()}; }
    void TokensComeFromItem(const Object& item, Sprite look) {  // they are as large as it, and look like it
        tokenSource = TokenSource{item.WorldRect().Center(), std::move(look), item.Size()};
    }
    void CountAsSeen(const MetaGameTemplate& event);  // its own screen has shown what came in there
    // Shows something that counts for an event without being a currency of the player, such as a hug.
    void ShowCounted(const MetaGameTemplate& event, CurrencyType picture, int amount, Object& source, Action whenSeen);
    void ShowSavings(const protobuf::MessageList<ProgressiveMetaGameReward>& gained, const Object& merged);
    bool isDispensingTokens() const;                         // or showing rewards
    bool IsGainHidden(const MetaGameTemplate& event) const;  // its currency is held back: the reels still turn
    bool IsPrizeDue() const;                                 // a level has paid, and the player is about to see it

protected:
    void OnFrame(float seconds) override;

private:
    struct TokenSource {
        Vec2 place;
        Sprite look = {};
        std::optional<Vec2> size = {};
    };
    struct Tokens {
        std::string eventId;
        int64_t amount = 0;
        Sprite picture;
        Vec2 from;
        std::optional<Vec2> size = {};
    };

    void ShowRuns();
    void AddButton(const MetaGameTemplate& event);
    std::vector<std::string> WhatNextLandBrings() const;  // ids; an empty one for the wheel
    void ShowNextLevelMetaGames();
    void UpdateNotificationIndicators();
    void UpdateMainMetaGameProgressBar();
    void OpenEventOfBar();
    ExpandableUIIconList& ListOf(const MetaGameButtonUpdater& button) const;

    void RefreshMetaGameProgressUI();
    void ShowProgress(MetaGameButtonUpdater& button) const;
    std::map<std::string, int64_t> EventBalances() const;
    void TakeClaims(const std::vector<EventClaim>& claims);
    CurrencyList TakeNewCurrencies();
    std::vector<Tokens> TokensOf(const CurrencyList& gained, const TokenSource& from) const;
    void Dispense(std::vector<Tokens> tokens);
    Routine DispenseTokens(std::vector<Tokens> tokens);
    Routine FlyCounted(std::string eventId, CurrencyType picture, int amount, Ref<Object> source, Action whenSeen);
    void OnLanded(const std::string& eventId);
    Routine Fly(Tokens tokens);
    Routine Uncover(Ref<MetaGameButtonUpdater> button);
    void FoldAgain();
    TokenDispenser* DispenserFor(const std::string& eventId);

    Ref<ExpandableUIIconList> m_LeftIconList, m_RightIconList;
    Ref<Object> leftNotificationsObject, rightNotificationsObject;  // something waits in the closed part of the list
    Template<NextLevelMetaGameButton> nextLevelMetaGameButton, nextLevelWheelButton;
    Ref<Object> tokenDispenserParent;
    Ref<MetaGameProgressUpdater> metaGameProgressUpdater;

    Ref<GlobalContext> globalContext;
    Ref<MetaGameRewardMarkerProgressBar> mainMetaGameProgressBar;
    std::string eventOfBar;
    std::vector<Ref<MetaGameButtonUpdater>> buttons;
    std::vector<Ref<NextLevelMetaGameButton>> nextLevelMetaGameButtons;
    std::map<std::string, Ref<TokenDispenser>> tokenDispensers;  // by event
    std::map<std::string, int> awaitingTokens;                   // by event: how many flights are still to land
    MainDialogPageType currentPage = {};
    float sinceCheck = 0;
    bool hasExpandedList = false;                    // to show where a token goes, or an event opens
    std::map<std::string, int64_t> countedBalances;  // of the events' currencies, as the buttons show them
    std::optional<TokenSource> tokenSource;          // of what is gained in this frame
    bool hasGained = false;                          // and no token has flown yet
};
