#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "events/offers/LadderInfoPopup.h"
#include "events/offers/LadderMetaGameDialog.h"
#include "events/offers/PiggyBankMetaGamePopup.h"
#include "game/adpool/AdPoolPopup.h"
#include "model/AdPool.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/event_requests.h"
#include "schema/land_progress.h"

static const LadderMetaGameTemplate& SampleLadder(const GlobalContext& context) {
    return Known(MetaGameService::GetFirstMetaGameTemplateOfType<LadderMetaGameTemplate>(context.Config()));
}
LOOK_SAMPLE(Ladder, "UI/MetaGame/LadderMetaGameDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<LadderMetaGameDialog>(SampleLadder(context), Action());
})
LOOK_SAMPLE(LadderInfo, "UI/MetaGame/LadderInfoPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<LadderInfoPopup>(SampleLadder(context));
})

// With two of its three goals reached.
LOOK_SAMPLE(PiggyBank, "UI/MetaGame/PiggyBankMetaGamePopup", [](GlobalContext& context, const std::string& path) {
    const auto& bank =
        Known(MetaGameService::GetFirstMetaGameTemplateOfType<PiggyBankMetaGameTemplate>(context.Config()));
    protobuf::MessageList<ProgressiveMetaGameReward> saved;
    ProgressiveMetaGameReward& gain = saved.Add();
    gain.metaGameId = bank.id;
    gain.progressiveRewardGain = 210;
    MetaGameService::UpdateMetaGameProgressives(saved, *context.player, context.Config(), context.serverTime->NowMs());
    context.rootUI->OpenFrom<PiggyBankMetaGamePopup>(path, bank);
})

// Two treats wait, a third is on its way.
LOOK_SAMPLE(VideoTreats, AdPoolPopup::kTemplate, [](GlobalContext& context, const std::string&) {
    context.player->coreInfo->landProgress->landNumber = context.Config().root->newPlayerConfig->levelThatAdPoolUnlocks;
    AdPool::SetPoints(*context.player, context.Config(), 62);
    context.rootUI->Open<AdPoolPopup>();
})
