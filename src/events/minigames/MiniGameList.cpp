#include "events/minigames/MiniGameList.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "config/ScheduleHelper.h"
#include "engine/core/Milliseconds.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/base/MetaGameUI.h"
#include "events/bingo/BingoCall.h"
#include "game/slot/Wheel.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/rewards.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(MiniGameListElement, openButton, miniGameTitle, graphicLock, notificationObject, unlockConditionText,
            simpleAnimation, graphicsCanvasGroup)
UI_TEMPLATE(PrizeWheelMiniGameElement)
UI_TEMPLATE(MetaGameMiniGameListElement, infoButton, eventImage, timeDisplay)
UI_TEMPLATE(MiniGameListDialog, miniGamesParent, closeButton, prizeWheelMiniGame)

static const std::string kTipsPopup = "UI/MiniGames/MiniGameTipsPopup";

// ---- A game

void MiniGameListElement::InitDependencies(GlobalContext& context, Action closeList) {
    globalContext = &context;
    closeParent = std::move(closeList);
    graphicsCanvasGroup->alpha = 0;
    notificationObject->SetActive(ShowNotificationDot());
}
void MiniGameListElement::PlayAnimation() {
    graphicsCanvasGroup->alpha = 1;
    simpleAnimation->Play();
}
void MiniGameListElement::SetLocked(bool isLocked, const std::string& unlockCondition) {
    graphicLock->SetLocked(isLocked);
    openButton->SetInteractable(!isLocked);
    unlockConditionText->SetText(unlockCondition);
}

void PrizeWheelMiniGameElement::Init() {
    const int level = globalContext->Config().root->newPlayerConfig->levelThatWheelUnlocks;
    openButton->SetAction<&PrizeWheelMiniGameElement::OpenDailySpin>(this);
    const LocalisationRepository& texts = *globalContext->localisation;
    miniGameTitle->SetText(texts.GetTranslation("MainMenu_DailySpin"));
    const char* turn = Wheel::Tickets(*globalContext, Wheel::SpinnerState::Normal) > 0 ? "Wheel_FreeSpinButton"
                       : ShowNotificationDot()                                         ? "Wheel_SpinButton"
                                                                                       : "Wheel_BuyGoldSpinBanner";
    SetLocked(!IsUnlocked(),
              IsUnlocked() ? texts.GetTranslation(turn) : texts.GetFormattedTranslation("Standard_UnlockLevel", level));
}
bool PrizeWheelMiniGameElement::IsUnlocked() const {
    return PlayerHelper::IsWheelUnlocked(*globalContext->player->coreInfo, globalContext->Config());
}
bool PrizeWheelMiniGameElement::ShowNotificationDot() const {
    return Wheel::Tickets(*globalContext) > 0;
}
void PrizeWheelMiniGameElement::OpenDailySpin() {
    if (!IsUnlocked()) return;
    globalContext->rootUI->Open<Wheel>();
    closeParent();
}

// A new player's first events come before all others.
static int64_t NextStart(const MetaGameTemplate& event, const GlobalContext& context) {
    const GameConfig& config = context.Config();
    const int64_t firstEndMs = context.Player().coreInfo->timeStartMetaGames + config.MetaGameScheduleTotalTime() +
                               config.root->newPlayerConfig->initialMetaGameEventSchedule->cooldownMins * MinuteMS;
    const int64_t fromMs = std::max(context.serverTime->NowMs(), firstEndMs);
    return std::max(ScheduleHelper::GetStartTimeIncSkippedWeeks(event.schedule, fromMs), firstEndMs);
}

void MetaGameMiniGameListElement::Init(const MetaGameTemplate& event) {
    eventId = event.id;
    const LocalisationRepository& texts = *globalContext->localisation;
    const PlayerTO& player = *globalContext->player;
    const int64_t nowMs = globalContext->serverTime->NowMs();
    openButton->SetAction<&MetaGameMiniGameListElement::OpenMetaGame>(this);
    infoButton->SetAction<&MetaGameMiniGameListElement::ShowInfo>(this);
    std::string tip;
    infoButton->object->SetActive(texts.TryGetTranslation(MetaGameTipsPopup::TipsOf(event) + "1", tip));
    miniGameTitle->SetText(texts.GetMetaGameName(event.nameTextId, true));
    globalContext->uiService->SetMetaGameIcon(event, *eventImage);

    const bool hasLand = player.coreInfo->landProgress->landNumber >= event.requiredLand;
    const bool runs = MetaGameService::IsInProgress(player, globalContext->Config(), event, nowMs);
    locked = !hasLand || !runs;
    const bool isWon =  // a full bingo card has yet to be called
        !locked && MetaGame::Of(event)->IsComplete(player) && !BingoCall::IsDue(*globalContext, event);
    timeDisplay->SetEndTimeFormatText(texts.GetTranslation(runs ? "Standard_EndsIn" : "Standard_StartsIn"));
    timeDisplay->Init(runs ? MetaGameService::GetEndTime(player, globalContext->Config(), event, nowMs)
                           : NextStart(event, *globalContext),
                      *globalContext);
    timeDisplay->SetOn(hasLand && !isWon);
    timeDisplay->onTimeEnded.Set(Action::To<&MetaGameMiniGameListElement::Refresh>(this));
    SetLocked(locked, !hasLand ? texts.GetFormattedTranslation("Standard_UnlockLevel", event.requiredLand)
                      : isWon  ? texts.GetTranslation("MetaGame_Completed")
                               : "");
}
void MetaGameMiniGameListElement::Refresh() {
    if (const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventId)) Init(*event);
}
void MetaGameMiniGameListElement::OnFrame(float) {
    const MetaGameTemplate* event = locked ? nullptr : globalContext->Config().GetMetaGameById(eventId);
    if (event && IsOver(*globalContext, *event)) Refresh();
}
void MetaGameMiniGameListElement::OpenMetaGame() {
    Refresh();  // it may have ended since the list was opened
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventId);
    if (locked || !event) return;
    OpenEvent(*globalContext, *event, {});
    closeParent();
}
void MetaGameMiniGameListElement::ShowInfo() {
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(eventId);
    if (event) globalContext->rootUI->OpenFrom<MetaGameTipsPopup>(kTipsPopup, *event);
}

// ---- All of them

void MiniGameListDialog::Init() {
    const Action close = Action::To<&MiniGameListDialog::Close>(this);
    closeButton->SetAction(close);
    prizeWheelMiniGame->InitDependencies(*globalContext, close);
    prizeWheelMiniGame->Init();
    std::vector<Ref<MiniGameListElement>> miniGames = {prizeWheelMiniGame.get()};
    for (const protobuf::Str& id : globalContext->Config().root->miniGameListConfig) {
        const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(id);
        const Object* prefab =
            event ? globalContext->prefabPool->LoadPrefab(event->miniGameListPrefabPath.str()) : nullptr;
        if (!prefab) continue;
        const Ref game = Instantiate<MetaGameMiniGameListElement>(*prefab, miniGamesParent.get());
        game->InitDependencies(*globalContext, close);
        game->Init(*event);
        miniGames.emplace_back(game.get());
    }
    StartRoutine(ShowOneByOne(std::move(miniGames)));
}
// One after the other. Who scrolls sees the rest at once.
Routine MiniGameListDialog::ShowOneByOne(std::vector<Ref<MiniGameListElement>> miniGames) {
    constexpr double kGapSeconds = .06;  // nobody waits for the last ones
    const auto hasScrolled = [this] { return miniGamesParent->GetPlacement().position.y > 0; };
    for (const Ref<MiniGameListElement>& game : miniGames) {
        co_await Until(hasScrolled, 0, kGapSeconds);
        game->PlayAnimation();
    }
}

MENU_ENTRY(miniGamesButton,
           {.label = "MainMenu_MiniGames",
            .unlockLand = [](const RootConfig& root) -> int32_t { return root.newPlayerConfig->levelThatWheelUnlocks; },
            .lockedMessage = "MainMenu_MiniGamesLocked",
            .count = [](GlobalContext& context) { return static_cast<int>(Wheel::Tickets(context)); },
            .open = [](GlobalContext& context) { context.rootUI->Open<MiniGameListDialog>(); }})
