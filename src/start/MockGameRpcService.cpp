#include "start/MockGameRpcService.h"

#include "app/GameLogger.h"
#include "app/GameReloader.h"
#include "app/GlobalContext.h"
#include "app/ServerTime.h"
#include "engine/device/DeviceFiles.h"
#include "engine/device/Log.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "engine/template/Fields.h"
#include "engine/ui/Keyboard.h"
#include "game/board/items/MergeItemService.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "net/AuditChange.h"
#include "net/BackEndServiceCommand.h"
#include "net/NotificationRepository.h"
#include "offline/Audits.h"
#include "offline/Logins.h"
#include "offline/Replies.h"
#include "offline/SpinAnswers.h"
#include "offline/Tournaments.h"
#include "offline/Unanswered.h"
#include "schema/device_files.h"
#include "schema/model_types.h"

UI_TEMPLATE(MockGameRpcService)

OfflineGame MockGameRpcService::Game() {
    return {globalContext->Config(), *globalContext->player, memory, globalContext->serverTime->NowMs()};
}

void MockGameRpcService::ExecuteCmd(Command command, bool) {
    needsSaving = true;
    std::optional<std::string> bytes;
    OfflineGame game = Game();
    try {
        if (!trouble.refuses) bytes = AnswerRequest(command->RpcType(), command->BuildRequestBody(), game);
        if (bytes && command->RpcType() == GameRequestType::Spin) {
            Log::Write(Log::Info, "Mock SlotCommand Result: " + memory.Of<SpinState>().shown);
        }
        if (!bytes && !trouble.refuses) {
            Log::Write(Log::Error, "the offline server has no answer to " + protobuf::NameOf(command->RpcType()));
        }
    } catch (const RequestRefused& refusal) {
        Log::Write(Log::Info, "the offline server refuses " + protobuf::NameOf(command->RpcType()) + ": " +
                                  std::string(refusal.what()));
    } catch (const std::exception& error) {
        Log::Write(Log::Error, "the offline server's answer to " + protobuf::NameOf(command->RpcType()) +
                                   " failed: " + std::string(error.what()));
    }
    if (!bytes) game.owed.clear();
    if (!bytes || !game.isPaid) game.Owe(command->price);  // as the client does when it hears of the refusal
    owed.push_back(std::move(game.owed));
    StartRoutine(Respond(command, std::move(bytes), std::prev(owed.end())));
}

// The answer comes however late: a real connection, too, asks again until it has it.
Routine MockGameRpcService::Respond(Command command, std::optional<std::string> bytes, OwedReplies::iterator reply) {
    const auto speaks = [this] { return !trouble.isSilent; };
    co_await Until(std::ref(speaks));
    if (bytes) {
        co_await Wait{trouble.responseSeconds};
    } else {
        co_await NextFrame{};
    }
    // After an absence, answers still arrive while the player is asked to log in again. Only a chest waits for that
    // login, which brings it unopened: it must not open behind the question.
    const bool isChest = command->RpcType() == GameRequestType::OpenChest;
    const auto isSeen = [this, isChest] { return !isLeft || (!isChest && globalContext->gameReloader->IsAsking()); };
    co_await Until(std::ref(isSeen));
    needsSaving = true;
    owed.erase(reply);
    if (bytes) {
        command->ReceivedResponseBodyPayload(*bytes);
    } else {
        command->Fail();
    }
}

void MockGameRpcService::QueueAuditChange(std::shared_ptr<IAuditChange> change) {
    change->auditSeq = globalContext->auditSeq++;
    globalContext->player->coreInfo->auditSeq = globalContext->auditSeq;  // the server would expect this one next
    OfflineGame game = Game();
    TakeAudit(change->AuditType(), *change->GetRequestBody(), game);
    for (const protobuf::Str& id : game.answered) globalContext->notificationRepository->HearAgainAfterLogin(id.str());
    const int64_t merges = globalContext->getLocalMergeAmount();
    game.Count(StatType::Merge, merges - PlayerService::GetStatAmount(StatType::Merge, game.player));
    needsSaving = true;  // the record has the change already
}

// Others act by themselves once the player is through the first lessons. While somebody writes, the N key belongs to
// the text.
void MockGameRpcService::OnFrame(float seconds) {
    constexpr double kIntervalSeconds = 120;
    GoOnFrom(latestTimeMs, latestDeviceMs);
    // A player who comes back after hours is asked to log in again, and goes on from what was saved before.
    isLeft = isLeft || globalContext->gameReloader->IsAsking();
    if (!globalContext->player || isLeft) return;
    OfflineGame game = Game();
    for (const Shared<SentNotification>& reply : TakeDueNotifications(game)) Deliver([&] { return reply; });
    const bool isCalled = globalContext->IsEnableDebugConsole() && Keyboard::WentDown(Key('N'));
    if (isCalled) notificationTime = randomNotificationInterval;
    if (!isCalled && !othersActByThemselves) return;
    if (!PlayerService::HasCompletedInitialTutorial(*globalContext->player, globalContext->Config())) return;
    notificationTime += seconds * Calm::Pace();  // nobody robs who has left the game open and gone for lunch
    if (notificationTime <= randomNotificationInterval) return;
    notificationTime = 0;
    const bool isFirst = std::exchange(randomNotificationInterval, kIntervalSeconds) != kIntervalSeconds;
    const bool knowsFights = KnowsFights(game);
    SentNotificationType type = RandomNotificationType();
    // Nobody is robbed in the moment they come aboard, nor before the first turns have shown what fights are.
    while ((isFirst || !knowsFights) && (type == SentNotificationType::Attack || type == SentNotificationType::Raid)) {
        type = RandomNotificationType();
    }
    const auto isUnlocked = type == SentNotificationType::FriendMessage ? PlayerHelper::IsFriendsUnlocked
                            : type == SentNotificationType::SocialGift  ? PlayerHelper::IsSocialGiftsUnlocked
                                                                        : PlayerHelper::IsSlotMachineUnlocked;
    const bool isKnown = isUnlocked(*globalContext->Player().coreInfo, globalContext->Config());
    if (isKnown) CreateNotification(type);  // else the player could neither answer nor strike back
}

bool MockGameRpcService::Deliver(const std::function<Shared<SentNotification>()>& generate) {
    try {
        const Shared<SentNotification> notification = generate();
        if (!notification) return false;
        OfflineGame game = Game();
        KeepUntilAnswered(game, notification);
        needsSaving = true;
        globalContext->notificationRepository->OnReceived(notification);
        return true;
    } catch (const std::exception& error) {
        Log::Write(Log::Warning, std::string("no notification could be made: ") + error.what());
        return false;
    }
}

bool MockGameRpcService::CreateWishTreeProgressUpdateNotification(int64_t points) {
    const bool isTold = Tell(GenerateWishTreeNotification, points);
    if (!isTold) {
        GameLogger::Error(GameLogger::GeneralError, "Failed to make wish tree notification, are we in a tribe?");
    }
    return isTold;
}

void MockGameRpcService::QueueMockSpinResult(std::string_view slotWeightingId) {
    ForceSpinResult(memory.Of<SpinState>(), slotWeightingId);
}

std::string MockGameRpcService::PlayerFile() {
    return DeviceFiles::Folder() + "/mockplayer.bytes";
}

std::string MockGameRpcService::MemoryFile() {
    return DeviceFiles::Folder() + "/mockmessages.bytes";
}
void MockGameRpcService::Remember(int64_t savedMs) {
    try {
        memory.Restore(DeviceFiles::Read(MemoryFile()).value_or(""));
    } catch (const std::exception& error) {
        Log::Write(Log::Warning, std::string("what others have sent cannot be read: ") + error.what());
    }
    GoOnFrom(savedMs, memory.Of<LastingServerMemory>().deviceMs);
}
// A device's clock that is behind still tells how much time has passed; more than a year means that it was set.
void MockGameRpcService::GoOnFrom(int64_t timeMs, int64_t deviceMs) {
    constexpr int64_t kLongestAbsence = 365 * DayMS;
    latestDeviceMs = Time::DeviceUtcMs();
    const int64_t passedMs = latestDeviceMs - deviceMs;
    const bool isCounted = latestDeviceMs < timeMs && passedMs > 0 && passedMs < kLongestAbsence;
    globalContext->serverTime->GoOnFrom(timeMs + (isCounted ? passedMs : 0));
    latestTimeMs = globalContext->serverTime->NowMs();
}
void MockGameRpcService::TellUnanswered() {
    OfflineGame game = Game();
    for (const Shared<SentNotification>& notification : ::TellUnanswered(game)) {
        globalContext->notificationRepository->OnReceived(notification);
    }
}

void MockGameRpcService::ErasePlayer(GlobalContext& context) {
    if (auto* running = dynamic_cast<MockGameRpcService*>(context.gameRpcService.get())) running->isLeft = true;
    for (const std::string& file : {PlayerFile(), MemoryFile()}) DeviceFiles::Delete(file);
}

// The board collects its moves to spare a distant server. This one takes them in every frame, so that the file has
// them.
void MockGameRpcService::OnLateFrame(float seconds) {
    constexpr double kSecondsBetweenSaves = 3;  // of what comes with no action, such as the prizes of a past event
    globalContext->mergeItemService->SendMoveOrGenerateMergeItemsAudit();
    sinceSave += seconds;
    if (needsSaving || (sinceSave > kSecondsBetweenSaves && Calm::Pace() > 0)) SaveMockPlayer();
}

void MockGameRpcService::SaveMockPlayer() {
    if (!globalContext->player || isLeft) return;
    needsSaving = false;
    sinceSave = 0;
    // Noted at each save, so that the points of the last game count for a player who leaves before the next request.
    OfflineGame game = Game();
    NoteTournaments(game);
    Shared<PlayerTO> saved = globalContext->player->Clone();
    for (const auto& changes : owed) {
        for (const RecordChange& change : changes) change(*saved);
    }
    const int64_t nowMs = saved->coreInfo->lastActiveTime = globalContext->serverTime->NowMs();
    memory.Of<LastingServerMemory>().deviceMs = Time::DeviceUtcMs();
    OfflineGame stored{globalContext->Config(), *saved, memory, nowMs};
    NoteTournaments(stored);  // the same with what is owed
    DeviceFiles::WriteSoon({{PlayerFile(), protobuf::MessageWriter::ToBytes(*saved)}, {MemoryFile(), memory.Store()}});
}
