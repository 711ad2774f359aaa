// After the prizes of eggs are banked: what they are, how many rounds it took, the place on the board, and another
// game.
#pragma once

#include "events/base/PlayButton.h"
#include "model/PlayerCurrencyService.h"
#include "schema/event_games.h"
#include "ui/UIDialog.h"

class Animator;
class CustomButton;
class Image;
class PrizeRow;
class Text;

class PickOrBankCollectDialog final : public GameUIDialog {
    UI_COMPONENT(PickOrBankCollectDialog, GameUIDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankCollectDialog";

    std::string GetDialogID() const override { return "PickOrBankCollectDialog"; }
    void InitDependencies(GlobalContext& context) override { globalContext = &context; }
    void Init(const PickOrBankMetaGameTemplate& event, const CurrencyList& banked, int32_t rounds, Action whenNewGame,
              Action whenClosed);
    void Close() override;
    void OnClosed() override;

private:
    void OnPlayNewGameSelected();

    Ref<Animator> animator;
    Ref<Text> currentRankText, roundProgressText;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> newGameButton, exitButton;
    Ref<Image> newGameImage;

    Ref<GlobalContext> globalContext;
    GamePrice priceOfNewGame;
    Action onNewGame, onClosed;
    bool isNewGameWanted = false;
};
