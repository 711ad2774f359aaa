// A raid's answer, what each dig brings, and the way back.
#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/LocalisationRepository.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "game/combat/AttackRaidCrateTransition.h"
#include "game/combat/RaidDialog.h"
#include "game/combat/RaidLandFeatureIcon.h"
#include "game/combat/RaidPetView.h"
#include "game/combat/RaidRules.h"
#include "game/lands/LandViewController.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCache.h"
#include "model/PlayerService.h"
#include "model/board/MergeItemService.h"
#include "net/AskServer.h"
#include "schema/chests.h"
#include "schema/combat.h"
#include "schema/combat_requests.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/items.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "services/OutsideServices.h"
#include "shop/AdChestScreen.h"
#include "shop/VideoRewardsService.h"
#include "social/FacebookService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/effects/UIPositionAnimator.h"

// ---- The answer

void RaidDialog::SendRaidRequest() {
    hasSentRequest = true;
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();  // a crate may come with the answer
    const auto command = std::make_shared<RaidCommand>();
    if (target && target->playerInfo) command->request.targetPlayerId = target->playerInfo->playerId;
    for (const std::string& friendId : globalContext->playerCache->facebookFriendPlayerIDs) {
        command->request.facebookFriendIds.push_back(friendId);
    }
    const auto apply = [context = globalContext, dialog = Ref<RaidDialog>(this),
                        raided = target](const RespRaidPlayer& response) {
        RaidRules::Credit(*context, response, raided.get());
        dialog ? dialog->ReceiveRaidResult(response)
               : context->rootUI->NotifyDialogsOfCurrencyChange(CurrencyType::Standard);
    };
    AskServer(*globalContext, command, {globalContext.get(), apply}, Action::To<&RaidDialog::OnRequestFailure>(this));
}

void RaidDialog::ReceiveRaidResult(const RespRaidPlayer& response) {
    resp = response.Clone();
    winnings = HeldBack(*globalContext->playerCurrencyService, RaidRules::Winnings(response));
    const int finds = static_cast<int>(resp->currenciesWon.size());
    losingLotIndices = RaidRules::DrawLosingPicks(maxRaidCount, finds, !resp->chestWon.empty());
    currenciesWonFromPets = RaidRules::CoinsWonByPets(*resp, globalContext->Config());
}

void RaidDialog::OnRequestFailure() {
    if (MainDialog* main = globalContext->rootUI->GetMainDialog()) {
        main->ShowMessage(globalContext->localisation->GetTranslation("Disconnected_Message"));
    }
    Close();
}

// ---- Digs

Routine RaidDialog::ShowFind(Spot spot) {
    spot->StopSpadeDig();
    if (resp->currenciesWon.empty()) co_return;
    const bool isMiss = std::count(losingLotIndices.begin(), losingLotIndices.end(), raidCounter) > 0;
    if (isMiss) {
        const bool isChest = adChestId.empty() && !ChestForVideo().empty();  // there is only one for the video
        if (isChest) co_await ShowAdChest(spot->Middle());
        if (!isChest) co_await ShowMiss(spot->Middle());
        co_return;
    }
    const int64_t finds = static_cast<int64_t>(resp->currenciesWon.size());
    const int64_t found = resp->currenciesWon[currenciesWonCounter++].amount - currenciesWonFromPets / finds;
    spot->ShowGold();
    AddCurrencyWonAndAnimate(found / betMultiplier, spot->Middle());
    co_await Wait{delayForEachRaid};
}

void RaidDialog::AddCurrencyWonAndAnimate(int64_t amount, Vec2 place) {
    constexpr double kParticlesPerCoin = 0.0006;
    constexpr int kMostParticles = 40;
    totalAmountWonCounter += amount;
    amountParent->SetWorldPosition(place);
    animatedAmountWonText->SetText("+" + CurrencyHelper::FormatCurrencyAmount(amount));
    amountAnimation->Play("Show");
    const double particles = std::ceil(kParticlesPerCoin * static_cast<double>(amount));
    coinParticles->Emit(static_cast<int>(std::min<double>(particles, kMostParticles)));
    AudioService::Instance().PlaySoundEffect(coinsSound);
    currencyWonText->SetText(CurrencyHelper::FormatCurrencyAmount(totalAmountWonCounter));
    currencyWonMoves->Play("Pulse");
}

// It is held up until the player throws it away, or has seen it: the next spade is waiting.
Routine RaidDialog::ShowMiss(Vec2 place) {
    showingRaidMissItem = true;
    AudioService::Instance().PlaySoundEffect(missSound);
    raidMissItemButton->object->SetActive(true);
    raidMissItemButton->SetAction({this, [this] { showingRaidMissItem = false; }});
    raidMissItem->SetPosition(place);
    const Vec2 middle = object->WorldRect().Center();
    raidMissItem->AnimatePosition(middle, raidMissItemMovementDuration);
    constexpr double kToBeSeen = 1.8;
    co_await Until([this] { return !showingRaidMissItem; }, 0, kToBeSeen);
    showingRaidMissItem = false;
    constexpr float kFall = 0.35f;
    raidMissItem->Stop(false);
    raidMissItem->AnimatePosition({middle.x * 1.6f, -raidMissItem->object->Size().y}, kFall);
    co_await Wait{kFall};
    raidMissItemButton->object->SetActive(false);
}

Routine RaidDialog::ShowChest(std::string chestId, Vec2 place) {
    constexpr double kToBeSeen = 1.4;  // seconds
    const ChestTemplate* chest = globalContext->Config().GetChestById(chestId);
    if (!chest) co_return;
    const std::string sprite = chestId + "_chest_closed";
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", sprite, *foundChestImage);
    const std::string name = LocalisationRepository::GetEnum(chest->chestType);
    chestNameText->SetText(globalContext->localisation->GetTranslation(name));
    AudioService::Instance().PlaySoundEffect(chestSound);
    foundChestRoot->SetActive(true);
    foundChest->SetPosition(place);
    co_await Wait{kToBeSeen};
}

std::string RaidDialog::ChestForVideo() const {
    const GameConfig& config = globalContext->Config();
    const std::string product = config.root->raidConfig->adWatchProductId.str();
    const bool isOffered = !PlayerService::IsPayUser(*globalContext->player, config, true) &&
                           globalContext->videoRewardsService->IsAdRewardAvailable(product) &&
                           globalContext->outsideServices->adverts->IsLoaded(Advert::Rewarded);
    return isOffered ? AdChestScreen::ChestOf(*globalContext, product) : "";
}

Routine RaidDialog::ShowAdChest(Vec2 place) {
    adChestId = ChestForVideo();
    const Vec2 size = foundChest->object->Size();
    co_await ShowChest(adChestId, place);
    chestTexts->SetActive(false);
    foundChest->AnimateSizeAndPosition(*chestIcon->object, foundChest->defaultMoveTime);
    co_await Wait{foundChest->defaultMoveTime};
    globalContext->uiService->SetSpriteImage("ChestsAndCardCommon", adChestId + "_chest_closed", *chestIcon);
    chestIcon->object->SetActive(true);
    foundChestRoot->SetActive(false);
    chestTexts->SetActive(true);
    foundChest->object->SetSize(size);
}

// ---- The player's pets find the rest at another place

RaidDialog::Spot RaidDialog::FreeSpot() const {
    for (const auto& icon : landViewController->View()->GetAllLandFeatureIcons()) {
        const Spot spot = &dynamic_cast<RaidLandFeatureIcon&>(*icon);
        if (std::find(usedRaidPoints.begin(), usedRaidPoints.end(), spot) == usedRaidPoints.end()) return spot;
    }
    return usedRaidPoints.back();
}

Routine RaidDialog::LetPetsDig() {
    const GameConfig& config = globalContext->Config();
    const Spot spot = FreeSpot();
    std::vector<Ref<RaidPetView>> pets;
    for (const PetTO& used : resp->usedPets) {
        const PetTemplate* pet = config.GetPetById(used.petId);
        const Object* prefab = pet ? globalContext->prefabPool->LoadPrefab("PetPrefabs/" + pet->prefab.str()) : nullptr;
        if (prefab && prefab->Get<RaidPetView>()) pets.push_back(Instantiate<RaidPetView>(*prefab, petParent.get()));
    }
    const auto dig = [this, spot] {
        spot->showSpade = false;
        spot->PlaySelectionAnimation();
    };
    const auto find = [this, spot, isFound = std::make_shared<bool>(false)] {
        if (std::exchange(*isFound, true)) return;
        AddCurrencyWonAndAnimate(currenciesWonFromPets / betMultiplier, spot->Middle());
    };
    const LandPoint place = landViewController->View()->GetRaidTargetPosition3D(spot->object->WorldRect());
    for (const auto& pet : pets) pet->RaidTarget(place, {this, dig}, {this, find});
    if (pets.empty()) find();
    co_await Wait{pets.empty() ? delayForEachRaid : raidPetAnimationLength};
}

// ---- The end

void RaidDialog::ShowResult() {
    int64_t won = 0;
    for (const CurrencyAmount& one : resp->currenciesWon) won += one.amount;
    const int64_t bonus = resp->bonusReward ? resp->bonusReward->amount : 0;
    animator->SetTrigger("HideUI");
    chestIcon->object->SetActive(false);
    closeButton->SetInteractable(true);
    closeButton->object->SetActive(adChestId.empty());
    shareButton->object->SetActive(won > 0 && adChestId.empty() && !foundChestRoot->IsActive());  // it lies there
    if (!target || !target->playerInfo) return Close();
    resultUI->Init(*target, bonus > 0 ? EmojiReaction::Cry : EmojiReaction::Sad,
                   {.betMultiplier = betMultiplier, .totalAmountWon = won, .bonusAmountWon = bonus});
    if (!adChestId.empty()) StartLastingRoutine(OfferAdChest());
    if (!foundChestRoot->IsActive()) return;
    chestTexts->SetActive(false);
    foundChest->AnimateSizeAndPosition(*foundChestPlace, foundChest->defaultMoveTime);
}

void RaidDialog::ShareOnFacebook() {
    int64_t won = 0;
    for (const CurrencyAmount& one : resp->currenciesWon) won += one.amount;
    bragged = true;
    globalContext->facebookService->Share(globalContext->localisation->GetFormattedTranslation(
        "Facebook_ShareStealFormat", CurrencyHelper::FormatCurrencyAmount(won)));
}

// After the result has been seen. Then the raid is over, with the chest or without it.
Routine RaidDialog::OfferAdChest() {
    constexpr double kToEnjoy = 2.4;
    co_await Wait{kToEnjoy};
    adChestScreen->Init(*globalContext, globalContext->Config().root->raidConfig->adWatchProductId.str(),
                        Callback<bool>::To<&RaidDialog::OnAdChestClosed>(this));
    adChestScreen->Open();
}
void RaidDialog::OnAdChestClosed(bool watched) {
    adWatched = watched;
    Close();
}

void RaidDialog::Close() {
    if (std::exchange(closing, true)) return;
    closeButton->SetInteractable(false);
    protobuf::MessageList<MergeItemTO> crates;
    Winnings won;
    if (resp) crates = resp->rewardCrates, won.currencies = RaidRules::Winnings(*resp);
    if (resp && !resp->chestWon.empty()) won.chestIds.push_back(resp->chestWon.str());
    if (adWatched) won.chestIds.push_back(adChestId);
    // The rewards come when the crates have landed: this dialog is gone by then.
    const Action tell(globalContext.get(), [complete = onComplete, won, waiting = winnings] {
        waiting.LetGo();
        complete(won);
    });
    globalContext->rootUI->Open<AttackRaidCrateTransition>(Action::To<&RaidDialog::OnOutOfSight>(this), crates, tell);
}

void RaidDialog::OnOutOfSight() {
    if (resp && globalContext->analyticsHelper.get()) {
        globalContext->analyticsHelper->LogAttackOrRaid({.hasBragged = bragged}, resp->currenciesWon);
    }
    onCloseTransition(resp && !resp->rewardCrates.empty());
    CloseImmediate();
}
