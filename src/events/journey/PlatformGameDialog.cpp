#include "events/journey/PlatformGameDialog.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/template/Values.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "events/base/MetaGameMarkerProgressBar.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "events/journey/PlatformGameView.h"
#include "events/journey/PrizeWheel.h"
#include "events/screens/PrizeRow.h"
#include "game/board/MetaGameManager.h"
#include "game/maps/WorldMapDialog.h"
#include "schema/event_games.h"
#include "shop/MiniGameShop.h"
#include "ui/DialogQueue.h"
#include "ui/MainDialog.h"
#include "ui/SimpleDialog.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/PassingBalances.h"
#include "ui/widgets/displays/SliderController.h"
#include "ui/widgets/displays/TextBubble.h"
#include "ui/widgets/displays/TimeDisplays.h"

UI_TEMPLATE(PlatformGameDialog, viewParent, stage, spinWheelButton, shopButton, closeButton, spinPriceText, prizeWheel,
            platformProgressBar, bossModeFinalBossRewardButton, progressBarRewards, finalRewards, finalRewardTextBubble,
            bossHealthSlider, currencyDisplayList, visitors, updateDelayAfterBossAttack, bossWheelSprites,
            finalSpinSprite, spinShop, completeDialog)
UI_CALLS(PlatformGameDialog, InitBossMode, InitEndOfLevelUI, ShowFinalReward)
UI_TRIGGERS(PlatformGameDialog, stage, {"BossMode", {"InitBossMode"}}, {"EndOfLevel", {"InitEndOfLevelUI"}},
            {"Chest", {}}, {"TheEnd", {}})

// ---- To it and back

void LaunchPlatformGame(GlobalContext& context, const PlatformMetaGameTemplate& event, Action whenClosed) {
    const Action closed = Assured(std::move(whenClosed));
    const Object* board = context.prefabPool->LoadPrefab("UI/MetaGame/Christmas/" + event.gamePrefab);
    if (!board) return;
    const std::string path = "PlatformGame/PlatformGameDialog_" + event.iconName;
    const auto open = [&context, path, board, closed, event = event.Clone()] {
        context.rootUI->OpenFrom<PlatformGameDialog>(path, *event, *board, closed);
    };
    BehindWave(context, {&context, open});
}
void EndPlatformGame(GlobalContext& context) {
    if (UIDialog* game = context.rootUI->GetDialog(PlatformGameDialog::kDialogId)) game->Close();
}

void PlatformGameDialog::InitDependencies(GlobalContext& context) {
    EventDialog::InitDependencies(context);
    std::vector<Ref<CurrencyDisplayType>> all = currencyDisplayList;
    all.insert(all.end(), visitors.begin(), visitors.end());
    currencyDisplays.Init(context, all);
    completeDialog->InitDependencies(context);
}

void PlatformGameDialog::Init(const PlatformMetaGameTemplate& game, const Object& board, Action whenClosed) {
    event = game.Clone();
    ShowEvent(event, std::move(whenClosed));
    endTimeDisplay->SetEndTimeFormatText(Translate("TravelPassDialog_TimerFormat"));
    wasQueueEnabled = globalContext->dialogQueue->queueEnabled() || wasQueueEnabled;
    globalContext->dialogQueue->SetQueueEnabled(false);
    spinWheelButton->SetAction<&PlatformGameDialog::OnSpinClicked>(this);
    shopButton->SetAction<&PlatformGameDialog::OpenShop>(this);
    bossModeFinalBossRewardButton->SetAction<&TextBubble::ToggleTextBubble>(finalRewardTextBubble.get());
    if (event->finalBossReward)
        finalRewards->Show(*globalContext,
                           {PlatformActions::RewardsOf(*globalContext, *event, *event->finalBossReward)});
    if (const CurrencyTemplate* spins = globalContext->Config().GetCurrencyById(event->associatedCurrency)) {
        spinShop->Init(*globalContext, spins->currencyType, Action::To<&PlatformGameDialog::RefreshButtons>(this));
        if (CurrencyDisplay* owned = currencyDisplays.GetCurrencyDisplay(spins->currencyType))
            spinShop->SetParticleTarget(owned->Icon());
    }
    std::vector<std::string> labels;
    for (const int32_t steps : AmountsOnWheel()) labels.push_back(std::to_string(steps));
    prizeWheel->SetLabels(labels);

    viewParent->DestroyChildren();
    view = Instantiate<PlatformGameView>(board, viewParent.get());
    ShowPosition();
    isAwaiting =
        PlatformActions::IsSpinning(*globalContext, *event, Action::To<&PlatformGameDialog::ShowPosition>(this));
    RefreshButtons();
}
void PlatformGameDialog::ShowPosition() {
    isAwaiting = false;
    const int32_t position = PlatformActions::Position(*globalContext, *event);
    if (position < 0) return Close();  // the dragon has fallen
    view->Init(*globalContext, *event);
    UpdateProgress(PlatformGame::GetPlatformNumber(*event, position));
    isAtBoss = PlatformGame::HasReachedBoss(*event, position);
    if (isAtBoss) {
        stage->Play("Fight");
        InitBossMode();
    }
    RefreshButtons();
}

void PlatformGameDialog::Close() {
    if (std::exchange(closing, true)) return;
    BehindWave(*globalContext, {this, [this] { CloseImmediate(); }});
}
void PlatformGameDialog::OnClosed() {
    EventDialog::OnClosed();
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (!main) return;  // a new login has closed it, and shows popups after its greetings
    if (wasQueueEnabled) globalContext->dialogQueue->SetQueueEnabled(true);
    MetaGameManager::Of(*globalContext)->displayManager().CountAsSeen(*event);
    if (main->CurrentPageType() != MainDialogPageType::Land) return;
    if (WorldMapDialog* map = WorldMapDialog::ShowMap(*globalContext)) map->FocusOnMetaGame(*event);
}

// ---- Buttons and balances

void PlatformGameDialog::RefreshButtons() {
    const int64_t spins = PlatformActions::Spins(*globalContext, *event);
    const bool isPlaying = turning.Running() || isAwaiting;
    spinWheelButton->object->SetActive(spins > 0 && !HasEnded());
    shopButton->object->SetActive(spins <= 0 && !HasEnded());
    for (const auto& button : {spinWheelButton, shopButton}) button->SetInteractable(!isPlaying);
    spinPriceText->SetText(spins > 0 ? Translate("Christmas_SpinPrice", spins) : "");
}
void PlatformGameDialog::PlayerCurrencyChanged(CurrencyType type) {
    if (!event) return;
    currencyDisplays.Refresh(type);
    RefreshButtons();
}
void PlatformGameDialog::OpenShop() {
    if (HasEnded()) return ShowMessage(kIsOver);
    if (!turning.Running()) spinShop->OpenShop();
}
void PlatformGameDialog::OnEventOver() {
    RefreshButtons();
    if (!spinShop->IsOpen()) return;
    spinShop->CloseShop();
    ShowMessage(kIsOver);
}

// ---- The wheel

// The amounts in their order on the wheel; of hits only those that have a picture.
std::vector<int32_t> PlatformGameDialog::AmountsOnWheel() const {
    std::vector<int32_t> amounts;
    for (const RandomResultWeight& result : isAtBoss ? event->attackResultWeights : event->boardStepResultWeights) {
        const bool hasPicture = result.amount > 0 && static_cast<size_t>(result.amount) <= bossWheelSprites.all.size();
        if (!isAtBoss || hasPicture) amounts.push_back(result.amount);
    }
    return amounts;
}
int PlatformGameDialog::PlaceOf(const PlatformActions::Turn& turn) const {
    const std::vector<int32_t> amounts = AmountsOnWheel();
    const auto place = std::ranges::find(amounts, turn.amount);
    return place == amounts.end() ? 0 : static_cast<int>(place - amounts.begin());
}

// ---- How far it is

void PlatformGameDialog::UpdateProgress(int32_t platform) {
    int passed = 0, lastPassed = 0;
    std::vector<int> numbers;
    for (const MetaGameReward& reward : event->passPlatformRewards) {
        if (reward.level > event->totalPlatformAmount || reward.rewardkeys.size() < 2) continue;
        numbers.push_back(reward.level);
    }
    std::ranges::sort(numbers);
    for (const int number : numbers) {
        if (number >= platform) break;  // until the hero has gone on
        lastPassed = number;
        ++passed;
    }
    numbers.push_back(event->totalPlatformAmount + 1);  // the boss
    const int next = numbers[std::min(static_cast<size_t>(passed), numbers.size() - 1)];
    const float part = static_cast<float>(platform - lastPassed) / static_cast<float>(std::max(next - lastPassed, 1));
    if (!platformProgressBar->IsInitialized()) {
        chestPlatformNumbers = numbers;
        platformProgressBar->Init(numbers, passed, part, false);
        platformProgressBar->onRewardSpriteIconClicked.Add<&PlatformGameDialog::RewardSpriteClicked>(this);
    } else {
        platformProgressBar->SetProgress(passed, part);
    }
}
void PlatformGameDialog::RewardSpriteClicked(int marker, Vec2) {
    const int number = chestPlatformNumbers.at(static_cast<size_t>(marker));
    const MetaGameReward* reward =
        number > event->totalPlatformAmount ? event->finalBossReward.get() : event->passPlatformRewards.Find(number);
    const CurrencyList amounts = reward ? PlatformActions::RewardsOf(*globalContext, *event, *reward) : CurrencyList();
    progressBarRewards->Show(*globalContext, {amounts});
}
void PlatformGameDialog::ShowFinalReward() {
    platformProgressBar->ShowRewardsForMarker(static_cast<int>(chestPlatformNumbers.size()) - 1);
}

// ---- The fight

void PlatformGameDialog::InitBossMode() {
    isAtBoss = true;
    const int32_t position = PlatformActions::Position(*globalContext, *event);
    bossHealthSlider->Init(PlatformGame::GetCurrentBossHealth(*event, position), event->finalBossHealth);
    std::vector<Sprite> icons;
    for (const int32_t hits : AmountsOnWheel()) icons.push_back(bossWheelSprites.all[hits - 1]);
    prizeWheel->SetIcons(icons);
}
void PlatformGameDialog::InitEndOfLevelUI() {
    prizeWheel->SetIcons({finalSpinSprite});
    for (const auto& button : {spinWheelButton, shopButton}) button->object->SetActive(false);  // it turns by itself
}
