// Plays the game server's part inside the client: answers each command after a second (src/offline/Answers.h), keeps
// the player's record in a device file, and tells of other players, whom it invents: every two minutes of play, or at a
// press of N.
#pragma once

#include <list>
#include <vector>

#include "app/GameRpcService.h"
#include "offline/Answers.h"
#include "offline/Notifications.h"
#include "schema/model_types.h"

// How the server behaves, so that screens can be tried with a bad one.
struct ServerTrouble {
    double responseSeconds = 1;
    bool refuses = false;   // every command fails
    bool isSilent = false;  // all answers wait until it speaks again
};

class MockGameRpcService : public GameRpcService {
    UI_COMPONENT(MockGameRpcService, GameRpcService)
public:
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy = false) override;
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;

    void QueueMockSpinResult(std::string_view slotWeightingId);

    // Another player does something, and whoever listens to that kind hears of it at once. False: nobody can do that
    // now.
    bool CreateRandomNotification() { return CreateNotification(RandomNotificationType()); }
    bool CreateNotification(SentNotificationType type) { return Tell(GenerateNotification, type); }
    bool Tell(const std::function<Shared<SentNotification>(OfflineGame&)>& make) {
        OfflineGame game = Game();
        return Deliver([&] { return make(game); });
    }
    bool SendSocialGiftNotification(bool isCard) { return Tell(GenerateSocialGiftNotification, isCard); }
    bool SendFriendMessageNotification(FriendMessageType type) { return Tell(GenerateFriendMessageNotification, type); }
    bool CreateRandomFriendChatMessage(bool cardMessage) { return Tell(GenerateFriendChatNotification, cardMessage); }
    bool SendTribeNotification(TribeMessageType type) { return Tell(GenerateTribeNotification, type); }
    bool CreateRandomTribeChatNotification(int64_t timeMs) { return Tell(GenerateTribeChatNotification, timeMs); }
    bool CreateWishTreeProgressUpdateNotification(int64_t points);
    bool SendNewTribeChatLottoHelpNotification() {
        return Tell(GenerateTribeHelpNotification, TribeChatType::LottoRequest);
    }
    bool SendNewTribeChatJigsawHelpNotification() {
        return Tell(GenerateTribeHelpNotification, TribeChatType::JigsawRequest);
    }

    void SaveSoon() { needsSaving = true; }           // after a change of the record that no command and no audit tells
    static void ErasePlayer(GlobalContext& context);  // and what still goes on is no longer saved
    static std::string PlayerFile();
    static std::string MemoryFile();  // beside it: the rest of what the server must know after a restart
    // At a login, before the first save: takes up what the server knew, and its time, which never goes back.
    void Remember(int64_t savedMs);
    // The server's time was `timeMs` when the device's clock said `deviceMs`, and goes on from there. Zeros: a new
    // game.
    void GoOnFrom(int64_t timeMs, int64_t deviceMs);
    void TellUnanswered();  // what others have sent before

    ServerTrouble trouble;
    // Off: other players only answer, and act when they are called.
    static inline bool othersActByThemselves = true;
    OfflineMemory memory;

protected:
    void OnFrame(float seconds) override;
    void OnLateFrame(float seconds) override;
    void OnApplicationPause(bool paused) override {
        if (paused) SaveMockPlayer();
    }
    void OnApplicationQuit() override { SaveMockPlayer(); }

private:
    using Command = std::shared_ptr<BackEndServiceCommand>;
    using OwedReplies = std::list<std::vector<RecordChange>>;

    Routine Respond(Command command, std::optional<std::string> bytes, OwedReplies::iterator reply);
    void SaveMockPlayer();
    OfflineGame Game();
    template <class Generate, class What>
    bool Tell(Generate generate, What what) {
        OfflineGame game = Game();
        return Deliver([&] { return generate(game, what); });
    }
    bool Deliver(const std::function<Shared<SentNotification>()>& generate);

    // Answers that the server has decided on and the client has yet to hear. The file has them already.
    OwedReplies owed;
    bool needsSaving = false;  // once a frame, after all of its steps: what belongs together is saved together
    bool isLeft = false;       // nothing is saved any more: the next login goes on from what was there
    double sinceSave = 0;      // seconds
    int64_t latestTimeMs = 0, latestDeviceMs = 0;
    double notificationTime = 0, randomNotificationInterval = 0;  // seconds
};
