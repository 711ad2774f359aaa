// The popup of a tournament: the leaderboard for those who are on it, how to get there for all others, and the rewards
// on the way.
#pragma once

#include "events/tournament/GenericTournamentMetaGamePopup.h"

class MetaGameItemCurrencyListCreator;
class MetaGamePopupUI;
class MetaGameRewardMarkerProgressBar;
class TextBubble;

class StandardTournamentMetaGamePopup : public GenericTournamentMetaGamePopup {
    UI_COMPONENT(StandardTournamentMetaGamePopup, GenericTournamentMetaGamePopup)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init(const MetaGameTemplate& event, const TournamentPopupOptions& options) override;

protected:
    virtual std::string GetLeaderboardRewardInfoText(bool canGetRewards) const;
    virtual void InitTournamentProgressBar();     // above the board
    virtual void InitNonTournamentProgressBar();  // below what the event is about
    virtual std::string GetCollectInstructionText() const;

    Ref<MetaGameRewardMarkerProgressBar> progressBar;
    Ref<MetaGamePopupUI> metaGamePopupUI;
    Optional<Object> progressBarArea;

private:
    void ShowBoard(const TournamentPopupOptions& options, const std::string& iconName);
    void OnPlayersUpdated(const LeaderBoardTO& board);

    Optional<Image> eventImage;
    Ref<Text> collectTokenTextWithLeaderboard, mergeInstructionText;
    Optional<MetaGameItemCurrencyListCreator> itemListCreator;
    Optional<TextBubble> infoTextBubble;
};
