// Requests with fixed arguments: the log has the answers. They go to whoever plays the server's part.
#include "app/GameLogger.h"
#include "app/ServerTime.h"
#include "config/GameConfig.h"
#include "devtools/console/DebugConsole.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/Commands.h"
#include "schema/board_requests.h"
#include "schema/config.h"
#include "schema/event_audits.h"
#include "schema/event_requests.h"
#include "schema/items.h"
#include "schema/mini_game_requests.h"
#include "schema/model_types.h"
#include "schema/request_types.h"
#include "schema/tribe.h"
#include "schema/tribe_requests.h"
#include "schema/tribes.h"

namespace {

template <class Message>
void LogAnswer(const Message& response) {
    GameLogger::Debug(protobuf::ToJson(response));
}
template <class Command, class Resp>
void Ask(DebugConsole& console, const std::shared_ptr<Command>& command, Callback<const Resp&> then) {
    command->onResponse = {&console, [then](const Shared<Resp>& response) {
                               LogAnswer(*response);
                               then(*response);
                           }};
    console.Context().gameRpcService->ExecuteCmd(command);
}
template <class Req, class Resp, GameRequestType Type>
void Ask(DebugConsole& console, const std::shared_ptr<GameServiceCommand<Req, Resp, Type>>& command) {
    Ask(console, command, Callback<const Resp&>());
}

// ---- Tribes

void Install(GlobalContext& context, const Shared<TribeTO>& tribe) {
    if (!tribe) return;
    context.player->coreInfo->playerTribeInfo.Ensure().UpdateTribe(*tribe);
    context.player->tribeInfos.Put(tribe->tribeId, tribe);
}

void RpcTribeCreate(DebugConsole& console, const std::string& tribeName) {
    GlobalContext& context = console.Context();
    const CurrencyAmount& cost = *context.Config().root->tribeConfig->createCost;
    const auto command = std::make_shared<CreateTribeCommand>();
    if (!PayFor(context, *command, cost.currencyTemplateId, cost.amount)) {  // the log shows how the server refuses
        AuditedCurrencies(context.player->coreInfo->currencies).Tell(command->request);
    }
    command->request.tribeName = tribeName;
    command->request.tribeSlogan = tribeName + "_slogan";
    command->request.tribeIcon = "icon";
    command->request.tribeVisibilityType = TribeVisibilityType::Open;
    command->request.minStarToJoin = 10;
    const auto answered = [&context](const RespCreateTribe& response) {
        LogAnswer(response);
        if (response.status == CreateTribeStatus::NoError) Install(context, response.tribeTO);
    };
    AskServer(context, command, {&context, answered}, {});
}

void JoinFirstTribe(DebugConsole& console) {
    GlobalContext& context = console.Context();
    if (console.Player().tribeInfos.empty()) return console.Refuse("no tribe is known yet");
    const auto command = std::make_shared<JoinTribeCommand>();
    command->request.tribeId = (*console.Player().tribeInfos.begin()).tribeId;
    command->request.joinTribeType = JoinTribeType::JoinOpen;
    command->request.notificationId = "";
    Ask(console, command, Callback<const RespJoinTribe&>(&context, [&context](const RespJoinTribe& response) {
            if (response.status == JoinTribeStatus::NoError) Install(context, response.jointedTribeTO);
        }));
}

void SearchTribe(DebugConsole& console, const char* id, const char* name) {
    const auto command = std::make_shared<GetOrSearchTribesCommand>();
    command->request.tribeId = id;
    command->request.tribeName = name;
    Ask(console, command);
}

void SayToTribe(DebugConsole& console, const char* text) {
    const PlayerCoreTO& core = *std::as_const(console.Player()).coreInfo;
    if (!core.playerTribeInfo || core.playerTribeInfo->tribeId.empty()) return console.Refuse(DebugConsole::kNoTribe);
    const auto command = std::make_shared<TribeSendChatMessageCommand>();
    command->request.tribeId = core.playerTribeInfo->tribeId;
    TribeChatTO& chat = command->request.tribeChatInfo.Ensure();
    chat.tribeChatType = TribeChatType::Text;
    chat.text = text;
    chat.tribeChatId = "";
    chat.time = console.Context().serverTime->NowMs();
    chat.fromPlayerId = console.Player().playerId;
    Ask(console, command);
}

// ---- Events and mini games

// Two games are lost at once, each with a request of its own: a command belongs to one answer.
void TestLunarNewYear(DebugConsole& console) {
    constexpr const char* kEvent = "LunarNewYear";
    const auto command = std::make_shared<StartPickShufflePacketMetaGameCommand>();
    command->request.metaGameId = kEvent;
    command->request.useAlternativeCurrency = false;
    GlobalContext& context = console.Context();
    const auto answered = [&context](const RespStartPickShufflePacketMetaGame& response) {
        using Status = StartPickShufflePacketMetaGameStatus;
        if (response.status != Status::NoError && response.status != Status::GameStillInProgress) return;
        for (const int round : {4, 5}) {
            const auto change = std::make_shared<PlayPickShufflePacketMetaGameAuditChange>();
            change->audit.metaGameId = kEvent;
            change->audit.isLosingPick = true;
            change->audit.pickedPosition = 1;
            change->audit.pickedRound = round;
            context.gameRpcService->QueueAuditChange(change);
            context.gameRpcService->ExecuteCmd(std::make_shared<PollCommand>());
        }
    };
    Ask(console, command, Callback<const RespStartPickShufflePacketMetaGame&>(&context, answered));
}

// The events are the server's: unknown ones are left out of its answer.
void AskForEvents(DebugConsole& console, bool withProgress) {
    const auto command = std::make_shared<GetMetaInfosCommand>();
    for (const char* id : {"CandyHunt", "BigBalloonRace"}) command->request.metaGameIds.push_back(id);
    command->request.getProgress = withProgress;
    Ask(console, command);
}

constexpr const char* kMiniGame = "FruitMachine";
void PlayMiniGame(DebugConsole& console, bool hasWatchedAd) {
    const auto command = std::make_shared<PlayMiniGameCommand>();
    command->request.miniGameId = kMiniGame;
    command->request.hasWatchedAd = hasWatchedAd;
    Ask(console, command);
}

constexpr ConsoleEntry kRpcEntries[] = {
    {"RPC/TribeCreate1", [](DebugConsole& console) { RpcTribeCreate(console, "tribe1"); }},
    {"RPC/TribeCreate2", [](DebugConsole& console) { RpcTribeCreate(console, "tribe2"); }},
    {"RPC/TribeJoinFirstSug", JoinFirstTribe},
    {"RPC/TribeSearchId",
     [](DebugConsole& console) { SearchTribe(console, "00000000-0000-4000-8000-000000000001", ""); }},
    {"RPC/TribeSearchNameFull", [](DebugConsole& console) { SearchTribe(console, "", "tribe1"); }},
    {"RPC/TribeSearchNamePart", [](DebugConsole& console) { SearchTribe(console, "", "tri"); }},
    {"RPC/TribeSearchSug", [](DebugConsole& console) { SearchTribe(console, "", ""); }},
    {"RPC/TribeChatMsg1", [](DebugConsole& console) { SayToTribe(console, "Hello!"); }},
    {"RPC/TribeChatMsg2", [](DebugConsole& console) { SayToTribe(console, "Chinese 中文"); }},
    {"RPC/LunarNewYear", TestLunarNewYear},
    {"RPC/GetMetaInfosWithProgress", [](DebugConsole& console) { AskForEvents(console, true); }},
    {"RPC/GetMetaInfos", [](DebugConsole& console) { AskForEvents(console, false); }},
    {"RPC/RedeemMiniGameTopLeftPos",
     [](DebugConsole& console) {
         const auto command = std::make_shared<RedeemMiniGameTicketCommand>();
         command->request.itemPosition = protobuf::Make<Position>(0, 0);
         Ask(console, command);
     }},
    {"RPC/PlayMiniGameNotAds", [](DebugConsole& console) { PlayMiniGame(console, false); }},
    {"RPC/PlayMiniGameAds", [](DebugConsole& console) { PlayMiniGame(console, true); }},
    {"RPC/ClaimMiniGame",
     [](DebugConsole& console) {
         const auto command = std::make_shared<ClaimMiniGameReward>();
         command->request.miniGameId = kMiniGame;
         Ask(console, command);
     }},
    {"RPC/PackRewardItemsToCrate",
     [](DebugConsole& console) { Ask(console, std::make_shared<PackRewardItemsToCrateCommand>()); }},
};

}  // namespace

void AddRpcTestEntries(DebugConsole& console) {
    console.Add(kRpcEntries);
}
