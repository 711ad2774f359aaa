#include "start/Game.h"

#include "app/GlobalContext.h"
#include "app/MusicPlayer.h"
#include "app/Pools.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/scene/Scene.h"
#include "engine/template/Templates.h"
#include "start/LoginDialog.h"
#include "ui/ConfirmationPopup.h"
#include "ui/RootUI.h"
#include "ui/currency/ParticleCurrencyAnimator.h"

UI_TEMPLATE(Game, rootUI, musicPlayer, particleAnimator, canvas)

Game* Game::Start(Object& scene) {
    const Object* first = Templates::Find("UI/FirstScene");
    if (!first) throw FatalError("this build has no first scene");
    return Instantiate<Game>(*first, &scene);
}

void Game::OnCreated() {
    protobuf::RegisterPolymorphicMessages();
    globalContext = object->Parent()->AddChild("GlobalContext")->Add<GlobalContext>();
}

void Game::OnStart() {
    globalContext->BindRootUI(rootUI);
    globalContext->BindMusicPlayer(musicPlayer);
    rootUI->InitDependencies(*globalContext);
    globalContext->BindCurrencyParticleAnimator(particleAnimator);
    particleAnimator->InitDependencies(*globalContext);
    DeviceFiles::OnTrouble().Add<&Game::OnStorageTrouble>(this);
    StartRoutine(Init_Routine());
}

void Game::OnStorageTrouble(const DeviceError& error) {
    if (storageNotice) return;  // not read yet
    storageNotice = rootUI->ShowLastingPopup<ConfirmationPopup>("UI/ConfirmationPopup");
    const std::string text = Templates::Translate(error.isDiskFull ? "Storage_Full" : "Storage_ReadOnly");
    if (storageNotice) storageNotice->InitOneButton(text, Templates::Translate("Standard_OK"), {});
}

Routine Game::Init_Routine() {
    co_await NextFrame{};
    const Object* prefab = globalContext->prefabPool->LoadPrefab("UI/LoginDialog");
    if (!prefab) throw std::runtime_error("no login dialog");
    auto* loginDialog = Instantiate<LoginDialog>(*prefab, canvas.get());
    loginDialog->InitDependencies(*globalContext);
    rootUI->BindDialog(*loginDialog);
    loginDialog->object->MoveToBack();  // later dialogs are drawn above it
    const Ref<LoginDialog> shown = loginDialog;
    co_await NextFrame{};
    globalContext->CacheAssets(shown, {});
}
