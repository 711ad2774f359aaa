// Popups of timed events.
#include "app/ServerTime.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "events/base/BaseMetaGamePopup.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/base/NextEventPopup.h"
#include "events/base/NextLevelMetaGameButton.h"
#include "events/base/WhatsNextPopup.h"
#include "events/collection/ChestRewardMetaGameDialog.h"
#include "events/minigames/MiniGameList.h"
#include "events/tournament/TournamentRewardDialog.h"
#include "model/MetaGameService.h"
#include "schema/config.h"
#include "schema/tournaments.h"

namespace {

const MetaGameTemplate& EventWithPopup(GlobalContext& context, std::string_view path) {
    for (const MetaGameTemplate& event : context.Config().metaGames) {
        if (path.ends_with("/" + event.dialogPrefabName)) return event;
    }
    throw std::logic_error("no event opens " + std::string(path));
}
void ShowPopupOfEvent(GlobalContext& context, const std::string& path) {
    ShowEventPopup(context, EventWithPopup(context, path), {});
}

// A tournament that runs, with the player on its board.
void ShowTournament(GlobalContext& context, const std::string&) {
    const auto running = MetaGameService::GetInProgressMetaGamesOfType<TournamentMetaGameTemplate>(
        *context.player, context.Config(), context.serverTime->NowMs());
    if (running.empty()) throw std::logic_error("no tournament runs");
    context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, running[0]->associatedCurrency, 37);
    MetaGameUI::Of(*running[0])->ShowMetaGameDialog(context, {});
}
void ShowTournamentResult(GlobalContext& context, const std::string& path) {
    TournamentRewardDialog::Result result{.metaGameId = "Raid", .position = 3, .minPositionForRewards = 20};
    result.rewards.Add(protobuf::Make<CurrencyAmount>("Premium", 20));
    result.rewards.Add(protobuf::Make<CurrencyAmount>("Spins", 60));
    context.rootUI->OpenFrom<TournamentRewardDialog>(path, result, Action());
}

void ShowWhatsNext(GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<WhatsNextPopup>(path, 12);
}

}  // namespace

LOOK_SAMPLE(Tournament, "UI/MetaGame/StandardTournamentMetaGamePopup", ShowTournament)
LOOK_SAMPLE(TournamentResult, "UI/MetaGame/TournamentRewardsDialog", ShowTournamentResult)
LOOK_SAMPLE(WhatsNextMiniGame, "UI/WhatsNext/WhatsNextMiniGamePopup", ShowWhatsNext)
LOOK_SAMPLE(WhatsNextTournament, "UI/WhatsNext/WhatsNextTournamentPopup", ShowWhatsNext)
LOOK_SAMPLE(MoreInChests, "UI/MetaGame/ChestRewardMetaGameDialog", [](GlobalContext& context, const std::string&) {
    const MetaGameTemplate& event = Known(context.Config().GetMetaGameById("CardsFlurry"));
    context.rootUI->Open<ChestRewardMetaGameDialog>(dynamic_cast<const ChestRewardsMetaGameTemplate&>(event));
})
LOOK_SAMPLE(NextEvent, "UI/WhatsNext/NextEventPopup", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<NextEventPopup>(Known(context.Config().GetMetaGameById("Candy")));
})
LOOK_SAMPLE(FutureEvent, "Samples/FutureEvent", [](GlobalContext& context, const std::string& path) {
    auto& button = *Instantiate<FutureMetaGameButton>(*Templates::Find(path), &context.rootUI->DialogLayer());
    button.Init(context, Known(context.Config().GetMetaGameById("TravelPass")), context.serverTime->NowMs(),
                ServerTimeExtensions::GetEndOfTodayMS(*context.serverTime));
})
LOOK_SAMPLE(WhatsNextWheel, "UI/WhatsNext/WhatsNextWheelPopup", ShowWhatsNext)
LOOK_SAMPLE(MiniGames, "UI/MiniGamesList/MiniGameListDialog",
            [](GlobalContext& context, const std::string&) { context.rootUI->Open<MiniGameListDialog>(); })
LOOK_SAMPLE(MiniGameTips, "UI/MiniGames/MiniGameTipsPopup", [](GlobalContext& context, const std::string& path) {
    context.rootUI->OpenFrom<MetaGameTipsPopup>(path, Known(context.Config().GetMetaGameById("DealOrNoDeal")));
})
LOOK_SAMPLE(Packets, "UI/MetaGame/LunarNewYear/LunarNewYearMetaGameDialog",
            [](GlobalContext& context, const std::string&) {
                const MetaGameTemplate& event = Known(context.Config().GetMetaGameById("LunarNewYear"));
                context.playerCurrencyService->TopUpCurrency(*context.player->coreInfo, "PickShufflePacketTicket", 3);
                MetaGameUI::Of(event)->ShowMetaGameDialog(context, {});
            })
LOOK_SAMPLE(PacketBoard, "UI/MetaGame/LunarNewYearTournamentMetaGamePopup",
            [](GlobalContext& context, const std::string&) {
                const MetaGameTemplate& event = Known(context.Config().GetMetaGameById("LunarNewYear"));
                MetaGameUI::Of(event)->ShowMetaGamePopup(context, {});
            })

[[maybe_unused]] static const bool samplePopups = [] {
    for (const char* popup :
         {"CandyMetaGamePopup", "BuildPointsMetaGamePopup", "LandFlurryMetaGamePopup", "LunarNewYearMetaGamePopup",
          "CardFlurryMetaGamePopup", "CardSetRewardMetaGamePopup", "ChestMetaGamePopup"}) {
        RegisterLookSample(std::string("UI/MetaGame/") + popup, ShowPopupOfEvent);
    }
    for (const char* tips : {"PickOrBankInfoPopup", "DealOrNoDealInfoPopup", "EasterBunnyInfoPopup", "BingoTipsPopup",
                             "BingoBallsTipsPopup", "TravelPassTipsPopup", "JigsawTipsPopup", "ScratchcardInfoPopup",
                             "FruitLotto/FruitLottoInfoPopup", "LunarNewYear/LunarNewYearTipsPopup"}) {
        RegisterLookSample(std::string("UI/MetaGame/") + tips, [](GlobalContext& context, const std::string& path) {
            context.rootUI->OpenFrom<MetaGameTipsPopup>(path);
        });
    }
    return true;
}();
