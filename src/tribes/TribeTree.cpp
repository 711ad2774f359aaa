#include "tribes/TribeTree.h"

#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "model/CurrencyHelper.h"
#include "model/Days.h"
#include "model/PlayerHelper.h"
#include "net/Enact.h"
#include "schema/chests.h"
#include "schema/land_progress.h"
#include "schema/tribe.h"
#include "ui/RootUI.h"
#include "ui/UIService.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/rewards/UnseenRewards.h"
#include "ui/widgets/displays/TimeDisplays.h"
#include "ui/widgets/lists/AutoScroller.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(TribeTreeRewardDisplay, currencyDisplays, chestImage, claimButton, openLook, claimedStateIndicator,
            lockStateIndicator, requirement, requirementText)
UI_TEMPLATE(TribeTreeRewardElement, regularRewardDisplay, additionalRewardDisplay, requiredPointsText,
            requiredPointsIcon, ourPointsText, ourPoints)
UI_TEMPLATE(TribeTree, rewardElements, trunkPieces, claimRewardsButton, endTimeDisplay, ourPoints, ourPointsText,
            autoScroller)

// ---- A gift

void TribeTreeRewardDisplay::Init(GlobalContext& context, const WishTreeReward& reward, TreeRewardState state,
                                  Action whenClaimed) {
    ShowRequirement(context, reward, state);
    const int land = context.LandNumber();
    const auto amounts = context.Config().GetRewardKeyCurrencyAmounts(reward.rewardKeys, land);
    for (size_t i = 0; i < currencyDisplays.size(); ++i) {
        currencyDisplays[i]->object->SetActive(i < amounts.size());
        if (i >= amounts.size()) continue;
        currencyDisplays[i]->InitDependencies(context);
        currencyDisplays[i]->ShowCurrency(amounts[i],
                                          {.iconPrefix = i == 0 ? "inventory_" : "", .showSingleAmount = true});
    }
    const ChestTemplate* chest = reward.chestIds.empty() ? nullptr : context.Config().chests.Find(reward.chestIds[0]);
    chestImage->object->SetActive(chest != nullptr);
    if (chest) context.uiService->SetSpriteImage("ChestsAndCardCommon", chest->shopSpriteName, *chestImage);
    openLook->SetActive(state == TreeRewardState::Open);
    claimedStateIndicator->SetActive(state == TreeRewardState::Claimed);
    lockStateIndicator->SetActive(state == TreeRewardState::Locked);
    claimButton->SetInteractable(state == TreeRewardState::Open);
    claimButton->SetAction(std::move(whenClaimed));
}

// Apart from points a gift may need a land, or a level of the tribe.
void TribeTreeRewardDisplay::ShowRequirement(const GlobalContext& context, const WishTreeReward& reward,
                                             TreeRewardState state) {
    const LocalisationRepository& texts = *context.localisation;
    const bool lacksLand = !PlayerHelper::HasPlayerReachedLevel(*context.Player().coreInfo, reward.requiredLandLevel);
    const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(context);
    const bool lacksLevel = tribe && tribe->tribeBasicInfo->xpLevel < reward.requiredTribeLevel;
    requirement->SetActive(state == TreeRewardState::Locked && (lacksLand || lacksLevel));
    requirementText->SetText(
        lacksLand ? texts.GetFormattedTranslation("Tribe_WishTree_LandUnlockFormat", reward.requiredLandLevel)
                  : texts.GetFormattedTranslation("Tribe_WishTree_LevelUnlockFormat", reward.requiredTribeLevel));
}

// ---- A level

void TribeTreeRewardElement::Init(GlobalContext& context, const WishTreeLevel& level,
                                  Callback<int32_t, bool> whenClaimed) {
    const auto claim = [&](int32_t number, bool isRegular) {
        return Action(this, [whenClaimed, number, isRegular] { whenClaimed(number, isRegular); });
    };
    regularRewardDisplay->Init(context, *level.regular, level.regularState, claim(level.regular->level, true));
    additionalRewardDisplay->Init(context, *level.additional, level.additionalState,
                                  claim(level.additional->level, false));
    requiredPointsText->SetText(
        level.missed ? context.localisation->GetTranslation("Tribe_WishTree_Miss")
                     : CurrencyHelper::FormatCurrencyAmountLongForm(level.regular->progressivePointsRequired));
    requiredPointsIcon->SetActive(!level.missed);
    ourPoints->SetActive(false);
}
void TribeTreeRewardElement::ShowPlayerTribePoints(int64_t points) {
    ourPoints->SetActive(true);
    ourPointsText->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(points));
}

// ---- The tree

void TribeTree::Init(GlobalContext& context) {
    globalContext = &context;
    endTimeDisplay->onTimeEnded.Add<&TribeTree::Refresh>(this);
    WishTreeOver().Add({this, [this](const PlayerTO& player) {
                            if (&player == globalContext->player.get()) ClaimWhatIsLeft();
                        }});
    StartLastingRoutine(ClaimInTheEnd());
}

void TribeTree::Refresh() {
    BeginDayWhenDue(PlayersRecord(*globalContext));
    const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe) return;
    endTimeDisplay->Init(EndOfWishTree(*tribe, globalContext->Config()), *globalContext);
    ShowLevels(*tribe);
    claimRewardsButton->SetAction<&TribeTree::ClaimAll>(this);
    claimRewardsButton->SetInteractable(claimable > 0);
    onClaimableCountChanged(claimable);
}

// The first level stands at the foot, as the last child of the column.
void TribeTree::ShowLevels(const TribeTO& tribe) {
    constexpr int kLevelsOfPiece = 3;
    const int64_t points = tribe.tribeWishTreeTO->progressivePoints, tree = tribe.tribeWishTreeTO->startTime;
    const bool isNew = std::exchange(shownTree, tree) != tree;
    const std::vector<WishTreeLevel> all = WishTreeActions::LevelsOf(*globalContext, tribe);
    ScrollItemManager<TribeTreeRewardElement>(rewardElements).GetScrollItems(static_cast<int>(all.size()));
    while (trunkPieces.size() * kLevelsOfPiece <= all.size()) {  // it goes on behind the points above the last level
        trunkPieces.push_back(Instantiate(*trunkPieces.back(), trunkPieces.back()->Parent()));
    }
    claimable = 0;
    int reached = -1;
    for (size_t i = 0; i < all.size(); ++i) {
        const WishTreeLevel& level = all[i];
        TribeTreeRewardElement& element = *rewardElements[i];
        element.object->MoveToBack();
        element.Init(*globalContext, level, Callback<int32_t, bool>::To<&TribeTree::ClaimSingleReward>(this));
        claimable += (level.regularState == TreeRewardState::Open) + (level.additionalState == TreeRewardState::Open);
        if (level.regular->progressivePointsRequired <= points) reached = static_cast<int>(i);
    }
    ourPoints->SetActive(reached < 0);
    ourPointsText->SetText(CurrencyHelper::FormatCurrencyAmountLongForm(points));
    if (reached < 0) {
        if (isNew) autoScroller->ScrollToBottom();
    } else {
        TribeTreeRewardElement& element = *rewardElements[reached];
        element.ShowPlayerTribePoints(points);
        if (isNew) autoScroller->CenterElement(*element.object, true);
    }
}

// ---- Claims

void TribeTree::ClaimSingleReward(int32_t level, bool isRegular) {
    const std::vector<int32_t> regular(isRegular, level), additional(!isRegular, level);
    ShowRewards(*globalContext, Taken(WishTreeActions::Claim(*globalContext, regular, additional)));
}
void TribeTree::ClaimAll() {
    ShowRewards(*globalContext, Taken(WishTreeActions::ClaimAll(*globalContext)));
}
// Claims wherever the player is, and shows the gifts when there is a moment for it: not in the middle of a fight. Once
// the game asks for a new login, that login pays and shows them.
void TribeTree::ClaimWhatIsLeft() {
    if (globalContext->gameReloader->IsAsking()) return;
    const ClaimedWishes gifts = WishTreeActions::ClaimAll(*globalContext);
    if (gifts.currencies.empty() && gifts.chestIds.empty()) return;
    ShowWhenFree(*globalContext, {.currencies = gifts.currencies, .gachaIds = gifts.chestIds},
                 globalContext->localisation->GetTranslation("Tribe_WishTree_GiftsLeft"));
}
// Claims a moment before the tree's time is up, as the server may let the next one grow at once. Returns the seconds
// until it should look again.
double TribeTree::ClaimWhenDue() {
    constexpr double kMomentSeconds = 2, kStepSeconds = 0.2, kUntilNextSeconds = 60;
    const Shared<const TribeTO> tribe = WishTreeActions::OwnTribe(*globalContext);
    if (!tribe || globalContext->gameReloader->IsAsking()) return kStepSeconds;
    const int64_t leftMs = EndOfWishTree(*tribe, globalContext->Config()) - globalContext->serverTime->NowMs();
    const double seconds = static_cast<double>(leftMs) / 1000 - kMomentSeconds;
    if (seconds > 0) return std::min(seconds, kStepSeconds);
    ClaimWhatIsLeft();
    if (shownTree != 0) Refresh();
    return kUntilNextSeconds;
}
Routine TribeTree::ClaimInTheEnd() {
    while (true) co_await Wait{ClaimWhenDue()};
}
Rewards TribeTree::Taken(const ClaimedWishes& gifts) {
    if (shownTree != 0) Refresh();
    return {.currencies = gifts.currencies, .gachaIds = gifts.chestIds};
}
