// What the server's answers mean for the game, whatever was asked.
#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/SecureStorage.h"
#include "app/ServerTime.h"
#include "config/GameConfigHandler.h"
#include "engine/core/Join.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "net/AskServer.h"
#include "net/AuditChange.h"
#include "net/AuthTicketService.h"
#include "net/BackendRpcService.h"
#include "net/MoveBatch.h"
#include "net/NotificationRepository.h"
#include "net/UntoldAudits.h"
#include "schema/login_requests.h"
#include "schema/rpc.h"

using protobuf::MessageReader;

namespace {

enum ErrorCode { InvalidClientVersion = 40010, DeviceLoggedOut = 40013 };

}  // namespace

// The command that asked hears first: it adds what the answer brings, or has its price back. If an answer cannot be
// read, or a screen fails on it, only that command fails.
void BackendRpcService::OnResponse(const Command& command, const RpcResponse& response) {
    if (stop != Stop::None) return;
    NoteActivity();
    const auto survives = [&](auto step) {
        const std::string name = protobuf::NameOf(command->RpcType());
        try {
            step();
            return true;
        } catch (const protobuf::ParseError& error) {
            Log::Write(Log::Warning, "the answer to " + name + " cannot be read: " + error.what());
        } catch (const std::exception& error) {
            Log::Write(Log::Error, "the answer to " + name + " cannot be used: " + error.what());
        }
        return false;
    };
    Shared<RespHeaders> header = protobuf::Make<RespHeaders>();
    const bool isHeard = survives([&] {
        header = MessageReader::Read<RespHeaders>(response.rpcHeader);
        if (!response.error) OnAnswer(*command, *header, response);
    });
    if (response.error || !isHeard) {
        audits.Return(command->audits);
        survives([&] { command->Fail(response.error ? response.error->code : 0); });
    }
    if (!rpcService) return;  // the game begins anew
    survives([&] {
        if (response.error) {
            OnRequestFailure(response, *header);
        } else {
            ApplyHeader(*header);
        }
    });
}

// The server counts this answer as heard, too, and does not tell again what others have done.
void BackendRpcService::OnUnawaitedResponse(const RpcResponse& response) {
    if (stop == Stop::None) TakeNotifications(*MessageReader::Read<RespHeaders>(response.rpcHeader));
}

void BackendRpcService::OnAnswer(BackEndServiceCommand& command, const RespHeaders& header,
                                 const RpcResponse& response) {
    if (reconnecting) {  // the connection came back by itself while the player was asked
        ForgetReconnecting();
        OnReconnected();
    }
    reconnectAttempts = redirects = 0;
    // Setting the device's clock back makes the difference negative.
    const int64_t responseTimeMs = std::max(Time::DeviceUtcMs() - command.reqStartTime, int64_t{0});
    if (header.serverTime > 0) globalContext->serverTime->SetCurrentTime(header.serverTime, responseTimeMs);
    HandleAuditSequences(header);
    if (command.RpcType() == GameRequestType::Login) {
        BeginAs(*MessageReader::Read<RespLogin>(response.responseBody));
    }
    command.ReceivedResponseBodyPayload(response.responseBody);
}

void BackendRpcService::BeginAs(const RespLogin& login) {
    const std::string playerId = login.playerId.str();
    if (currentPlayerId == playerId) return;
    SaveAudits();  // the audits that wait are another player's
    audits.Clear();
    untold.clear();
    currentPlayerId = playerId;
    currentGuestId = login.guestUUID.str();
    UntoldAudits::Stored unheard = UntoldAudits::Load(playerId);
    const bool isKnown = currentGuestId.empty() || currentGuestId == unheard.guestId ||
                         currentGuestId == globalContext->secureStorage->GetGuestUserId();
    if (!isKnown) unheard = {};  // a new account, though an erased one had the same id
    for (const auto& change : unheard.audits) audits.Add(change, change->auditSeq);
    globalContext->auditSeq = unheard.nextSeq;
    assignedSeq = audits.FirstWaiting(unheard.nextSeq);
}

void BackendRpcService::ApplyHeader(RespHeaders& header) {
    if (header.player && globalContext->player) TakePlayerCopy(header, !header.unappliedChanges.empty());
    ShowUnappliedChanges(header, false);  // a login brings the record by itself
    if (globalContext->player) {
        for (const StatCount& stat : std::as_const(header.updatedStats)) {
            globalContext->player->coreInfo->stats.Put(stat.statId, stat.Clone());
        }
    }
    TakeNotifications(header);
    if (header.gameConfigInfo) OnConfigInfo(header.gameConfigInfo, {});
    if (header.localisationInfo) {
        globalContext->coroutineRepository->StartRoutine(
            globalContext->localisation->OnNewLocalisationReceived(header.localisationInfo));
    }
}

// Notifications change the player's record. During a login that is still the old one, so they have to wait.
void BackendRpcService::TakeNotifications(const RespHeaders& header) {
    for (size_t i = 0; i < header.notifications.size(); ++i) untold.push_back(header.notifications.At(i));
    TellNotifications();
}
// A fight hits the shields, coins and buildings that are there. Before the server hears that the game knows of a fight,
// it has done all that was asked earlier, such as moving the player to another land. So those answers come first here,
// too.
void BackendRpcService::TellNotifications() {
    if (silentMode) return;
    for (const auto& notification : std::exchange(untold, {})) {
        const ReceivedNotification& told = *notification;
        const bool isFight = told.attackNotificationTO || told.raidNotificationTO;
        if (isFight && IsAnswerDue(*globalContext)) {
            untold.push_back(notification);
        } else {
            globalContext->notificationRepository->OnReceived(notification);
        }
    }
}

// The server's copy of the record has all that was asked for so far, and replaces the client's. The board and the
// timers stay as the client has them, unless the server did not apply changes to them or has refused. So does all else,
// friends and mail too, when the player has done or asked for something since the request: the copy would undo it.
void BackendRpcService::TakePlayerCopy(RespHeaders& header, bool isWhole) {
    if (!isWhole) {
        globalContext->moveBatch->SendMoveOrGenerateMergeItemsAudit();  // moves count as well
        if (audits.NumberWaiting() > 0 || rpcService->HasUrgent()) return;
    }
    PlayerTO& player = *globalContext->player;
    const Shared<PlayerCoreTO> coreInfo = player.coreInfo;
    const Shared<PlayerGameDataTO> gameData = player.gameData;
    Shared<PlayerCoreTO>& core = header.player->coreInfo;
    if (core && !core->landProgress) core = {};  // every screen asks for the land
    player.SetNonNullPlayerElements(*header.player);
    if (!isWhole) player.gameData = gameData;
    // For players who have never changed their settings the copy may have none.
    if (!player.gameData->playerSettings) player.gameData->playerSettings = gameData->playerSettings;
    // The copy does not yet include the prices and cards of requests that still wait.
    for (const Command& unheard : rpcService->Waiting()) {
        if (player.coreInfo == coreInfo) break;
        if (!TakePrice(*globalContext, unheard->price)) unheard->price = {};
        globalContext->playerCurrencyService->TopUpCurrency(player.coreInfo->lessUsedCurrencies, unheard->cards);
    }
    std::string cause;
    Log::OnFailure().Add({this, [&cause](const std::string& failure) { cause = failure; }});
    const bool isRefreshed = globalContext->onRecordReplaced(player.gameData != gameData);
    Log::OnFailure().RemoveAllOf(this);
    if (!isRefreshed) {
        GameLogger::Error(GameLogger::GeneralError, "Failed to fully refresh game for out of sync.");
        globalContext->LogOnLoggly("RefreshOutOfSync", "Failed to fully refresh game for out of sync due to: " + cause);
    }
}

void BackendRpcService::ShowUnappliedChanges(const RespHeaders& header, bool isRefusal) const {
    if (header.unappliedChanges.empty()) return;
    globalContext->localPlayerDataStore->ForgetUnseen();
    std::vector<std::string> names, translated;
    for (const auto& name : header.unappliedChanges) {
        names.emplace_back(name);
        std::string text;
        const bool isKnown = globalContext->localisation->TryGetTranslation("OutOfSync_ChangesPrefix_" + name, text);
        if (isKnown && !text.empty()) translated.push_back(text);
    }
    if (translated.empty()) {  // they have names that only a later version can translate
        translated.push_back(globalContext->localisation->GetTranslation("OutOfSync_ChangesPrefix_Other"));
    }
    GameLogger::Debug("unappliedChanges " + std::to_string(names.size()) + ": " + Join(names));
    if (globalContext->analyticsHelper && !isRefusal) globalContext->analyticsHelper->LogOutOfSyncEvent(Join(names));
    if (globalContext->gameReloader) globalContext->gameReloader->TellOutOfStep(Join(translated));
}

void BackendRpcService::OnConfigInfo(const Shared<ConfigInfo>& configInfo, Action onNewConfigUpgraded) const {
    globalContext->coroutineRepository->StartRoutine(
        globalContext->gameConfigHandler->OnNewConfigReceived(configInfo, std::move(onNewConfigUpgraded)));
}

// ---- Refusals

void BackendRpcService::OnRequestFailure(const RpcResponse& response, RespHeaders& header) {
    const RpcError& error = *response.error;
    const auto cause = static_cast<GameRequestType>(response.requestType);
    const LocalisationRepository& texts = *globalContext->localisation;
    if (globalContext->IsProduction()) {
        GameLogger::Error(error.code, "OnRequestFailure: " + error.message);
    } else {
        GameLogger::Warn("OnRequestFailure " + error.message + " (" + std::to_string(error.code) + ")");
    }
    if (error.code == InvalidClientVersion) {
        Disconnect();
        return globalContext->gameReloader->TellClientTooOld();
    }
    if (header.player && globalContext->player) TakePlayerCopy(header, true);
    ShowUnappliedChanges(header, true);
    if (header.gameConfigInfo) ReloadWithNewConfig(header.gameConfigInfo, cause);
    if (!error.reload) return;
    GameLogger::Warn("reloading the game");
    std::string message = error.message.str();
    if (message.empty()) message = texts.GetTranslation("Error_ReloadPrefix") + std::to_string(error.code);
    if (error.code == DeviceLoggedOut) {
        message = texts.GetTranslation("Error_DeviceLoggedOut");
        globalContext->ticketService->ticket.clear();  // the next login would be refused for it, too
    }
    SetGameReloadRequired(
        message,
        {.causedByRequest = cause, .lastRequestSent = lastRequestSent, .isLoggedOut = error.code == DeviceLoggedOut});
}

// For a request that was refused because the server has another configuration: the player waits until it is here.
void BackendRpcService::ReloadWithNewConfig(const Shared<ConfigInfo>& configInfo, GameRequestType cause) {
    const ContentVersion announced(configInfo->version);
    if (announced.num == globalContext->gameConfigHandler->GetVersion().num) return;
    const Callback<bool> reload(this, [this, cause, announced](bool closeAllDialogs) {
        // Without the new configuration the next login is refused as well: the player says when to try again.
        std::optional<std::string> message;
        if (globalContext->gameConfigHandler->GetVersion().num != announced.num) {
            message = globalContext->localisation->GetTranslation("Disconnected_Message");
        }
        SetGameReloadRequired(
            message,
            {.causedByRequest = cause, .lastRequestSent = lastRequestSent, .closeAllDialogs = closeAllDialogs});
    });
    if (const Action hasCome = globalContext->gameReloader->AwaitConfig(reload)) OnConfigInfo(configInfo, hasCome);
}
