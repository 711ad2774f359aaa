// After the prizes of a game are banked: what they are, how many rounds it took, the place on the board, and another
// game. Eggs and burrows each have a template.
//
//     StartLastingRoutine(PickOrBankCollectDialog::Show(globalContext, templatePath, std::move(banked)));
#pragma once

#include "engine/core/Routine.h"
#include "events/screens/PlayButton.h"
#include "model/MetaGame.h"
#include "schema/forward/friends.h"
#include "ui/UIDialog.h"
#include "ui/rewards/ShowRewards.h"

class CustomButton;
class Image;
class PrizeRow;
class Text;

struct BankedGame {
    Shared<MetaGameTemplate> event;
    Rewards rewards = {};  // the player has them
    int32_t rounds = 0;
    bool isRankKnown = false;  // by the board that counts these rounds, too
    GamePrice priceOfNewGame = {};
    Action onNewGame = {}, onExit = {};
};

class PickOrBankCollectDialog final : public AnimatedDialog {
    UI_COMPONENT(PickOrBankCollectDialog, AnimatedDialog)
public:
    // With the place that the rounds have brought, or only the prizes once the next game has begun.
    static Routine Show(Ref<GlobalContext> context, std::string templatePath, BankedGame banked);

    void Init(BankedGame banked);
    void OnClosed() override;

protected:
    void OnFrame(float) override;

private:
    void ShowRank(const Shared<LeaderBoardTO>& board, int place, int tribePlace);
    void OnPlayNewGameSelected();

    Ref<Text> currentRankText, roundProgressText;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> newGameButton;
    Ref<Image> newGameImage;

    BankedGame game;
    bool isNewGameWanted = false;
};
