// After the prizes of eggs are banked: what they are, how many rounds it took, the place on the board, and another
// game.
#pragma once

#include "events/base/PlayButton.h"
#include "model/PlayerCurrencyService.h"
#include "schema/event_games.h"
#include "ui/UIDialog.h"

class CustomButton;
class Image;
class PrizeRow;
class Text;

class PickOrBankCollectDialog final : public AnimatedDialog {
    UI_COMPONENT(PickOrBankCollectDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/MetaGame/PickOrBankCollectDialog";

    void Init(const PickOrBankMetaGameTemplate& event, const CurrencyList& banked, int32_t rounds, Action whenNewGame,
              Action whenClosed);
    void OnClosed() override;

private:
    void OnPlayNewGameSelected();

    Ref<Text> currentRankText, roundProgressText;
    Ref<PrizeRow> rewards;
    Ref<CustomButton> newGameButton;
    Ref<Image> newGameImage;

    GamePrice priceOfNewGame;
    Action onNewGame, onClosed;
    bool isNewGameWanted = false;
};
