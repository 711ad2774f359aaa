// The player's own face, name and coins.
#pragma once

#include "engine/template/Fields.h"
#include "schema/player.h"
#include "ui/ContextUser.h"

class LocalPlayerDisplay final : public Component, public ContextUser {
    UI_COMPONENT(LocalPlayerDisplay, Component)
public:
    void Init(PlayerTO& localPlayer);

private:
    Optional<Image> profileImage;
    Optional<Text> playerNameText, playerCurrencyAmountText;

    RoutineHandle showing;  // the picture from the social network, once it has come
};
