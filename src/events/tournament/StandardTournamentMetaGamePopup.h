// The popup of an event with a leaderboard: the board for those who are on it, how to get there for all others, and the
// rewards on the way.
#pragma once

#include "app/RichTextFormatter.h"
#include "model/MetaGame.h"
#include "schema/forward/friends.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class GraphicChanger;
class MetaGameItemCurrencyListCreator;
class MetaGamePopupUI;
class MetaGameRewardMarkerProgressBar;
class StandardLeaderBoard;

struct TournamentPopupOptions {
    bool showLeaderboard = true;  // off: what the event is about, also for those who are on the board
    bool ended = false;           // only the board is left
    bool opensByItself = false;   // a button leads to the event's game; otherwise the player comes from there
    int maxScore = 0;             // which fills the bar of a row; 0: there are none
    Callback<int> onPlayerPositionUpdated = {};
};

class StandardTournamentMetaGamePopup : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(StandardTournamentMetaGamePopup, UIPopup)
public:
    void InitDependencies(GlobalContext& context) override;
    void Init(const MetaGameTemplate& event, const TournamentPopupOptions& options);

    PopupSize Size() const override { return kOfEvents; }
    std::string popupDialogPrefabPath() const override { return "PopUpDialog_WithBannerTitle"; }
    void OnBackgroundClicked() override { Close(); }
    void PlayerCurrencyChanged(CurrencyType) override;

protected:
    virtual void OnInit() {}  // the last step of Init
    const MetaGameTemplate& Event() const { return *metaGameTemplate; }
    void OnFrame(float seconds) override;

private:
    void ShowHowToJoin();
    void Play();
    void ShowScore();
    void ShowBoard(const TournamentPopupOptions& options);
    void ShowEnd();
    void OnPlayersUpdated(const LeaderBoardTO& board);
    void ShowRewardsLine(const std::string& text);  // empty: there is none
    std::string PointsIcon() const;

    Ref<MetaGamePopupUI> metaGamePopupUI;
    Ref<GraphicChanger> leaderboardJoinedGraphicChanger;  // active: the board is shown
    Ref<StandardLeaderBoard> leaderBoard;
    Ref<Object> progressBarArea;  // above the board
    Ref<MetaGameRewardMarkerProgressBar> progressBar;
    Ref<Text> collectTokenTextWithLeaderboard, rewardsForTopPlayersText;
    std::string howToJoin = "GenericTournament_HowToJoinFormat";
    std::string howToCollectPoints = "GenericTournament_HowToCollectPointsFormat";
    Ref<Object> rewardsForTopPlayersParentObj;
    RichTextFormatter rewardsForTopPlayersTextFormatter;

    Ref<Image> eventImage;
    Ref<Text> joinInstructionText, playerCurrencyAmountText, mergeInstructionText;
    std::string collectInstruction = "_CollectInstruction";  // the text of mergeInstructionText, after the event's name
    Ref<MetaGameItemCurrencyListCreator> itemListCreator;
    Optional<CustomButton> playButton;

    Shared<MetaGameTemplate> metaGameTemplate;  // a copy: logins replace the configuration
    std::shared_ptr<const MetaGame> behaviour;
    const ITournamentMetaGame* tournament = nullptr;
    bool canClimb = false;  // the board is shown, and points still count
};
