// What a timed event does. Its template in the configuration only says how it is set.
#pragma once

#include "schema/events.h"

class GlobalContext;

class MetaGame {
public:
    virtual ~MetaGame() = default;
    virtual void ShowMetaGameDialog(const MetaGameTemplate& event, GlobalContext& context) const = 0;

    static const MetaGame& Of(const MetaGameTemplate& event);
    static bool Register(const protobuf::ClassInfo& type, const MetaGame& behaviour);
};

template <class T>
class MetaGameOf : public MetaGame {
public:
    void ShowMetaGameDialog(const MetaGameTemplate& event, GlobalContext& context) const final {
        Show(static_cast<const T&>(event), context);
    }
    virtual void Show(const T& event, GlobalContext& context) const = 0;
};

#define META_GAME(Template, Behaviour) \
    [[maybe_unused]] static const bool metaGame##Template = MetaGame::Register(Template::Info, *new Behaviour);
