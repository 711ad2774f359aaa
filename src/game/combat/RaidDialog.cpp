#include "game/combat/RaidDialog.h"

#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/PlayerCache.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/core/Contains.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/motion/Tweens.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/board/items/MergeItemService.h"
#include "game/combat/AttackLoadingDialog.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "game/combat/FightActions.h"
#include "game/combat/RaidChestDialog.h"
#include "game/combat/RaidLandFeatureIcon.h"
#include "game/lands/LandViewController.h"
#include "game/pets/PetStatusDisplay.h"
#include "game/pets/PetView.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerService.h"
#include "net/AskServer.h"
#include "schema/chests.h"
#include "schema/combat.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/friends.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "services/OutsideServices.h"
#include "shop/AdChestScreen.h"
#include "shop/VideoRewardsService.h"
#include "social/base/FacebookService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/UIPositionAnimator.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/displays/FacebookPlayerDisplay.h"

UI_TEMPLATE(RaidDialog, landViewController, landViewRoot, raidIconTemplate, animator, defaultTargetPlayerDisplay,
            animatedPlayerDisplay, animatedProfileIcon, profileIconAnimTarget, raidCounterController,
            raidPetStatusDisplay, currencyWonText, animatedAmountWonText, chestNameText, amountParent, amountAnimation,
            currencyWonMoves, coinParticles, raidMissItemButton, raidMissItem, foundChest, foundChestImage,
            foundChestRoot, foundChestPlace, chestTexts, chestIcon, adChestScreen, resultUI, closeButton, shareButton,
            petParent, raidMusic, coinsSound, missSound, chestSound, nightLight, delayForEachRaid,
            delayBeforeFinalResult)
UI_TRIGGERS(RaidDialog, animator, {"Ready", {}}, {"HideUI", {}})

void RaidDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    landViewController->InitDependencies(context);
    defaultTargetPlayerDisplay->InitDependencies(context);
    animatedPlayerDisplay->InitDependencies(context);
    resultUI->InitDependencies(context);
    closeButton->SetAction<&RaidDialog::Close>(this);
    shareButton->SetAction<&RaidDialog::ShareOnFacebook>(this);
}

void RaidDialog::Init(int multiplier, Object* targetPlayerTransform, Action whenComplete) {
    const GameConfig& config = globalContext->Config();
    betMultiplier = std::max(multiplier, 1);
    onComplete = std::move(whenComplete);
    target = globalContext->player->social->GetRaidTargetPlayer();
    maxRaidCount = static_cast<int>(config.root->raidConfig->numberOfSuccessfulPicksWeights.size()) - 1;
    globalContext->musicPlayer->PlayAudio(raidMusic, true);
    ShowTarget(targetPlayerTransform);
    raidPetStatusDisplay->ShowActive(*globalContext, RaidPetTemplate::Info);
    StartLastingRoutine(Raid());
}

void RaidDialog::ShowTarget(const Object* targetPlayerTransform) {
    const bool isKnown = target && target->playerInfo;
    defaultTargetPlayerDisplay->object->SetActive(isKnown);
    animatedProfileIcon->object->SetActive(isKnown);
    if (!isKnown) return;
    defaultTargetPlayerDisplay->Init(*target, {.clampAtMaxRaidCurrencyAmount = true});
    animatedPlayerDisplay->Init(*target);
    if (!targetPlayerTransform) return;
    animatedProfileIcon->MatchSize(*targetPlayerTransform);
    animatedProfileIcon->SetPosition(targetPlayerTransform->WorldRect().Center());
}

Routine RaidDialog::Raid() {
    constexpr double kDigs = 1;  // seconds of digging, at least, before the find is shown
    co_await OpenLand();
    while (raidCounter < maxRaidCount) {
        while (!chosenSpot) co_await NextFrame{};
        const Spot spot = chosenSpot;
        const double begin = Routines::Now();
        raidCounterController->DecreaseRaidCount();
        if (!hasSentRequest) SendRaidRequest();
        while (!resp) co_await NextFrame{};
        co_await Wait{begin + kDigs - Routines::Now()};
        const double found = Routines::Now();
        co_await ShowFind(spot);
        if (++raidCounter == maxRaidCount) break;
        co_await Wait{found + delayForEachRaid - Routines::Now()};
        chosenSpot = nullptr;
        landViewController->View()->UnfreezeLandFeatureIcons();
    }
    if (!hasSentRequest) SendRaidRequest();
    while (!resp) co_await NextFrame{};
    co_await ShowLastFind(currenciesWonCounter > 0 && !Contains(losingLotIndices, raidCounter - 1));
    ShowResult();
}

// Opens the land behind clouds. A target without a land is raided without digging: the clouds then wait for the answer.
Routine RaidDialog::OpenLand() {
    constexpr double kUntilSeen = 0.45;  // seconds for the clouds to part
    constexpr float kPortraitFlies = 0.5f;
    const LandTemplate* land = nullptr;
    if (target && target->playerInfo && target->landProgress) {
        land = globalContext->Config().GetLandById(target->landProgress->landNumber);
    }
    Answer<bool> covered;
    const Ref<AttackLoadingDialog> clouds = globalContext->rootUI->OpenFrom<AttackLoadingDialog>(
        "UI/AttackingPlayers/RaidLoadingDialog", land ? land->order : 0, AssuredAnswer(covered));
    if (!land) {
        if (clouds) clouds->SetWaiting(true);
        SendRaidRequest();
        while (!resp && !closing) co_await NextFrame{};
        if (clouds) clouds->SetWaiting(false);
    }
    co_await covered;
    if (closing) co_return;
    landViewRoot->SetActive(true);
    if (land) landViewController->RefreshLandView(target->landProgress, target->playerInfo->playerId.str());
    LandView* view = land ? landViewController->View() : nullptr;
    maxRaidCount = view ? std::min(maxRaidCount, static_cast<int>(land->raidPoints.size())) : 0;
    raidCounterController->Init(maxRaidCount);
    if (view) {
        view->SetLight(nightLight);
        view->ShowRaidIconsOnRaidPoints(*raidIconTemplate.Prototype(),
                                        Callback<LandFeatureIcon&>::To<&RaidDialog::OnLandFeatureSelected>(this));
    }
    co_await Wait{kUntilSeen};
    animator->SetTrigger("Ready");
    if (!animatedProfileIcon->object->IsActive()) co_return;
    animatedProfileIcon->AnimateSizeAndPosition(*profileIconAnimTarget, kPortraitFlies);
}

void RaidDialog::OnLandFeatureSelected(LandFeatureIcon& spot) {
    chosenSpot = &dynamic_cast<RaidLandFeatureIcon&>(spot);
    usedRaidPoints.push_back(chosenSpot);
}

// ---- The answer

void RaidDialog::SendRaidRequest() {
    hasSentRequest = true;
    // The server must know which cells are free: a crate may come with the answer.
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    const auto command = std::make_shared<RaidCommand>();
    if (target && target->playerInfo) command->request.targetPlayerId = target->playerInfo->playerId;
    command->request.landFeatureId = "";
    for (const std::string& friendId : globalContext->playerCache->facebookFriendPlayerIDs) {
        command->request.facebookFriendIds.push_back(friendId);
    }
    const auto apply = [context = globalContext, dialog = Ref<RaidDialog>(this),
                        raided = target](const RespRaidPlayer& response) {
        RaidActions::Credit(*context, response, raided.get());
        if (dialog) {
            dialog->ReceiveRaidResult(response);
        } else {
            context->rootUI->NotifyDialogsOfCurrencyChange(CurrencyType::Standard);
        }
    };
    AskServer(*globalContext, command, {globalContext.get(), apply}, Action::To<&RaidDialog::OnRequestFailure>(this));
}

void RaidDialog::ReceiveRaidResult(const RespRaidPlayer& response) {
    resp = response.Clone();
    winnings = HeldBack(*globalContext->playerCurrencyService, RaidActions::Winnings(response));
    std::erase_if(resp->currenciesWon.elements, [](const auto& won) {  // only coins lie in the ground, not event points
        return static_cast<const CurrencyAmount&>(*won.Get()).currencyTemplateId != CurrencyId(CurrencyType::Standard);
    });
    const int finds = static_cast<int>(resp->currenciesWon.size());
    losingLotIndices = RaidActions::DrawLosingPicks(maxRaidCount, finds, !resp->chestWon.empty());
    currenciesWonFromPets = RaidActions::CoinsWonByPets(*resp, globalContext->Config());
}

void RaidDialog::OnRequestFailure() {
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) {
        main->ShowMessage(Translate("Disconnected_Message"));
    }
    Close();
}

// ---- Digs

Routine RaidDialog::ShowFind(Spot spot) {
    spot->StopSpadeDig();
    if (resp->currenciesWon.empty()) co_return;
    if (Contains(losingLotIndices, raidCounter)) {
        const bool isFirst = adChestId.empty();  // a raid has one chest for a video at most
        const bool isChest = isFirst && !RaidChestDialog::ChestForVideo(*globalContext).empty();
        if (isChest) co_await ShowAdChest(spot->Middle());
        if (!isChest) co_await ShowMiss(spot->Middle());
        co_return;
    }
    const int64_t finds = static_cast<int64_t>(resp->currenciesWon.size());
    const int64_t found = resp->currenciesWon[currenciesWonCounter++].amount - currenciesWonFromPets / finds;
    spot->ShowGold();
    AddCurrencyWonAndAnimate(found / betMultiplier, spot->Middle());
}

void RaidDialog::AddCurrencyWonAndAnimate(int64_t amount, Vec2 place) {
    constexpr double kParticlesPerCoin = 0.0006;
    constexpr int kMostParticles = 40;
    constexpr float kMargin = 20;
    totalAmountWonCounter += amount;
    amountParent->SetWorldPosition(place);
    animatedAmountWonText->SetText(CurrencyHelper::FormatCurrencyAmount(amount));
    const float reach = (object->Size().x - animatedAmountWonText->Layout().size.x) / 2 - kMargin;
    const float x = amountParent->GetPlacement().position.x;
    animatedAmountWonText->object->SetPosition({std::clamp(x, -reach, reach) - x, 0});  // whole, also beside the edge
    amountAnimation->Play("Show");
    const double particles = std::ceil(kParticlesPerCoin * static_cast<double>(amount));
    coinParticles->Emit(static_cast<int>(std::min<double>(particles, kMostParticles)));
    Sounds::Play(coinsSound);
    currencyWonText->SetText(CurrencyHelper::FormatCurrencyAmount(totalAmountWonCounter));
    currencyWonMoves->Play("Pulse");
}

// The worthless find is held up until the player taps it or has seen it: the next spade is waiting.
Routine RaidDialog::ShowMiss(Vec2 place) {
    constexpr float kDarken = 0.2f, kRise = 0.7f, kToBeSeen = 1.8f, kFall = 0.35f;
    showingRaidMissItem = true;
    Sounds::Play(missSound);
    raidMissItemButton->object->SetActive(true);
    Tweens::Alpha(*raidMissItemButton->object, 1, kDarken);
    raidMissItemButton->SetAction({this, [this] { showingRaidMissItem = false; }});
    raidMissItem->SetPosition(place);
    const Vec2 middle = object->WorldRect().Center();
    raidMissItem->AnimatePosition(middle, kRise);
    co_await Until([this] { return !showingRaidMissItem; }, 0, kToBeSeen);
    showingRaidMissItem = false;
    raidMissItem->Stop(false);
    Tweens::Alpha(*raidMissItemButton->object, 0, kFall);
    raidMissItem->AnimatePosition({middle.x * 1.6f, -raidMissItem->object->WorldRect().Size().y}, kFall);
    co_await Wait{kFall};
    raidMissItemButton->object->SetActive(false);
}

Routine RaidDialog::ShowChest(std::string chestId, Vec2 place) {
    constexpr double kToBeSeen = 1.4;  // seconds
    constexpr float kRise = 0.4f;
    const ChestTemplate* chest = globalContext->Config().GetChestById(chestId);
    if (!chest) co_return;
    const std::string sprite = chestId + "_chest_closed";
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", sprite, *foundChestImage);
    const std::string name = LocalisationRepository::GetEnum(chest->chestType);
    chestNameText->SetText(Translate(name));
    Sounds::Play(chestSound);
    foundChestRoot->SetActive(true);
    foundChest->SetPosition(place);
    foundChest->AnimatePosition(landViewRoot->WorldRect().Center(), kRise);  // its texts have room there
    co_await Wait{kToBeSeen};
}

Routine RaidDialog::ShowAdChest(Vec2 place) {
    adChestId = RaidChestDialog::ChestForVideo(*globalContext);
    RaidChestDialog::NoteFound(*globalContext, true);
    co_await ShowChest(adChestId, place);
    const Vec2 size = foundChest->object->Size();  // it has none before it is first seen
    chestTexts->SetActive(false);
    foundChest->AnimateSizeAndPosition(*chestIcon->object->Parent(), foundChest->defaultMoveTime);  // it is hidden yet
    co_await Wait{foundChest->defaultMoveTime};
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", adChestId + "_chest_closed", *chestIcon);
    chestIcon->object->SetActive(true);
    foundChestRoot->SetActive(false);
    chestTexts->SetActive(true);
    foundChest->object->SetSize(size);
}

// The player's pets find the rest, at a place where nobody has dug if there is one.
Routine RaidDialog::LetPetsDig() {
    const LandView* land = landViewController->View();
    Spot spot = usedRaidPoints.back();
    for (const auto& icon : land->GetAllLandFeatureIcons()) {
        const Spot free = &dynamic_cast<RaidLandFeatureIcon&>(*icon);
        if (Contains(usedRaidPoints, free)) continue;
        spot = free;
        break;
    }
    const Action dig(this, [spot] { spot->PlaySelectionAnimation(false); });
    const LandPoint place = land->GetRaidTargetPosition3D(spot->object->WorldRect());
    std::vector<RoutineHandle> digging;
    for (const PetTO& used : resp->usedPets) {
        RaidPetView* pet = PetView::Create<RaidPetView>(*globalContext, used.petId, *petParent);
        if (pet) digging.push_back(pet->StartLastingRoutine(pet->RaidTarget(place, dig)));
    }
    for (const protobuf::Str& petId : resp->targetsSuccessfulPets) {
        const PetTemplate* pet = globalContext->Config().GetPetById(petId);
        if (dynamic_cast<const RaidProtectionPetTemplate*>(pet)) GameLogger::Log("Raid defended by " + petId);
    }
    for (const RoutineHandle& pet : digging) co_await pet;
    AddCurrencyWonAndAnimate(currenciesWonFromPets / betMultiplier, spot->Middle());
}

// After the last dig, which may have won coins.
Routine RaidDialog::ShowLastFind(bool hasWon) {
    const bool havePetsDug = currenciesWonFromPets > 0 && !usedRaidPoints.empty();
    if (havePetsDug) co_await LetPetsDig();
    if (hasWon || havePetsDug) co_await Wait{delayBeforeFinalResult};
    if (resp->chestWon.empty()) co_return;
    if (LandView* land = landViewController->View()) land->HideLandFeatureIcons(true);
    Tweens::Alpha(*amountParent, 0, 0.15f);  // the chest may come in its place
    co_await ShowChest(resp->chestWon.str(), landViewRoot->WorldRect().Center());
}

// ---- The end

void RaidDialog::ShowResult() {
    const int64_t won = RaidActions::CoinsWon(*resp);
    const int64_t bonus = resp->bonusReward ? resp->bonusReward->amount : 0;
    animator->SetTrigger("HideUI");
    chestIcon->object->SetActive(false);
    closeButton->SetInteractable(true);
    closeButton->object->SetActive(adChestId.empty());
    // A found chest lies where the button would be.
    shareButton->object->SetActive(won > 0 && adChestId.empty() && !foundChestRoot->IsActive());
    if (!target || !target->playerInfo) return Close();
    resultUI->Init(*target, bonus > 0 ? EmojiReaction::Cry : EmojiReaction::Sad,
                   {.betMultiplier = betMultiplier, .totalAmountWon = won, .bonusAmountWon = bonus});
    if (!adChestId.empty()) StartLastingRoutine(OfferAdChest());
    if (!foundChestRoot->IsActive()) return;
    chestTexts->SetActive(false);
    foundChest->AnimateSizeAndPosition(*foundChestPlace, foundChest->defaultMoveTime);
}

void RaidDialog::ShareOnFacebook() {
    bragged = true;
    globalContext->facebookService->Share(
        Translate("Facebook_ShareStealFormat", CurrencyHelper::FormatCurrencyAmount(RaidActions::CoinsWon(*resp))));
}

// After the result has been seen. Then the raid is over, with the chest or without it.
Routine RaidDialog::OfferAdChest() {
    co_await Wait{2.4};
    adChestScreen->Init(*globalContext, globalContext->Config().root->raidConfig->adWatchProductId.str(),
                        Callback<bool>::To<&RaidDialog::OnAdChestClosed>(this));
    adChestScreen->Open();
}
void RaidDialog::OnAdChestClosed(bool watched) {
    adWatched = watched;
    RaidChestDialog::NoteFound(*globalContext, false);
    Close();
}

void RaidDialog::Close() {
    if (std::exchange(closing, true)) return;
    closeButton->SetInteractable(false);
    protobuf::MessageList<MergeItemTO> crates;
    Rewards won{.heldBack = winnings, .showRewardCard = false, .chestsFirst = true};  // the result has just shown them
    if (resp) crates = resp->rewardCrates, won.currencies = RaidActions::Winnings(*resp);
    if (resp && !resp->chestWon.empty()) won.gachaIds.emplace_back(resp->chestWon);
    if (adWatched) won.gachaIds.push_back(adChestId);
    // When the crates have landed, which is after this dialog's end.
    const Action showWinnings(globalContext.get(), [context = globalContext, won, complete = onComplete] {
        context->musicPlayer->PlayGameMusic();
        for (const std::string& chest : won.gachaIds) context->analyticsHelper->LogGainChest("Steal", chest, 1);
        ShowRewards(*context, won, complete);
    });
    globalContext->rootUI->Open<AttackRaidCrateTransition>(Action::To<&RaidDialog::OnOutOfSight>(this), crates,
                                                           showWinnings);
}

void RaidDialog::OnOutOfSight() {
    if (resp) globalContext->analyticsHelper->LogAttackOrRaid({.hasBragged = bragged}, resp->currenciesWon);
    onCloseTransition(resp && !resp->rewardCrates.empty());
    CloseImmediate();
}
