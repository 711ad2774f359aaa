#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "devtools/LookSamples.h"
#include "events/base/GenericMetaGameRewardDialog.h"
#include "game/daily/AchievementPopup.h"
#include "game/daily/DailyRewardDialog.h"
#include "game/daily/DailyRewardService.h"
#include "game/daily/SurveyDialog.h"
#include "schema/model_types.h"
#include "schema/progress.h"

namespace {

// Some awards can be claimed, others are on their way.
void CountSomething(PlayerCoreTO& core, StatType type, int32_t amount) {
    auto counter = protobuf::Make<StatCount>();
    counter->statId = protobuf::NameOf(type);
    counter->count = amount;
    core.stats.Put(counter->statId, counter);
}

}  // namespace

LOOK_SAMPLE(Awards, "UI/Achievement/AchievementPopup", [](GlobalContext& context, const std::string&) {
    PlayerCoreTO& core = *context.player->coreInfo;
    auto progress = protobuf::Make<AchievementSetProgress>();
    progress->achievementSetId = "Merge";
    progress->completedAchievements = 2;
    context.player->gameData->achievementSetProgress.Put("Merge", progress);
    CountSomething(core, StatType::Build, 37);
    CountSomething(core, StatType::CompleteDestination, 3);
    CountSomething(core, StatType::Merge, 1840);
    context.rootUI->Open<AchievementPopup>();
})
LOOK_SAMPLE(Survey, "UI/SurveyDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<SurveyDialog>(); })

namespace {

void ComeForTheThirdTime(GlobalContext& context) {
    PlayerCoreTO& core = *context.player->coreInfo;
    core.loginContinuousDays = core.loginDays = 3;
    core.nextLoginTime = context.serverTime->NowMs() + 40'000'000;
    context.dailyRewardService->InitRewards(false, *context.player);
}

}  // namespace

LOOK_SAMPLE(DailyReward, "UI/DailyReward/DailyRewardDialog", [](GlobalContext& context, const std::string&) {
    ComeForTheThirdTime(context);
    context.rootUI->Open<DailyRewardDialog>(true);
})
LOOK_SAMPLE(Present, "UI/GenericMetaGameRewardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<GenericMetaGameRewardDialog>(3, Action());
})
