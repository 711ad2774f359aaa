#pragma once

#include <map>

#include "app/GameReloader.h"

class ConfirmationPopup;
class GlobalContext;
class LoadingScreen;

class GameRestart final : public GameReloader {
public:
    explicit GameRestart(GlobalContext& context) : globalContext(context) {}

    void ReloadGame(const std::optional<std::string>& message, const ReloadCause& cause) override;
    void UnderMaintenance() override;
    void ForceUpgrade(const VersionInfoTO& version) override;
    bool IsAsking() const override { return reloading || displayingUnderMaintenance || displayingUpgrade; }
    void ReLoginGame() override;
    void ReShowLoginPage() override;
    void EraseGame() override;
    void TriggerReloadGameAndFbLogin() override;

    void TellOutOfStep(const std::string& changes) override;
    void TellClientTooOld() override;
    Action AwaitConfig(Callback<bool> reload) override;
    void AskToReconnect(const std::string& question, Action onConfirmed) override;
    bool IsAskingToReconnect() const override { return reconnecting != nullptr; }
    void ShowReconnecting(bool isReconnecting) override;
    void StopAskingToReconnect() override;

private:
    void TriggerReloadGame(bool closeAllDialogs);
    void CloseGame();
    void TellUnlessUnread(const std::string& message, Action whenRead);

    GlobalContext& globalContext;
    // Open and not answered yet
    Ref<ConfirmationPopup> reloading, displayingUnderMaintenance, displayingUpgrade, awaitingConfig, reconnecting;
    bool hasConfirmed = false;                             // that the game begins anew, the last time that it had to
    std::map<std::string, Ref<ConfirmationPopup>> unread;  // by what they say
    std::shared_ptr<LoadingScreen> whileReconnecting;
};
