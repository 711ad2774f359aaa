// Plays the game server's part inside the client: answers each command after a second (src/offline/Answers.h) and keeps
// the player's record in a device file.
#pragma once

#include <vector>

#include "net/GameRpcService.h"
#include "offline/Answers.h"

// How the server behaves, so that screens can be tried with a bad one.
struct ServerTrouble {
    double responseSeconds = 1;
    bool refuses = false;   // every command fails
    bool isSilent = false;  // no command is ever answered
};

class MockGameRpcService : public GameRpcService {
    UI_COMPONENT(MockGameRpcService, GameRpcService)
public:
    void InitDependencies(GlobalContext& context) override;
    void ExecuteCmd(std::shared_ptr<BackEndServiceCommand> command, bool discardIfBusy = false) override;
    void QueueAuditChange(std::shared_ptr<IAuditChange> change) override;

    void QueueMockSpinResult(std::string_view slotWeightingId);

    void SaveSoon() { needsSaving = true; }  // after a change of the record that no command and no audit tells
    static std::string PlayerFile();

    ServerTrouble trouble;
    OfflineMemory memory;

protected:
    void OnLateFrame(float seconds) override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    using Command = std::shared_ptr<BackEndServiceCommand>;
    // What the server has decided and the client has yet to add to its record, as screens wait for their animations.
    struct OwedReply {
        std::weak_ptr<BackEndServiceCommand> command;
        bool delivered = false;
        std::vector<RecordChange> changes;
        bool IsSettled() const;
    };

    Routine Respond(Command command, std::optional<std::string> bytes, std::shared_ptr<OwedReply> reply);
    void SaveMockPlayer();

    Ref<GlobalContext> globalContext;
    std::vector<std::shared_ptr<OwedReply>> owed;
    // The record is written once a frame, after all of its steps: what belongs together is in the file together.
    bool needsSaving = false, saveFailed = false;
};
