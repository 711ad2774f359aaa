// The first scene's own component: makes the service context, binds the scene to it and opens the login dialog. When
// the player leaves, it writes what this device must remember; who comes back after a long time starts from the login.
#pragma once

#include "engine/template/Fields.h"

class ConfirmationPopup;
class GlobalContext;
struct DeviceError;
class MusicPlayer;
class ParticleCurrencyAnimator;
class RootUI;

class Game : public Component {
    UI_COMPONENT(Game, Component)
public:
    GlobalContext& Context() const { return *globalContext; }

    static Game* Start(Object& scene);  // from the template "UI/FirstScene"

protected:
    void OnCreated() override;
    void OnStart() override;
    void OnFrame(float) override;
    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override;

private:
    Ref<RootUI> rootUI;
    Ref<MusicPlayer> musicPlayer;
    Ref<ParticleCurrencyAnimator> particleAnimator;

    void StartMeasuring();
    void OnConversionData(const std::string& json);  // which link has brought the player, at any time
    Routine Init_Routine();
    void ListenToNotifications();
    void SaveExitFile();
    void ReloadAfterAbsence(int64_t absenceMs);
    void OnStorageTrouble(const DeviceError& error);  // nothing that the player does can be stored

    Ref<GlobalContext> globalContext;
    Ref<ConfirmationPopup> storageNotice;
    int64_t lastTouchTime = 0;  // by the device's clock
};
