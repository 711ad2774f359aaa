#include "events/base/MetaGameRewardMarkerProgressBar.h"

#include <cmath>
#include <numeric>

#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "model/CurrencyHelper.h"
#include "model/MetaGameService.h"
#include "model/PlayerCurrencyService.h"
#include "schema/config.h"
#include "schema/land_progress.h"
#include "ui/UIService.h"
#include "ui/widgets/displays/RewardProgressBarMarker.h"
#include "ui/widgets/displays/SliderController.h"

UI_TEMPLATE(MetaGameRewardMarkerProgressBar, metaGameIconImage, rewardProgressBarMarkers, playerCurrencyText,
            progressSlider)

namespace {

using Mode = RewardMarkerProgressBarMode;
using Marked = std::vector<const MetaGameReward*>;

int64_t CostOf(const MetaGameReward& reward, Mode mode) {
    if (mode == Mode::ProgressivePoint) return reward.progressAmountCost;
    return reward.cost.empty() ? 0 : reward.cost[0].amount;
}
int64_t SumOfCosts(const Marked& rewards, int32_t upToLevel, Mode mode) {
    return std::accumulate(rewards.begin(), rewards.end(), int64_t{0}, [&](int64_t sum, const MetaGameReward* reward) {
        return reward->level <= upToLevel ? sum + CostOf(*reward, mode) : sum;
    });
}

// One that is claimed and two that are ahead. Near both ends of the table the room is used for more of them.
Marked Around(const Marked& all, size_t next, int32_t lastClaimed) {
    constexpr int kPast = 1, kAhead = 2;
    const int at = static_cast<int>(next), last = all.empty() ? 0 : all.back()->level;
    const int past = std::min(at, kPast + std::max(0, kAhead + lastClaimed + 1 - last));
    const int end = at + kAhead + std::max(0, kPast - lastClaimed - 1);
    return Marked(all.begin() + (at - past), all.begin() + std::min(end, static_cast<int>(all.size())));
}

}  // namespace

void MetaGameRewardMarkerProgressBar::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    markerManager = ScrollItemManager<RewardProgressBarMarker>(rewardProgressBarMarkers);
}

void MetaGameRewardMarkerProgressBar::Init(const MetaGameTemplate& event, std::string_view currencyId,
                                           const MetaGame::Levels& rewards, Mode mode) {
    shownCurrency = currencyId;
    shownMode = mode;
    const int32_t lastClaimed = ProgressOf(*globalContext, event).lastClaimedLevel;
    if (MetaGame::Of(event)->KeepsPoints() && mode == Mode::Normal) mode = Mode::Cumulative;
    const bool isAnother = std::exchange(shownEvent, event.id) != event.id;
    if (isAnother) globalContext->uiService->SetMetaGameIcon(event, *metaGameIconImage);

    Marked all;
    for (const MetaGameReward& reward : rewards) all.push_back(&reward);
    std::sort(all.begin(), all.end(), [](const auto* a, const auto* b) { return a->level < b->level; });
    const auto isAhead = [&](const MetaGameReward* reward) { return reward->level > lastClaimed; };
    const auto found = std::find_if(all.begin(), all.end(), isAhead);
    const MetaGameReward* next = found == all.end() ? nullptr : *found;
    const Marked shown = Around(all, static_cast<size_t>(found - all.begin()), lastClaimed);
    const int32_t levelsBefore = shown.empty() ? 0 : shown.front()->level - 1;
    ShowMarkers(shown, lastClaimed, mode, SumOfCosts(all, levelsBefore, mode));

    PlayerTO& player = *globalContext->player;
    int64_t points =
        mode == Mode::ProgressivePoint
            ? MetaGameService::GetProgressiveAmount(player, event, globalContext->Config(),
                                                    globalContext->serverTime->NowMs())
            : globalContext->playerCurrencyService->GetTotalAvailableCurrencyAmount(*player.coreInfo, currencyId);
    const int64_t paid = SumOfCosts(all, lastClaimed, mode);
    if (mode == Mode::Cumulative) points -= paid;
    // Like the markers, the number counts from the first level on, so it never falls.
    playerCurrencyText->SetText(CurrencyHelper::FormatCurrencyAmount(points + paid));

    double filled = static_cast<double>(SumOfCosts(shown, lastClaimed, mode));
    if (next) filled += static_cast<double>(std::clamp<int64_t>(points, 0, CostOf(*next, mode)));
    const double whole = static_cast<double>(SumOfCosts(shown, std::numeric_limits<int32_t>::max(), mode));
    const int value = whole > 0 ? static_cast<int>(std::floor(1000 * filled / whole)) : 0;
    if (isAnother) {
        progressSlider->Init(value, 1000);
    } else {
        progressSlider->Set(value);
    }
}

void MetaGameRewardMarkerProgressBar::FollowBalance() {
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(shownEvent);
    if (!event || IsOver(*globalContext, *event)) return;
    Init(*event, std::string(shownCurrency), MetaGame::Of(*event)->GetAllRewards(), shownMode);
}

void MetaGameRewardMarkerProgressBar::ShowMarkers(const Marked& shown, int32_t lastClaimed, Mode mode, int64_t sum) {
    const GameConfig& config = globalContext->Config();
    const int32_t land = MetaGameService::GetRewardLandNumber(shownEvent, *globalContext->Player().coreInfo);
    const int64_t whole = std::max<int64_t>(SumOfCosts(shown, std::numeric_limits<int32_t>::max(), mode), 1);
    markerManager.GetScrollItems(static_cast<int>(shown.size()));
    for (size_t i = 0; i < shown.size(); ++i) {
        const MetaGameReward& reward = *shown[i];
        const int64_t cost = CostOf(reward, mode);
        sum += cost;
        const CurrencyList amounts = config.GetRewardKeyCurrencyAmounts(reward.rewardkeys, land);
        RewardProgressBarMarker& marker = *markerManager.items()[i];
        marker.InitDependencies(*globalContext);
        marker.Init(amounts.empty() ? nullptr : &amounts[0], std::to_string(sum),
                    static_cast<float>(cost) / static_cast<float>(whole));
        if (reward.level <= lastClaimed) marker.SetClaimed(true);
    }
}
