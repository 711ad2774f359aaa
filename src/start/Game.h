// The first scene's own component: makes the service context, binds the scene to it and opens the login dialog.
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

private:
    Ref<RootUI> rootUI;
    Ref<MusicPlayer> musicPlayer;
    Ref<ParticleCurrencyAnimator> particleAnimator;
    Ref<Object> canvas;

    Routine Init_Routine();
    void OnStorageTrouble(const DeviceError& error);  // nothing that the player does is kept

    Ref<GlobalContext> globalContext;
    Ref<ConfirmationPopup> storageNotice;
};
