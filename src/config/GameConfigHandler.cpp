#include "config/GameConfigHandler.h"

#include "codec/Codec.h"
#include "engine/device/Device.h"
#include "engine/scene/Scene.h"

GameConfigHandler::GameConfigHandler() {
    const auto bytes = Resources::Read("config.bytes");
    if (!bytes) throw FatalError("this build has no configuration");
    try {
        OnConfigLoaded(protobuf::MessageReader::Read<GameConfig>(*bytes));
    } catch (const protobuf::ParseError& error) {
        throw FatalError(std::string("this build's configuration cannot be read: ") + error.what());
    }
    if (!config) throw FatalError("this build's configuration has no root settings");
}

void GameConfigHandler::OnConfigLoaded(Shared<GameConfig> newConfig) {
    if (!newConfig->root) return;
    config = newConfig.get();
    documents.push_back(std::move(newConfig));
}
