#include "events/base/MetaGameProgressUpdater.h"

#include "app/GlobalContext.h"
#include "config/GameConfig.h"
#include "engine/core/Assured.h"
#include "engine/device/Time.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "events/base/MetaGameButtonUpdater.h"
#include "events/base/MetaGameProgressDisplayManager.h"
#include "ui/DialogQueue.h"
#include "ui/RootUI.h"
#include "ui/rewards/ShowRewards.h"
#include "ui/widgets/lists/ExpandableUIIconList.h"

UI_TEMPLATE(MetaGameProgressUpdater)

void MetaGameProgressUpdater::Init(GlobalContext& context, MetaGameProgressDisplayManager& buttons) {
    globalContext = &context;
    displayManager = &buttons;
}

void MetaGameProgressUpdater::ShowClaims(std::vector<EventClaim> claims) {
    for (EventClaim& claim : claims) waiting.push_back(std::move(claim));
    if (!waiting.empty() && !showing.Running()) showing = StartLastingRoutine(ShowOneByOne());
}

// Not before the player has seen what has paid for the level. A gain that is still hidden after `latestSeconds` no
// longer counts, since a level may itself pay an event's currency, which is held back until it is shown.
bool MetaGameProgressUpdater::CanShow(const EventClaim& claim, double latestSeconds) const {
    if (!globalContext->dialogQueue->MayCoverPage()) return false;
    const MetaGameTemplate* event = globalContext->Config().GetMetaGameById(claim.eventId);
    return Time::Seconds() >= latestSeconds || !(event && displayManager->IsGainHidden(*event));
}

Routine MetaGameProgressUpdater::ShowOneByOne() {
    for (; !waiting.empty(); waiting.pop_front()) {
        const EventClaim claim = waiting.front();
        for (const ClaimedLevel& level : claim.levels) {
            constexpr double kLongestTurnSeconds = 10;
            const double latestSeconds = Time::Seconds() + kLongestTurnSeconds;
            do {
                while (!CanShow(claim, latestSeconds)) co_await NextFrame{};
                co_await NextFrame{};  // tokens take off at the end of the frame in which they are won or seen
            } while (!CanShow(claim, latestSeconds));
            EventRewards rewards{.currencies = level.rewards, .bonuses = level.bonuses, .heldBack = level.heldBack};
            // Rewards that the player has paid for with points come out of a present in the middle of the screen.
            const MetaGameButtonUpdater* button =
                level.hasTakenPoints ? nullptr : displayManager->ButtonInSight(claim.eventId);
            rewards.metaGameButtonPosition =
                button ? button->GetButtonPosition() : globalContext->rootUI->DialogLayer().WorldRect().Center();
            std::vector<Ref<ExpandableUIIconList>> folding;  // their buttons stay where the rewards come from
            for (auto* list : {&displayManager->leftIconList(), &displayManager->rightIconList()}) {
                if (list->CancelClose()) folding.emplace_back(list);
            }
            isShowing = true;
            if (level.hasTakenPoints) {
                Answer<bool> opened;
                globalContext->rootUI->Open<GenericMetaGameRewardDialog>(level.level, AssuredAnswer(opened));
                co_await opened;
            }
            co_await UntilEventRewardsSeen(globalContext, std::move(rewards));
            isShowing = false;
            for (const auto& list : folding) list->Close();
            displayManager->LevelIncreased();
        }
    }
    showing = {};
}
