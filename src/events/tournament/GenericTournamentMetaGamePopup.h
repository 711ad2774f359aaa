// The popup of an event with a leaderboard: who stands where, what that brings, and how to join. What all of them have
// in common; StandardTournamentMetaGamePopup is the ordinary one.
#pragma once

#include "app/RichTextFormatter.h"
#include "model/MetaGame.h"
#include "ui/UIPopup.h"

class GraphicChanger;
class StandardLeaderBoard;

struct TournamentPopupOptions {
    bool showLeaderboard = true;   // off: what the event is about, also for those who are on the board
    bool ended = false;            // only the board is left
    bool openingOnLaunch = false;  // by itself
    int maxScore = 0;              // which fills the bar of a row; 0: there are none
    Callback<int> onPlayerPositionUpdated = {};
};

class GenericTournamentMetaGamePopup : public UIPopup {
    UI_COMPONENT(GenericTournamentMetaGamePopup, UIPopup)
public:
    void InitDependencies(GlobalContext& context) override;
    virtual void Init(const MetaGameTemplate& event, const TournamentPopupOptions& options) = 0;

    PopupSize Size() const override { return kOfEvents; }
    std::string GetTitleText() const override;
    std::string GetPopupID() const override { return "TournamentMetaGamePopup"; }
    std::string popupDialogPrefabPath() const override { return "PopUpDialog_WithBannerTitle"; }
    void OnBackgroundClicked() override { Close(); }

protected:
    void PreSetup(const MetaGameTemplate& event);   // the first step of each Init
    void ShowRewardsLine(const std::string& text);  // empty: there is none
    // "Prizes for the top ~3~.", or how many players are missing until there are prizes.
    std::string FormatRewardsLine(const std::string& format, int32_t number) const;

    const MetaGameTemplate& Event() const { return *metaGameTemplate; }
    const ITournamentMetaGame* Tournament() const { return behaviour ? behaviour->AsTournament() : nullptr; }
    const CurrencyTemplate* AssociatedCurrency() const;

    Ref<StandardLeaderBoard> leaderBoard;
    Ref<Text> joinInstructionText;
    Optional<GraphicChanger> leaderboardJoinedGraphicChanger;  // active: the board is shown

private:
    Optional<Text> playerCurrencyAmountText;
    Ref<Text> rewardsForTopPlayersText;
    Ref<Object> rewardsForTopPlayersParentObj;
    RichTextFormatter rewardsForTopPlayersTextFormatter;

    Shared<MetaGameTemplate> metaGameTemplate;  // a copy: the configuration may be replaced meanwhile
    std::shared_ptr<const MetaGame> behaviour;
};
