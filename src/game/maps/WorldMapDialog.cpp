#include "game/maps/WorldMapDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/EnvironmentSpritesheetService.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/device/Time.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Animator.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "events/base/MetaGameUI.h"
#include "game/lands/BuildingActions.h"
#include "game/lands/BuildingSmoke.h"
#include "game/lands/PlayerLandDialog.h"
#include "game/maps/ExplorationMapDialog.h"
#include "game/maps/PlacesOnMap.h"
#include "model/MetaGameService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "schema/lands.h"
#include "tutorial/TriggeredTutorialLauncher.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/ScreenTransitionDialog.h"
#include "ui/main/MenuEntry.h"
#include "ui/widgets/displays/CountBadge.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"
#include "ui/widgets/layout/CanvasHelper.h"
#include "ui/widgets/layout/SafeArea.h"

UI_TEMPLATE(WorldMapDialog, animator, scrollView, zoomObject, blocker, levels, specialLevels, metaGames,
            animationManagers, title, controls, localPlayerButtons, otherPlayerButtons, playButton, backButton,
            viewNumbersButton, explorationMapButton, buildNotification, otherPlayerDisplay, landNameBanner,
            landNameAnimator, landNameText, hammer, hammerAnimation, bubble, buildingSmoke, starTrail, buildAudioClip,
            buildPointAudioClip, mapPosLimiter, secondIsland, cloudsOverIsland, secondIslandAnimator,
            secondIslandButton, traveller, footstep, stepAudioClip, islandAudioClip, confetti, animationCurve,
            focusingAnimationDuration, xMinDiffToAnimate, yMinDiffToAnimate, landNumForSecondIsland, zoomedInScale,
            travelTime, islandTime)
UI_CALLS(WorldMapDialog, OnMapEnabled, OnDialogOpened, OnZoomInAnimationCompleted, OnZoomOutAnimationCompleted,
         DeselectLevelUI, OnViewLevelClicked, VisitOtherPlayer)
UI_TRIGGERS(WorldMapDialog, animator, {"Transition", {"OnMapEnabled", "OnDialogOpened"}},
            {"NoTransition", {"OnMapEnabled", "OnDialogOpened"}}, {"ZoomIn", {"OnZoomInAnimationCompleted"}},
            {"ZoomOut", {"OnZoomOutAnimationCompleted"}})
UI_TRIGGERS(WorldMapDialog, secondIslandAnimator, {"Appear", {}})
UI_TRIGGERS(WorldMapDialog, landNameAnimator, {"Show", {}}, {"Hide", {}})

// ---- Opening and closing

WorldMapDialog* WorldMapDialog::Open(GlobalContext& context, Opening opening) {
    if (context.Config().GetSortedMapTemplates().empty()) return {};
    if (auto* open = context.rootUI->GetDialog<WorldMapDialog>()) {
        context.rootUI->CloseDialog("PlayerLandDialog");
        open->CloseImmediate();
    }
    return context.rootUI->Open<WorldMapDialog>(std::move(opening));
}
WorldMapDialog* WorldMapDialog::ShowMap(GlobalContext& context) {
    if (!PlayerHelper::IsWorldMapUnlocked(*context.player->coreInfo, context.Config())) return {};
    auto* open = context.rootUI->GetDialog<WorldMapDialog>();
    if (open && !open->closing && !open->otherPlayerData) return open;
    return Open(context, {.landNumber = context.LandNumber()});
}
WorldMapDialog* WorldMapDialog::ShowAtStart(GlobalContext& context, Object& landPage) {
    const PlayerCoreTO& player = *context.player->coreInfo;
    if (!PlayerHelper::IsWorldMapUnlocked(player, context.Config())) return {};
    WorldMapDialog* map = Open(context, {.landNumber = player.landProgress->landNumber, .onStartUp = true});
    if (map) map->LieOnPage(landPage);
    return map;
}
WorldMapDialog* WorldMapDialog::ShowMapOf(GlobalContext& context, Shared<PlayerTO> otherPlayer) {
    const int32_t landNumber = otherPlayer->coreInfo->landProgress->landNumber;
    return Open(context, {.landNumber = landNumber, .otherPlayer = std::move(otherPlayer)});
}
WorldMapDialog* WorldMapDialog::ShowJourney(GlobalContext& context, int32_t completedLandNumber) {
    return Open(context, {.landNumber = completedLandNumber, .levelUp = true});
}

void WorldMapDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    otherPlayerDisplay->InitDependencies(context);
}

void WorldMapDialog::Init(Opening opening) {
    currentLandNumber = opening.landNumber;
    isLevelUpScene = opening.levelUp;
    otherPlayerData = std::move(opening.otherPlayer);

    InitLevelUIs();
    InitPlaces();
    InitSecondIsland();
    playButton->SetAction<&WorldMapDialog::GoToOwnLand>(this);
    backButton->SetAction<&WorldMapDialog::Close>(this);
    viewNumbersButton->SetOnSilently(!otherPlayerData);
    viewNumbersButton->onChanged.Add<&WorldMapDialog::SetLandNumbersVisible>(this);
    localPlayerButtons->SetActive(!isLevelUpScene && !otherPlayerData);
    otherPlayerButtons->SetActive(bool(otherPlayerData));
    if (otherPlayerData) otherPlayerDisplay->Init(*OtherPlayer());
    RefreshNotifications();
    bubble->SetVisible(false);
    animator->SetTrigger(opening.onStartUp ? "NoTransition" : "Transition");
    if (isLevelUpScene && currentLandNumber > Map().lastLandOrder) OpenExplorationMap();
    if (!isLevelUpScene && !otherPlayerData) globalContext->triggeredTutorialLauncher->MapOpened();
}

// The bars of the main screen stay above it.
void WorldMapDialog::LieOnPage(Object& landPage) {
    constexpr float kNavigationBar = 180;
    isOnLandPage = true;
    object->SetParent(landPage);
    title->SetActive(false);
    controls->SetPosition({0, kNavigationBar});
    Placement aboveBar = zoomObject->GetPlacement();
    aboveBar.position.y = kNavigationBar / 2;
    aboveBar.beyond.y = -kNavigationBar;
    zoomObject->SetPlacement(aboveBar);
}

const MapTemplate& WorldMapDialog::Map() const {
    return *globalContext->Config().GetSortedMapTemplates().front();
}

Shared<PlayerLandInfoTO> WorldMapDialog::OtherPlayer() const {
    auto shown = protobuf::Make<PlayerLandInfoTO>();
    shown->playerInfo = PlayerService::CreatePlayerInfo(*otherPlayerData);
    shown->landProgress = otherPlayerData->coreInfo->landProgress;
    return shown;
}

void WorldMapDialog::InitLevelUIs() {
    const GameConfig& config = globalContext->Config();
    const bool isLocal = !otherPlayerData;
    const LevelUIOnMap::State state{.currentLandNumber = currentLandNumber,
                                    .isInteractable = isLocal && !isLevelUpScene,
                                    .nextLandsToShow = config.root->futureLandsShownOnMap};
    for (const auto& level : levels) {
        level->Init(config, state, Callback<LevelUIOnMap&>::To<&WorldMapDialog::OnLevelSelected>(this));
        if (config.GetMapByLandNumber(level->LandNumber()) != &Map()) level->Hide();
        level->SetNumberLabelActive(isLocal);
    }
    if (const LevelUIOnMap* current = LevelOf(currentLandNumber)) {
        hammer->SetWorldPosition(current->object->WorldRect().Center());
    }
    ShowDamage();
}

// Damage may come while the map is open.
void WorldMapDialog::ShowDamage() {
    const PlayerTO& player = otherPlayerData ? *otherPlayerData : globalContext->Player();
    const bool isDamaged = PlayerService::DoesPlayerLandHaveDestroyedFeatures(*player.coreInfo);
    LevelUIOnMap* current = LevelOf(currentLandNumber);
    if (current) current->SetDamaged(isDamaged);
    hammer->SetActive(current && !otherPlayerData && !isDamaged);
}

// Events are those of the local player.
void WorldMapDialog::InitPlaces() {
    const bool isLocal = !otherPlayerData;
    for (const auto& event : metaGames) {
        if (isLocal) {
            event.get()->Init(*globalContext, currentLandNumber);
        } else {
            event.get()->Hide();
        }
    }
    const Callback<SpecialLevelUIOnMap&> go(
        this, [this](SpecialLevelUIOnMap& place) { StartRoutine(GoToSpecialLand(&place)); });
    for (const auto& place : specialLevels) {
        if (isLocal) {
            place.get()->Init(*globalContext, currentLandNumber, go);
        } else {
            place.get()->Hide();
        }
    }
    for (const auto& island : animationManagers) island.get()->Refresh(currentLandNumber);
}

void WorldMapDialog::FollowEvents(float seconds) {
    constexpr float kInterval = 1;
    if (otherPlayerData || (sinceRefresh += seconds) < kInterval) return;
    sinceRefresh = 0;
    auto running = MetaGameService::GetInProgressMetaGames(*globalContext->player, globalContext->Config(),
                                                           globalContext->serverTime->NowMs());
    if (std::exchange(shownEvents, running) != running) InitPlaces();
}

void WorldMapDialog::InitSecondIsland() {
    const bool isRevealed = currentLandNumber > landNumForSecondIsland;
    mapPosLimiter->SetLocked(!isRevealed);
    secondIsland->SetActive(isRevealed);
    cloudsOverIsland->SetActive(!isRevealed);
    const bool canBeEntered = currentLandNumber > Map().lastLandOrder && !otherPlayerData;
    explorationMapButton->object->SetActive(canBeEntered);
    explorationMapButton->SetAction<&WorldMapDialog::OpenExplorationMap>(this);
    secondIslandButton->object->SetActive(canBeEntered && !isLevelUpScene);
    secondIslandButton->SetAction<&WorldMapDialog::OpenExplorationMap>(this);
}

LevelUIOnMap* WorldMapDialog::LevelOf(int32_t landNumber) const {
    const auto found = std::find_if(levels.begin(), levels.end(), [landNumber](const Ref<LevelUIOnMap>& level) {
        return level->LandNumber() == landNumber;
    });
    return found == levels.end() ? nullptr : found->get();
}

void WorldMapDialog::SetLandNumbersVisible(bool on) {
    for (const auto& level : levels) level->SetNumberLabelActive(on);
}
void WorldMapDialog::RefreshNotifications() {
    buildNotification->SetCount(otherPlayerData ? 0 : BuildingActions::NumLandUpgradesPlayerCanAfford(*globalContext));
}

void WorldMapDialog::OnMapEnabled() {
    const LevelUIOnMap* level = LevelOf(currentLandNumber);
    const Object& place = level ? *level->object : *secondIsland;
    if (!focusing.Running()) scrollView->SetContentPosition(GetPositionToCenterOn(place, 1));
}
void WorldMapDialog::OnDialogOpened() {
    blocker->SetActive(isLevelUpScene);
    const LevelUIOnMap* completed = isLevelUpScene ? LevelOf(currentLandNumber) : nullptr;
    if (completed) ShowSelection(*completed);
    MayExplain();
}

void WorldMapDialog::OnFrame(float seconds) {
    ShowDamage();
    const bool isUsable = !isLevelUpScene && !blocker->IsActive() && !closing;
    const RootUI& rootUI = *globalContext->rootUI;
    if (isUsable) FollowEvents(seconds);
    if (isUsable && (isOnLandPage ? rootUI.IsMainDialogTop() : rootUI.IsTopDialog(GetDialogID()))) CheckForEscKey();
}

void WorldMapDialog::Close() {
    if (closing) return;
    closing = true;
    EndExplanation();
    blocker->SetActive(true);
    globalContext->rootUI->ShowScreenTransition()->Init(Action::To<&UIDialog::CloseImmediate>(this),
                                                        std::move(whenUncovered));
}

void WorldMapDialog::LeaveWithPage() {
    if (std::exchange(closing, true)) return CloseImmediate();
    blocker->SetActive(true);
    Tweens::Alpha(*object, 0, .3f, {.ease = Ease::In, .whenDone = Action::To<&UIDialog::CloseImmediate>(this)});
}

// An event's button may have opened the map above any page.
void WorldMapDialog::GoToOwnLand() {
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    if (main && main->CurrentPageType() != MainDialogPageType::Land) main->SetPageImmediate(MainDialogPageType::Land);
    Close();
}

// ---- Moving about

// As near to the middle as the map's edges allow. Without a zoom there are buttons below: the middle of what they leave
// free. Near the map's foot all of the foot is shown, or a button would cover half of an event there.
Vec2 WorldMapDialog::GetPositionToCenterOn(const Object& target, float zoom) const {
    constexpr float kUnderButtons = 200, kNearFoot = 400;
    Vec2 way = (scrollView->object->WorldRect().Center() - target.WorldRect().Center()) /
               scrollView->object->ToWorld().ScaleFactor();
    const float homeBar = SafeAreaSetter::GetScreenArea().min.y / CanvasHelper::CanvasScale(*object);
    if (zoom == 1) way.y += kUnderButtons / 2 + homeBar;
    if (zoom == 1 && std::abs(way.x) < xMinDiffToAnimate && std::abs(way.y) < yMinDiffToAnimate) way = {};
    const Vec2 middle = scrollView->ContentPosition() + way;
    const Vec2 foot = WithinEdges(middle + Vec2{0, kNearFoot}, zoom);
    const bool isNearFoot = zoom == 1 && middle.y + kNearFoot - foot.y > 1;
    return isNearFoot ? foot : WithinEdges(middle, zoom);
}

// The map's edges stay beyond those of the screen.
Vec2 WorldMapDialog::WithinEdges(Vec2 position, float zoom) const {
    const Vec2 before = scrollView->ContentPosition();
    scrollView->SetContentPosition(position);
    const Vec2 part = scrollView->NormalizedPosition();
    scrollView->SetNormalizedPosition({std::clamp(part.x, 0.f, 1.f), std::clamp(part.y, 0.f, 1.f)});
    const Vec2 allowed = scrollView->ContentPosition(), missing = position - allowed;
    scrollView->SetContentPosition(before);
    const Vec2 hidden = scrollView->object->Size() * ((1 - 1 / zoom) / 2);  // by the zoom, on each side
    return allowed + Vec2{std::clamp(missing.x, -hidden.x, hidden.x), std::clamp(missing.y, -hidden.y, hidden.y)};
}

// Keeps the edges out of sight while the zoom changes. Players who may scroll can pull the map further.
void WorldMapDialog::OnLateFrame(float) {
    if (scrollView->horizontal) return;
    const float zoom = std::max(1.f, zoomObject->ShownScale().x);
    scrollView->SetContentPosition(WithinEdges(scrollView->ContentPosition(), zoom));
}

void WorldMapDialog::MoveFocusOn(const Object& target, float zoom) {
    focusing.Stop();
    scrollView->Stop();
    focusing = StartRoutine(MoveFocus(GetPositionToCenterOn(target, zoom)));
}
Routine WorldMapDialog::MoveFocus(Vec2 end) {
    const Vec2 start = scrollView->ContentPosition();
    for (float part = 0; part < 1;) {
        co_await NextFrame{};
        part = std::min(1.f, part + Time::FramePart(focusingAnimationDuration));
        scrollView->SetContentPosition(start + (end - start) * animationCurve.At(part));
    }
}

void WorldMapDialog::FocusOnMetaGame(const MetaGameTemplate& event) {
    for (const auto& place : metaGames) {
        if (place.get()->EventId() == event.id) MoveFocusOn(*place.get()->object, 1);
    }
}
void WorldMapDialog::FocusOnSpecialLand(const SpecialLandMetaGameTemplate& event) {
    for (const auto& place : specialLevels) {
        const auto* shown = place.get()->Event();
        if (shown && shown->id == event.id) MoveFocusOn(*place.get()->object, 1);
    }
}

void WorldMapDialog::SetScrolling(bool on) {
    scrollView->horizontal = scrollView->vertical = on;
}
void WorldMapDialog::SetInteractable(bool on) {
    for (const auto& level : levels) level->SetInteractable(on);
    for (const auto& place : specialLevels) place.get()->SetInteractable(on);
    for (const auto& event : metaGames) event.get()->SetInteractable(on);
}

// ---- Looking at a land

void WorldMapDialog::PlaceOnMap(Object& sign, Vec2 place) {
    const Object& map = *sign.Parent();
    const float half = sign.Size().x / 2 * map.ToWorld().ScaleFactor();
    const Rect edges = map.WorldRect();
    sign.SetWorldPosition({std::clamp(place.x, edges.min.x + half, edges.max.x - half), place.y});
}

void WorldMapDialog::OnLevelSelected(LevelUIOnMap& level) {
    if (level.LandNumber() == currentLandNumber) {
        globalContext->analyticsHelper->SendEvent("select_building_under_construction");
        hammerAnimation->Play(0);
        MoveFocusOn(*level.object, 1);
        return GoToOwnLand();
    }
    ShowSelection(level);
    PlaceOnMap(*bubble->object, {level.object->WorldRect().Center().x, level.object->WorldRect().min.y});
    bubble->SetVisible(true);
    landNameAnimator->SetTrigger("Show");
}

void WorldMapDialog::ShowSelection(const LevelUIOnMap& level) {
    globalContext->analyticsHelper->SendEvent("select_completed_building");
    selectedLandNumber = level.LandNumber();
    hammerAnimation->Play(0);
    blocker->SetActive(true);
    SetInteractable(false);
    const Rect place = level.object->WorldRect();
    PlaceOnMap(*landNameBanner, {place.Center().x, place.max.y});
    landNameText->SetText(globalContext->localisation->GetLandName(level.LandId()));
    SetScrolling(false);
    MoveFocusOn(*level.object, zoomedInScale);
    animator->SetTrigger("ZoomIn");
}

void WorldMapDialog::OnZoomInAnimationCompleted() {
    blocker->SetActive(isLevelUpScene);
    if (isLevelUpScene && !playingNewLevelAnimation()) {
        movingToNextLand = StartRoutine(GoToNextLand(LevelOf(currentLandNumber), LevelOf(currentLandNumber + 1)));
    }
}

void WorldMapDialog::DeselectLevelUI() {
    blocker->SetActive(true);
    bubble->SetVisible(false);
    SetInteractable(true);
    animator->SetTrigger("ZoomOut");
    landNameAnimator->SetTrigger("Hide");
    hammerAnimation->Play(1);
}
void WorldMapDialog::OnZoomOutAnimationCompleted() {
    blocker->SetActive(isLevelUpScene);
    SetScrolling(!isLevelUpScene);
}

void WorldMapDialog::OnViewLevelClicked() {
    ViewLand(selectedLandNumber);
    DeselectLevelUI();
}
void WorldMapDialog::ViewLand(int32_t landNumber) {
    if (landNumber == currentLandNumber && !otherPlayerData) return GoToOwnLand();
    const GameConfig& config = globalContext->Config();
    const LandTemplate* land = config.GetLandById(landNumber);
    if (!land) return;
    globalContext->landSpritesheetService->LoadLandSpritesheets(*land, config, false);
    if (otherPlayerData) {
        globalContext->rootUI->Open<PlayerLandDialog>(OtherPlayer(), *land);
    } else {
        globalContext->rootUI->Open<PlayerLandDialog>(*land);
    }
}

// ---- The land of an event

Routine WorldMapDialog::GoToSpecialLand(Ref<SpecialLevelUIOnMap> place) {
    blocker->SetActive(true);
    SetScrolling(false);
    SetInteractable(false);
    MoveFocusOn(*place->object, zoomedInScale);
    animator->SetTrigger("ZoomIn");
    co_await focusing;
    const Action arrive(this, [this, event = place->Event()->Clone()] { ShowSpecialLand(*event); });
    globalContext->rootUI->ShowScreenTransition()->Init(arrive, {});
}

void WorldMapDialog::ShowSpecialLand(const SpecialLandMetaGameTemplate& event) {
    const Action leave = Action::To<&WorldMapDialog::ReturnFromSpecialLand>(this);
    MetaGameUI::Of(event)->OpenFromMap(*globalContext, {.onClosed = leave});
}

void WorldMapDialog::ReturnFromSpecialLand() {
    blocker->SetActive(true);
    SetInteractable(true);
    animator->SetTrigger("ZoomOut");
}

// ---- The lands beyond the bay

void WorldMapDialog::OpenExplorationMap() {
    const Action leave(this, [this] { movingToNextLand = StartRoutine(LeaveForNewLand()); });
    globalContext->rootUI->Open<ExplorationMapDialog>(ExplorationMapDialog::Opening{
        currentLandNumber, isLevelUpScene, {this, [this](int32_t land) { ViewLand(land); }}, leave});
}
void WorldMapDialog::OnClosed() {
    globalContext->rootUI->CloseDialog("ExplorationMapDialog");
}

MENU_ENTRY(mapButton, {.label = "MainMenu_Map",
                       .unlockLand = [](const RootConfig& root) -> int32_t { return root.levelThatWorldMapUnlocks; },
                       .lockedMessage = "MainMenu_MapLocked",
                       .open =
                           [](GlobalContext& context) {
                               context.rootUI->GetMainDialog()->SetPage(MainDialogPageType::Land);
                               WorldMapDialog::ShowMap(context);
                           }})
