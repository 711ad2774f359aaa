#include "events/lotto/FruitLottoGameBoardDialog.h"

#include <algorithm>

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/bingo/BingoCall.h"
#include "events/lotto/LottoClaims.h"
#include "events/screens/PrizeRow.h"
#include "model/MetaGame.h"
#include "model/events/FruitLottoRules.h"
#include "model/events/LottoPrizes.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/Shines.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(FruitLottoElement, boxImage, quantityText, boxGroup, completeGraphicChanger, shineAnimController,
            bingoAnimation)
UI_TEMPLATE(FruitLottoColumn, fruitLottoElements, prizes, fullLook, claimedObject, rewardInfoButton, manualClaimButton)
UI_TEMPLATE(FruitLottoGameBoardDialog, columns, progressSlider, callButton, callBusyObject, basketsObject, calledObject,
            calledText, basketImage, basketsText, rewardBubble, rewards)

// ---- Boxes and columns

void FruitLottoElement::Init(const Sprite& fruit, int64_t userAmount, int64_t costAmount) {
    boxImage->SetSprite(fruit);
    const int64_t shown = std::clamp(userAmount, int64_t{0}, costAmount);
    quantityText->SetText(std::to_string(shown) + "/" + std::to_string(costAmount));
    boxGroup->grey = userAmount > 0 ? 0.f : 1.f;
    const bool isFull = userAmount >= costAmount;
    if (isFull != completeGraphicChanger->IsActive()) {
        if (isFull) {
            shineAnimController->ShowAnimation();
        } else {
            shineAnimController->HideAnimation();
        }
    }
    completeGraphicChanger->SetActive(isFull);
}
void FruitLottoElement::PlayBingoAnimation() const {
    bingoAnimation->Play();
}

// None: the configuration names a fruit that the game does not have.
static Sprite FruitSprite(const GlobalContext& context, const CurrencyAmount& wanted, int32_t column, size_t element) {
    const std::string id = wanted.currencyTemplateId.str();
    const CurrencyTemplate* currency = context.Config().GetCurrencyById(id);
    if (!currency) {
        GameLogger::Error(GameLogger::GeneralError, "Currency Template '" + id + "' doesn't exist. Column " +
                                                        std::to_string(column) + ": element " +
                                                        std::to_string(element));
        return {};
    }
    const Sprite fruit = context.uiService->LoadSpriteFromSheet("MetaGame7", currency->iconName);
    if (!fruit) {
        GameLogger::Error(GameLogger::GeneralError,
                          "Currency " + id + " icon was not found. (" + currency->iconName + ")");
    }
    return fruit;
}

void FruitLottoColumn::Init(GlobalContext& context, const MetaGameReward& columnReward, bool canBeClaimed,
                            bool isClaimed) {
    level = columnReward.level;
    const PlayerCoreTO& core = *context.player->coreInfo;
    for (size_t i = 0; i < fruitLottoElements.size(); ++i) {
        const CurrencyAmount* wanted = i < columnReward.cost.size() ? &columnReward.cost[i] : nullptr;
        const Sprite fruit = wanted ? FruitSprite(context, *wanted, level, i) : Sprite();
        fruitLottoElements[i]->object->SetActive(bool(fruit));
        if (!fruit) continue;
        fruitLottoElements[i]->Init(fruit, AmountOf(core.currencies, wanted->currencyTemplateId), wanted->amount);
    }
    prizes->Show(context, EventPrizes::Of(columnReward, context.Config(), core.landProgress->landNumber));
    rewardInfoButton->SetAction(
        {this, [this] { onRewardButtonPressed(level, rewardInfoButton->object->WorldRect()); }});
    fullLook->SetActive(canBeClaimed);
    claimedObject->SetActive(isClaimed);
    manualClaimButton->object->SetActive(canBeClaimed);
    manualClaimButton->SetAction<&FruitLottoColumn::OnClaimClicked>(this);
}
void FruitLottoColumn::OnClaimClicked() {
    onClaim(level);
}

// ---- The market

void FruitLottoGameBoardDialog::Init(const FruitLottoTournamentMetaGameTemplate& event, Action whenClosed) {
    fruitLotto = event.Clone();
    ShowEvent(fruitLotto, std::move(whenClosed));
    const CurrencyTemplate* baskets = globalContext->Config().GetCurrencyById(event.associatedCurrency);
    if (baskets) globalContext->uiService->SetSpriteImage("CommonUI", baskets->iconName, *basketImage);
    callButton->SetAction<&FruitLottoGameBoardDialog::CallBingoIfPossible>(this);
    for (const auto& column : columns) {
        column->onClaim.Add(Callback<int32_t>::To<&FruitLottoGameBoardDialog::ClaimColumn>(this));
        column->onRewardButtonPressed.Add<&FruitLottoGameBoardDialog::ShowReward>(this);
    }
    ShowColumns();
    ShowBaskets();
    SetCalling(
        BingoCall::IsUnderWay(*globalContext, *fruitLotto, Action::To<&FruitLottoGameBoardDialog::OnCalled>(this)));
}

void FruitLottoGameBoardDialog::PlayerCurrencyChanged(CurrencyType) {
    if (!fruitLotto) return;
    ShowColumns();
    ShowBaskets();
}

void FruitLottoGameBoardDialog::ShowColumns() {
    const PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = Progress();
    for (size_t i = 0; i < columns.size(); ++i) {
        const MetaGameReward* reward = std::as_const(*fruitLotto).columnRewards.Find(static_cast<int32_t>(i));
        columns[i]->object->SetActive(reward != nullptr);
        if (!reward) continue;
        const bool isClaimed = LottoPrizes::IsClaimed(*reward, progress);
        columns[i]->Init(*globalContext, *reward, !isClaimed && LottoPrizes::IsReached(*reward, *player.coreInfo),
                         isClaimed);
    }
    const MetaButtonProgressValues gathered = FruitLottoRules(*fruitLotto).GetButtonProgressValue(player, progress);
    progressSlider->Init(gathered.progress, static_cast<int>(gathered.maxProgress));
}

void FruitLottoGameBoardDialog::ShowBaskets() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const MetaGameProgress& progress = Progress();
    const bool hasCalled = FruitLottoRules::HasCalledBingo(progress);
    const bool canCall = !HasEnded() && FruitLottoRules(*fruitLotto).CanCallBingo(core, progress);  // the end pays it
    basketsText->SetText(std::to_string(AmountOf(core.currencies, fruitLotto->associatedCurrency)) + "/" +
                         std::to_string(fruitLotto->currencyAmountRequiredToCallBingo));
    callButton->object->SetActive(canCall);
    basketsObject->SetActive(!canCall && !hasCalled && !HasEnded());
    calledObject->SetActive(hasCalled);
    const bool isComplete = FruitLottoRules(*fruitLotto).IsComplete(*globalContext->player);
    calledText->SetText(Translate(isComplete || HasEnded() ? "FruitLotto_Sold" : "FruitLotto_FillOn"));
}

void FruitLottoGameBoardDialog::ClaimColumn(int32_t level) {
    const MetaGameReward* column = std::as_const(*fruitLotto).columnRewards.Find(level);
    auto rewards = column ? LottoClaims::Claim(*globalContext, *fruitLotto, *column) : std::nullopt;
    ShowColumns();
    if (rewards) {
        globalContext->rootUI->StartRoutine(
            LottoClaims::ShowReward(globalContext, GetDialogID(), level + 1, std::move(*rewards)));
    } else {
        ShowMessage("MetaGame_Invalid");
    }
}

void FruitLottoGameBoardDialog::ShowReward(int32_t level, const Rect& button) {
    const MetaGameReward* column = std::as_const(*fruitLotto).columnRewards.Find(level);
    if (!column) return;
    rewards->Show(*globalContext, EventPrizes::Of(*column, globalContext->Config(), globalContext->LandNumber()));
    rewardBubble->LocateInWorldPosition(button.Center());
    rewardBubble->RestartFadeOutTimer();
    rewardBubble->SetTextBubbleActive(true);
}

// ---- To market

void FruitLottoGameBoardDialog::CallBingoIfPossible() {
    if (!FruitLottoRules(*fruitLotto).CanCallBingo(*globalContext->player->coreInfo, Progress())) return ShowBaskets();
    SetCalling(true);
    StartLastingRoutine(CallBingo());
}
void FruitLottoGameBoardDialog::SetCalling(bool isCalling) {
    callButton->SetInteractable(!isCalling);
    callBusyObject->SetActive(isCalling);
}

void FruitLottoGameBoardDialog::OnCalled() {
    SetCalling(false);
    ShowBaskets();
}

// The boxes hop one after the other while the call is on its way.
Routine FruitLottoGameBoardDialog::CallBingo() {
    constexpr double kGapSeconds = .08;
    Answer<BingoCall::Called> answer = BingoCall::Send(*globalContext, *fruitLotto);
    for (size_t row = 0; row < columns[0]->Elements().size(); ++row) {
        for (size_t step = 0; step < columns.size(); ++step) {  // to and fro
            const size_t column = row % 2 ? columns.size() - 1 - step : step;
            columns[column]->Elements()[row]->PlayBingoAnimation();
            co_await Wait{kGapSeconds};
        }
    }
    const BingoCall::Called sold = co_await answer;
    OnCalled();
    if (!IsGranted(sold.response)) {
        BingoCall::ShowRefusal(*globalContext, *fruitLotto, sold.response,
                               Action::To<&FruitLottoGameBoardDialog::Close>(this));
        co_return;
    }
    sold.unseen.Keep();
}
