#include "game/slot/Wheel.h"

#include <cstdio>

#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "config/Products.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/motion/Particles.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerHelper.h"
#include "model/Turns.h"
#include "net/AskServer.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/lands.h"
#include "schema/shop.h"
#include "shop/NoGemsPopup.h"
#include "shop/ShopHelper.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(WheelSegment, coinAmountText, pile)
UI_TEMPLATE(Wheel, animator, shineAnimator, spinnerParentRectTr, spinnerRectTr, piledCoins, segments,
            spinnerSpriteOverriders, spinButton, collectButton, buyGoldSpinButton, backButton, freeSpinTimeRemaining,
            dailyBonusLevelText, currencyDisplayer, gemDisplay, currencyShower, currencyDispenser, spinWheelAudio,
            spinWheelAudioGold, wheelStopAudio, currencyWonAudio, currencyWonAudioGold, wonText)
UI_CALLS(Wheel, SetToGoldSpinner, SetToNormalSpinner, SetSpinnerAfterGainingCoin, ShineAnimation)
UI_TRIGGERS(Wheel, animator, {"swapToGold", {"SetToGoldSpinner"}}, {"swapToNormal", {"SetToNormalSpinner"}},
            {"FlashLights", {}}, {"showCoin", {"SetSpinnerAfterGainingCoin"}}, {"FlashContinious", {}},
            {"!FlashContinious", {}})
UI_TRIGGERS(Wheel, shineAnimator, {"shineOnce", {}}, {"shineTwice", {}})

namespace {
constexpr float kUnitAngle = 45, kAcceleration = 1440, kMaxSpeed = 1000, kMinSpeed = 50;  // degrees and seconds
constexpr float kMaxScale = 1.15f, kScaleUpSpeed = 0.1f;
constexpr int kExtraRotations = 2;
constexpr float kFreeCoins = 6, kGoldCoins = 15;  // that fall in a second
constexpr float kDegreesWithoutCoins = 60;        // the last ones
constexpr float kFlashingSpeed = 200;
}  // namespace

void Wheel::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    currencyDisplayer->InitDependencies(context);
    gemDisplay->InitDependencies(context);
}

void Wheel::Init() {
    const LocalisationRepository& texts = *globalContext->localisation;
    spinButton->SetAction<&Wheel::Spin>(this);
    collectButton->SetAction<&Wheel::Collect>(this);
    buyGoldSpinButton->SetAction<&Wheel::BuyGoldSpin>(this);
    backButton->SetAction<&Wheel::Close>(this);
    const GameConfig& config = globalContext->Config();
    if (const InGameProduct* product =
            config.GetInGameProductById(config.root->luckySpinWheelConfig->goldSpinInGameProductId)) {
        buyGoldSpinButton->SetLabelText(texts.GetFormattedTranslation(
            "Wheel_BuyGoldSpinButton", CurrencyHelper::FormatCurrencyAmount(product->cost->amount)));
    }
    ShowSpinner(Tickets(SpinnerState::Normal) > 0 ? SpinnerState::Normal : SpinnerState::Gold);
}

void Wheel::Close() {
    if (spun || isClosing()) return;
    closing = true;
    ScreenTransitionDialog* wave = globalContext->rootUI->ShowScreenTransition();
    if (!wave) return CloseImmediate();
    wave->Init(Action::To<&Wheel::CloseImmediate>(this), {});
}

// ---- Which wheel, and what is on it

int64_t Wheel::Tickets(GlobalContext& context, SpinnerState kind) {
    return context.playerCurrencyService->GetTotalAvailableCurrencyAmount(
        *context.player->coreInfo,
        kind == SpinnerState::Gold ? CurrencyType::LuckySpinGoldTicket : CurrencyType::LuckySpinFreeTicket);
}
int64_t Wheel::Tickets(GlobalContext& context) {
    return Tickets(context, SpinnerState::Normal) + Tickets(context, SpinnerState::Gold);
}

std::vector<const WheelReward*> Wheel::GetUnsortedWheelRewardList() const {
    const GameConfig& config = globalContext->Config();
    const LandTemplate* land = config.GetLandById(globalContext->LandNumber());
    const WheelRewardInfo* set = land ? config.wheelRewardMatrix.Find(land->wheelRewardSetId) : nullptr;
    std::vector<const WheelReward*> prizes;
    for (size_t i = 0; set && i < set->wheelRewards.size(); ++i) {
        const WheelReward& prize = set->wheelRewards[i];
        if (prize.isIapReward == (spinnerState == SpinnerState::Gold)) prizes.push_back(&prize);
    }
    return prizes;
}

std::vector<const WheelReward*> Wheel::SortWheelRewardsWithBigAndSmallRepeatition(
    std::vector<const WheelReward*> prizes) {
    std::stable_sort(prizes.begin(), prizes.end(),
                     [](auto* a, auto* b) { return a->currencyAmount > b->currencyAmount; });
    std::vector<const WheelReward*> order;
    for (size_t i = 0; i < prizes.size(); ++i) {
        order.push_back(i % 2 == 0 ? prizes[i / 2] : prizes[prizes.size() - 1 - i / 2]);
    }
    return order;
}

void Wheel::ShowSpinner(SpinnerState newState) {
    spinnerState = comingState = newState;
    for (const auto& overrider : spinnerSpriteOverriders) {
        overrider->SetUseOverrideSprite(newState == SpinnerState::Gold);
    }
    piledCoins->SetActive(newState == SpinnerState::Gold);
    spinnerParentRectTr->SetScale(1);
    angle = 0;
    Turn(0, 0);
    RefreshSpinner();
}
void Wheel::ShineAnimation(int times) {
    if (times == 1 || times == 2) shineAnimator->SetTrigger(times == 1 ? "shineOnce" : "shineTwice");
}
void Wheel::SwapTo(SpinnerState newState) {
    comingState = newState;
    animator->SetTrigger(newState == SpinnerState::Gold ? "swapToGold" : "swapToNormal");
}

void Wheel::RefreshSpinner() {
    sortedWheelRewards = SortWheelRewardsWithBigAndSmallRepeatition(GetUnsortedWheelRewardList());
    const int64_t largest = sortedWheelRewards.empty() ? 1 : sortedWheelRewards[0]->currencyAmount;
    for (size_t i = 0; i < std::min(segments.size(), sortedWheelRewards.size()); ++i) {
        const int64_t amount = sortedWheelRewards[i]->currencyAmount;
        segments[i]->coinAmountText->SetText(CurrencyHelper::FormatCurrencyAmount(amount));
        segments[i]->pile->SetScale(0.7f + 0.6f * std::sqrt(static_cast<float>(amount) / static_cast<float>(largest)));
    }
    const GameConfig& config = globalContext->Config();
    const LandTemplate* land = config.GetLandById(globalContext->LandNumber());
    const bool isUnlocked = PlayerHelper::IsWheelUnlocked(*globalContext->player->coreInfo, config);
    dailyBonusLevelText->SetText(
        isUnlocked ? Translate("Wheel_DailyBonusLevel", land ? land->wheelRewardSetId : "")
                   : Translate("Standard_UnlockLevel", config.root->newPlayerConfig->levelThatWheelUnlocks));
    for (const auto& button : {spinButton, buyGoldSpinButton}) button->SetInteractable(isUnlocked);
    RefreshButtons();
}

void Wheel::RefreshButtons() {
    const auto gold = globalContext->playerCurrencyService->GetCurrency(*globalContext->player->coreInfo,
                                                                        CurrencyType::LuckySpinGoldTicket);
    currencyDisplayer->ShowCurrency(*gold, {.iconPrefix = "inventory_", .showSingleAmount = true});
    PlayerCurrencyChanged(CurrencyType::Premium);
    const bool hasTicket = Tickets(spinnerState) > 0;
    spinButton->SetLabelText(
        Translate(spinnerState == SpinnerState::Gold ? "Wheel_SpinButton" : "Wheel_FreeSpinButton"));
    spinButton->object->SetActive(!spun && hasTicket);
    buyGoldSpinButton->object->SetActive(!spun && !hasTicket && Tickets(SpinnerState::Normal) == 0);
    gemDisplay->object->SetActive(buyGoldSpinButton->object->IsActive());
    collectButton->object->SetActive(spun && !turning);
    backButton->SetInteractable(!spun);
}

void Wheel::PlayerCurrencyChanged(CurrencyType type) {
    if (type != CurrencyType::Premium) return;
    const int64_t gems = globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, type);
    gemDisplay->ShowCurrency(CurrencyAmount(CurrencyHelper::CurrencyTemplateId(type), gems),
                             {.iconPrefix = "inventory_", .showSingleAmount = true, .showAnimation = true});
}

void Wheel::OnFrame(float) {
    if (!globalContext) return;
    const bool hasFree = Tickets(SpinnerState::Normal) > 0;
    if (!spun && !isCollectingCoin) {
        if (hasFree && comingState == SpinnerState::Gold && Tickets(SpinnerState::Gold) == 0) {
            SwapTo(SpinnerState::Normal);
        }
        freeSpinTimeRemaining->object->SetActive(!hasFree);
    }
    const int64_t next = globalContext->player->coreInfo->nextLoginTime;  // the day's reward brings the next ticket
    const int64_t left = std::max<int64_t>(0, next - globalContext->serverTime->NowMs()) / 1000;
    if (hasFree) return;
    if (left == 0) return freeSpinTimeRemaining->SetText(Translate("DailyLogin_NextLoginReward"));
    char time[40];
    std::snprintf(time, sizeof time, " %02lld:%02lld:%02lld", static_cast<long long>(left / 3600),
                  static_cast<long long>(left / 60 % 60), static_cast<long long>(left % 60));
    freeSpinTimeRemaining->SetText(Translate("Wheel_FreeSpinTime") + time);
}

// ---- A spin

void Wheel::Spin() {
    if (spun) return;
    const auto command = std::make_shared<SpinnerCommand>();
    const bool isGold = spinnerState == SpinnerState::Gold;
    command->request.isGoldSpinner = isGold;
    const CurrencyType ticket = isGold ? CurrencyType::LuckySpinGoldTicket : CurrencyType::LuckySpinFreeTicket;
    if (!PayFor(*globalContext, *command, ticket, 1)) return RefreshButtons();
    turningSound = Sounds::Play(isGold ? spinWheelAudioGold : spinWheelAudio, {.loop = true});
    currencyShower->rate = isGold ? kGoldCoins : kFreeCoins;
    currencyShower->Play();
    spun = command;
    turning = true;
    RefreshButtons();
    StartRoutine(SpinAndWait(command));
    AskServer(*globalContext, command, CreditPrize(*command), {});
}

// The answer credits the prize, also after `GiveUp` or without the wheel.
Callback<const RespSpinWheel&> Wheel::CreditPrize(const SpinnerCommand& asked) {
    std::vector<int64_t> amounts;
    for (const WheelReward* prize : GetUnsortedWheelRewardList()) amounts.push_back(prize->currencyAmount);
    const auto credit = [context = globalContext, wheel = Ref(this), asked = &asked,
                         amounts](const RespSpinWheel& response) {
        if (amounts.empty()) return;
        PlayerTO& player = *context->player;
        const bool isGold = asked->request.isGoldSpinner;
        const CurrencyList won = ListOf(CurrencyType::Standard, amounts[PrizeOf(response, amounts.size())]);
        context->playerCurrencyService->TopUpCurrency(*player.coreInfo, won);
        NoteWheelTurn(player, isGold, response.spinTime);
        context->analyticsHelper->LogLuckyWheel(won[0].amount, isGold);
        context->analyticsHelper->LogGainCurrency("LuckyWheel", won);
        MainDialog* main = context->rootUI->GetMainDialog();
        if (wheel && wheel->spun.get() == asked) {
            wheel->prize = HeldBack(*context->playerCurrencyService, won);
        } else if (main) {
            main->AddCurrencyShowParticles(won[0], nullptr);
        }
    };
    return {globalContext.get(), credit};
}
size_t Wheel::PrizeOf(const RespSpinWheel& response, size_t prizes) {
    return static_cast<size_t>(std::clamp(response.spinnerPosition, 0, static_cast<int>(prizes) - 1));
}

void Wheel::Turn(float degrees, float speed) {
    Calm::Disturb();
    angle += degrees;
    spinnerRectTr->SetRotation(-angle);
    turningSound.SetPitch(.4f + .6f * speed / kMaxSpeed);
    animator->SetBool("FlashContinious", speed >= kFlashingSpeed);
}

Routine Wheel::SpinAndWait(std::shared_ptr<SpinnerCommand> command) {
    // Goes on waiting while a lost connection comes back.
    const RoutineHandle waiting = StartRoutine(TellWithoutAnswer(globalContext, command, Action()));
    float speed = 0, scale = 1;
    const auto seconds = [] { return static_cast<float>(Time::FrameSeconds()); };
    while (speed < kMaxSpeed || scale < kMaxScale || (!command->IsOver() && waiting.Running())) {
        scale = std::min(kMaxScale, scale + seconds() * kScaleUpSpeed);
        spinnerParentRectTr->SetScale(scale);
        speed = std::min(kMaxSpeed, speed + seconds() * kAcceleration);
        Turn(seconds() * speed, speed);
        co_await NextFrame{};
    }
    if (!command->response) {
        GiveUp();
        co_return;
    }
    const int segment = SegmentOf(*command->response);
    const float target = static_cast<float>(segment) * kUnitAngle;
    const float toRotate = target - std::fmod(angle, 360.f) + static_cast<float>(kExtraRotations) * 360;
    for (float turned = 0; turned < toRotate;) {
        speed = std::max(kMinSpeed, (toRotate - turned) * kMaxSpeed / toRotate);
        const float step = std::min(toRotate - turned, seconds() * speed);
        Turn(step, speed);
        turned += step;
        if (toRotate - turned < kDegreesWithoutCoins) currencyShower->Stop();
        co_await NextFrame{};
    }
    turningSound.Stop(.1f);
    AudioService::Instance().PlaySoundEffect(wheelStopAudio);
    animator->SetTrigger("FlashLights");
    wonText->SetText(CurrencyHelper::FormatCurrencyAmount(resultCoinAmount));
    turning = false;
    RefreshButtons();
}

// Where the prize lies on the wheel; the first one of several that are worth the same.
int Wheel::SegmentOf(const RespSpinWheel& response) {
    const std::vector<const WheelReward*> prizes = GetUnsortedWheelRewardList();
    if (prizes.empty()) return 0;
    resultCoinAmount = prizes[PrizeOf(response, prizes.size())]->currencyAmount;
    const auto found =
        std::find_if(sortedWheelRewards.begin(), sortedWheelRewards.end(),
                     [&](const WheelReward* prize) { return prize->currencyAmount == resultCoinAmount; });
    return static_cast<int>(found - sortedWheelRewards.begin());
}

// The player may leave: an answer that is only late still brings its prize.
void Wheel::GiveUp() {
    currencyShower->Stop();
    turningSound.Stop(.1f);
    turning = false;
    SetSpinnerAfterGainingCoin();
    globalContext->rootUI->ShowTopNotification(Translate("TimeOut_No_Reponse"));
}

// The balance has the coins already; now they fly there. It is louder when a golden turn is still to come.
void Wheel::Collect() {
    const bool hasGoldTurn = Tickets(SpinnerState::Gold) > 0;
    AudioService::Instance().PlaySoundEffect(hasGoldTurn ? currencyWonAudioGold : currencyWonAudio);
    DispenseCoins(hasGoldTurn);
    prize.LetGo();
    isCollectingCoin = true;
    spun = nullptr;
    collectButton->object->SetActive(false);
    backButton->SetInteractable(true);
    animator->SetTrigger("showCoin");
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) {
        main->AddCurrencyWithRewardAnimation(ListOf(CurrencyType::Standard, resultCoinAmount), {}, false);
    }
}
// The later the prize stands in the configuration, the more.
void Wheel::DispenseCoins(bool all) {
    constexpr int kAtLeast = 30;
    const size_t prizes = std::max(sortedWheelRewards.size(), size_t{2});
    const int place = static_cast<int>(PrizeOf(*spun->response, prizes)), last = static_cast<int>(prizes) - 1;
    const int coins = std::max(currencyDispenser->maxParticles * place / last, kAtLeast);
    currencyDispenser->rate = static_cast<float>(all ? coins : coins / 2);
    currencyDispenser->Play();
}
// The next wheel stands ready, as large as the first: without a free ticket the gold one.
void Wheel::SetSpinnerAfterGainingCoin() {
    spun = nullptr;
    isCollectingCoin = false;
    RefreshButtons();
    SwapTo(Tickets(SpinnerState::Normal) == 0 ? SpinnerState::Gold : spinnerState);
}

// ---- Another one, for gems

void Wheel::BuyGoldSpin() {
    const GameConfig& config = globalContext->Config();
    const InGameProduct* product =
        config.GetInGameProductById(config.root->luckySpinWheelConfig->goldSpinInGameProductId);
    if (!product ||
        !ShopHelper::PurchaseInGameProduct(*globalContext, *product, ProductLocation::Shop, 1, "LuckyWheel")) {
        NoGemsPopup::Show(*globalContext);
        return;
    }
    RefreshButtons();
}
