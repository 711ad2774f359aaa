// The player's own face, name and coins.
#pragma once

#include "engine/template/Fields.h"
#include "schema/player.h"

class GlobalContext;

class LocalPlayerDisplay final : public Component {
    UI_COMPONENT(LocalPlayerDisplay, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(PlayerTO& localPlayer);

private:
    Optional<Image> profileImage;
    Optional<Text> playerNameText, playerCurrencyAmountText;

    Ref<GlobalContext> globalContext;
    RoutineHandle showing;  // the picture from the social network, once it has come
};
