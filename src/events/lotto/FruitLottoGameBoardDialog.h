// The market of the fruit lotto: columns of boxes with what the player has of each fruit, and their rewards above. Full
// columns can be claimed here; with enough baskets everything goes to market.
#pragma once

#include "events/screens/EventDialog.h"
#include "schema/currency.h"
#include "schema/events.h"
#include "schema/tournaments.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class GraphicChanger;
class PrizeRow;
class ShineBackgroundAnimController;
class SliderController;
class TextBubble;

// A box of one fruit.
class FruitLottoElement final : public Component {
    UI_COMPONENT(FruitLottoElement, Component)
public:
    void Init(const Sprite& fruit, int64_t userAmount, int64_t costAmount);
    void PlayBingoAnimation() const;

private:
    Ref<Image> boxImage;
    Ref<Text> quantityText;
    Ref<Group> boxGroup;  // grey while the player has none
    Ref<GraphicChanger> completeGraphicChanger;
    Ref<ShineBackgroundAnimController> shineAnimController;
    Ref<SimpleAnimation> bingoAnimation;
};

class FruitLottoColumn final : public Component {
    UI_COMPONENT(FruitLottoColumn, Component)
public:
    Event<int32_t> onClaim;                             // with the column's level
    Event<int32_t, const Rect&> onRewardButtonPressed;  // and where the button is

    void Init(GlobalContext& context, const MetaGameReward& columnReward, bool canBeClaimed, bool isClaimed);
    const std::vector<Ref<FruitLottoElement>>& Elements() const { return fruitLottoElements; }

private:
    void OnClaimClicked();

    std::vector<Ref<FruitLottoElement>> fruitLottoElements;
    Ref<PrizeRow> prizes;
    Ref<Object> fullLook, claimedObject;
    Ref<CustomButton> rewardInfoButton, manualClaimButton;

    int32_t level = 0;
};

class FruitLottoGameBoardDialog final : public EventDialog, public ICurrencyChangeListener {
    UI_COMPONENT(FruitLottoGameBoardDialog, EventDialog)
public:
    std::string GetDialogID() const override { return "FruitLottoDialog"; }
    void Init(const FruitLottoTournamentMetaGameTemplate& event, Action whenClosed);
    void PlayerCurrencyChanged(CurrencyType currencyType) override;  // full columns are claimed by themselves
    void CallBingoIfPossible();

protected:
    void OnEventOver() override { ShowBaskets(); }

private:
    void ShowColumns();
    void ShowBaskets();
    void ClaimColumn(int32_t level);
    void ShowReward(int32_t level, const Rect& button);
    void SetCalling(bool isCalling);
    void OnCalled();
    Routine CallBingo();

    std::vector<Ref<FruitLottoColumn>> columns;
    Ref<SliderController> progressSlider;
    Ref<CustomButton> callButton;
    Ref<Object> callBusyObject, basketsObject, calledObject;
    Ref<Text> calledText;
    Ref<Image> basketImage;
    Ref<Text> basketsText;
    Ref<TextBubble> rewardBubble;
    Ref<PrizeRow> rewards;  // in it

    Shared<FruitLottoTournamentMetaGameTemplate> fruitLotto;
};
