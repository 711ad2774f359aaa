// A player as every screen shows one: face, name, balances, peace shield. The theme's `portrait` is the picture's
// frame.
//
//     playerDisplay->InitDependencies(context);
//     playerDisplay->Init(*target, {.clampAtMaxRaidCurrencyAmount = true});
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/profiles.h"
#include "ui/ContextUser.h"

class CurrencyDisplayType;

struct PlayerDisplayOptions {
    bool clampAtMaxRaidCurrencyAmount = false;  // what a raid on them may be worth
    bool showPeaceShieldStatus = false;
    Callback<const std::string&> onClicked = {};  // with the player's id
};

class FacebookPlayerDisplay : public Component, public ContextUser {
    UI_COMPONENT(FacebookPlayerDisplay, Component)
public:
    void Init(const PlayerLandInfoTO& player, PlayerDisplayOptions options = {});
    const std::string& id() const { return playerId; }

private:
    int64_t CoinsOf(const PlayerLandInfoTO& player, bool clampAtMaxRaidCurrencyAmount) const;

    Ref<Image> profileImage;
    Optional<Text> playerNameText, playerCurrencyAmountText;
    Optional<Object> peaceShieldObject;
    Optional<CustomButton> button;
    std::vector<Optional<CurrencyDisplayType>> currencyDisplays;  // what they have, by its kind

    std::string playerId;
    RoutineHandle showing;  // the picture, once it has come
};
