#include "events/lotto/FruitLottoGameBoardDialog.h"

#include <algorithm>

#include "analytics/AnalyticsHelper.h"
#include "app/CoroutineRepository.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/lotto/FruitLotto.h"
#include "events/lotto/LottoClaims.h"
#include "events/offers/PrizeRow.h"
#include "model/MetaGame.h"
#include "net/AskServer.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"
#include "schema/progress.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/Shines.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(FruitLottoElement, boxImage, quantityText, boxGroup, completeGraphicChanger, shineAnimController,
            bingoAnimation)
UI_TEMPLATE(FruitLottoColumn, fruitLottoElements, prizes, fullLook, claimedObject, manualClaimButton)
UI_TEMPLATE(FruitLottoGameBoardDialog, columns, progressSlider, infoButton, callButton, callBusyObject, basketsObject,
            calledObject, basketImage, basketsText, lottoAnimGap)

// ---- Boxes and columns

void FruitLottoElement::Init(GlobalContext& context, const std::string& fruitName, int64_t userAmount,
                             int64_t costAmount) {
    context.uiService->SetSpriteImage("MetaGame7", fruitName, *boxImage);
    const int64_t shown = std::clamp(userAmount, int64_t{0}, costAmount);
    quantityText->SetText(std::to_string(shown) + "/" + std::to_string(costAmount));
    boxGroup->grey = userAmount > 0 ? 0.f : 1.f;
    const bool isFull = userAmount >= costAmount;
    if (isFull != completeGraphicChanger->IsActive()) {
        isFull ? shineAnimController->ShowAnimation() : shineAnimController->HideAnimation();
    }
    completeGraphicChanger->SetActive(isFull);
}
void FruitLottoElement::PlayBingoAnimation() const {
    bingoAnimation->Play();
}

void FruitLottoColumn::Init(GlobalContext& context, const MetaGameReward& columnReward, bool canBeClaimed,
                            bool isClaimed) {
    level = columnReward.level;
    const PlayerCoreTO& core = *context.player->coreInfo;
    for (size_t i = 0; i < fruitLottoElements.size(); ++i) {
        const CurrencyAmount* wanted = i < columnReward.cost.size() ? &columnReward.cost[i] : nullptr;
        const CurrencyTemplate* fruit = wanted ? context.Config().GetCurrencyById(wanted->currencyTemplateId) : nullptr;
        fruitLottoElements[i]->object->SetActive(fruit != nullptr);
        if (!fruit) continue;
        const CurrencyAmount* held = core.currencies.Find(wanted->currencyTemplateId);
        fruitLottoElements[i]->Init(context, fruit->iconName.str(), held ? held->amount : 0, wanted->amount);
    }
    const int32_t land = core.landProgress->landNumber;
    prizes->Show(context, context.Config().GetRewardKeyCurrencyAmounts(columnReward.rewardkeys, land),
                 columnReward.chestIds);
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
    ShowEvent(event, std::move(whenClosed));
    const CurrencyTemplate* baskets = globalContext->Config().GetCurrencyById(event.associatedCurrency);
    if (baskets) globalContext->uiService->SetSpriteImage("CommonUI", baskets->iconName.str(), *basketImage);
    infoButton->SetAction<&FruitLottoGameBoardDialog::ShowTips>(this);
    callButton->SetLabelText(Translate("FruitLottoTournament_BingoAnimation_MarketText"));
    callButton->SetAction<&FruitLottoGameBoardDialog::CallBingoIfPossible>(this);
    for (const auto& column : columns) {
        column->onClaim.Add(Callback<int32_t>::To<&FruitLottoGameBoardDialog::ClaimColumn>(this));
    }
    ShowColumns();
    ShowBaskets();
}

void FruitLottoGameBoardDialog::PlayerCurrencyChanged(CurrencyType) {
    if (!fruitLotto) return;
    ShowColumns();
    ShowBaskets();
}

MetaGameProgress& FruitLottoGameBoardDialog::Progress() const {
    return ProgressOf(*globalContext, *fruitLotto);
}

void FruitLottoGameBoardDialog::ShowColumns() {
    const PlayerTO& player = *globalContext->player;
    const MetaGameProgress& progress = Progress();
    for (size_t i = 0; i < columns.size(); ++i) {
        const MetaGameReward* reward = std::as_const(*fruitLotto).columnRewards.Find(static_cast<int32_t>(i));
        columns[i]->object->SetActive(reward != nullptr);
        if (!reward) continue;
        const bool isClaimed = LottoClaims::IsClaimed(*reward, progress);
        columns[i]->Init(*globalContext, *reward, !isClaimed && LottoClaims::IsReached(*reward, *player.coreInfo),
                         isClaimed);
    }
    const MetaButtonProgressValues gathered = FruitLotto(*fruitLotto).GetButtonProgressValue(player, progress);
    progressSlider->Init(gathered.progress, static_cast<int>(gathered.maxProgress));
}

void FruitLottoGameBoardDialog::ShowBaskets() {
    const PlayerCoreTO& core = *globalContext->player->coreInfo;
    const MetaGameProgress& progress = Progress();
    const bool hasCalled = FruitLotto::HasCalledBingo(progress);
    const bool canCall = FruitLotto(*fruitLotto).CanCallBingo(core, progress);
    const CurrencyAmount* held = std::as_const(core).currencies.Find(fruitLotto->associatedCurrency);
    basketsText->SetText(std::to_string(held ? held->amount : 0) + "/" +
                         std::to_string(fruitLotto->currencyAmountRequiredToCallBingo));
    callButton->object->SetActive(canCall);
    basketsObject->SetActive(!canCall && !hasCalled);
    calledObject->SetActive(hasCalled);
}

void FruitLottoGameBoardDialog::ShowTips() {
    globalContext->rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/" + fruitLotto->tournamentInfoPopupPath.str());
}

void FruitLottoGameBoardDialog::ClaimColumn(int32_t level) {
    const MetaGameReward* column = std::as_const(*fruitLotto).columnRewards.Find(level);
    auto rewards = column ? LottoClaims::Claim(*globalContext, *fruitLotto, *column) : std::nullopt;
    ShowColumns();
    if (rewards) {
        globalContext->coroutineRepository->StartRoutine(
            LottoClaims::ShowReward(globalContext, level + 1, std::move(*rewards)));
    } else {
        globalContext->rootUI->Say(Translate("MetaGame_Invalid"));
    }
}

// ---- To market

namespace {

const char* MessageOf(CallBingoStatus status) {
    switch (status) {
        case CallBingoStatus::NoBingoGameInProgress:
            return "BingoBallsCall_NoBingoGameInProgress";
        case CallBingoStatus::NotEnoughCurrency:
            return "MetaGame_NotEnoughCurrency";
        case CallBingoStatus::AlreadyCalledBingo:
            return "BingoBallsCall_AlreadyCalledBingo";
        default:
            return "BingoBallsCall_GenericFailure";
    }
}

// The rewards are the player's whether the market is still open or not.
Rewards Receive(GlobalContext& context, const FruitLottoTournamentMetaGameTemplate& event,
                const RespCallBingo& response) {
    const bool isSold = response.status == CallBingoStatus::NoError;
    if (isSold || response.status == CallBingoStatus::AlreadyCalledBingo) {  // no answer may have come then
        ProgressOf(context, event).lastClaimedLevel = 1;
    }
    if (!isSold) return {};
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, response.rewards);
    context.analyticsHelper->LogGainCurrency("MetaGame", response.rewards, "FruitLotto");
    return {.currencies = response.rewards, .heldBack = {*context.playerCurrencyService, response.rewards}};
}

}  // namespace

void FruitLottoGameBoardDialog::CallBingoIfPossible() {
    if (!FruitLotto(*fruitLotto).CanCallBingo(*globalContext->player->coreInfo, Progress())) return ShowBaskets();
    SetCalling(true);
    StartLastingRoutine(CallBingo());
}
void FruitLottoGameBoardDialog::SetCalling(bool isCalling) {
    callButton->SetInteractable(!isCalling);
    callBusyObject->SetActive(isCalling);
}

// The boxes hop one after the other while the call is on its way.
Routine FruitLottoGameBoardDialog::CallBingo() {
    struct Sold {
        Shared<RespCallBingo> response = {};  // null: none came
        Rewards rewards = {};
        Promise unseen = {};
    };
    Answer<Sold> answer;
    const auto command = std::make_shared<CallBingoCommand>();
    command->request.bingoMetaGameId = fruitLotto->id;
    const Callback<const RespCallBingo&> answered(
        globalContext.get(), [context = globalContext, event = fruitLotto, answer](const RespCallBingo& response) {
            Sold sold{.response = response.Clone(), .rewards = Receive(*context, *event, response)};
            if (!sold.rewards.currencies.empty()) sold.unseen = ShowUnlessSeen(*context, sold.rewards);
            answer(sold);
        });
    AskServer(*globalContext, command, answered, {globalContext.get(), [answer] { answer(Sold()); }});

    for (size_t row = 0; row < columns[0]->Elements().size(); ++row) {
        for (size_t step = 0; step < columns.size(); ++step) {  // to and fro
            const size_t column = row % 2 ? columns.size() - 1 - step : step;
            columns[column]->Elements()[row]->PlayBingoAnimation();
            co_await Wait{lottoAnimGap};
        }
    }
    const Sold sold = co_await answer;
    const Shared<RespCallBingo> response = sold.response;
    SetCalling(false);
    ShowBaskets();
    if (response && response->status == CallBingoStatus::NoError) {
        sold.unseen.CallOff();
        ShowRewards(*globalContext, sold.rewards);
        co_return;
    }
    globalContext->rootUI->Say(Translate(response ? MessageOf(response->status) : "BingoBallsCall_GenericFailure"));
}
