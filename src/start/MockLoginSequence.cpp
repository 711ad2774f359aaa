#include "start/MockLoginSequence.h"

#include "app/GlobalContext.h"
#include "app/MusicPlayer.h"
#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "offline/MockGameRpcService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"

namespace {

Shared<PlayerTO> LoadPlayer() {
    const std::string file = MockGameRpcService::PlayerFile();
    if (const auto bytes = DeviceFiles::Read(file)) {
        try {
            return protobuf::MessageReader::Read<PlayerTO>(*bytes);
        } catch (const protobuf::ParseError& error) {
            Log::Write(Log::Warning, std::string("the saved player cannot be read: ") + error.what());
            DeviceFiles::SetAside(file);
        }
    }
    const auto newPlayer = Resources::Read("newplayer.bytes");
    if (!newPlayer) throw std::runtime_error("this build has no player to start with");
    return protobuf::MessageReader::Read<PlayerTO>(*newPlayer);
}

}  // namespace

void LoginOffline(GlobalContext& context) {
    context.StartGameService<MockGameRpcService>();
    context.SetPlayerAndInitComponents(LoadPlayer(), {});
    context.rootUI->ShowMainDialog();
    context.musicPlayer->PlayGameMusic();
    if (UIDialog* login = context.rootUI->GetDialog("LoginDialog")) {
        login->object->MoveToFront();  // fades out above the main screen
        login->Close();
    }
}
