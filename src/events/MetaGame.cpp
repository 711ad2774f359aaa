#include "events/MetaGame.h"

static auto& Behaviours() {
    static std::map<const protobuf::ClassInfo*, const MetaGame*> all;
    return all;
}
bool MetaGame::Register(const protobuf::ClassInfo& type, const MetaGame& behaviour) {
    return Behaviours().emplace(&type, &behaviour).second;
}
const MetaGame& MetaGame::Of(const MetaGameTemplate& event) {
    return *Behaviours().at(&event.GetClass());
}
