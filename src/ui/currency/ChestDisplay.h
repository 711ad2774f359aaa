// Chests that are a reward: the picture, how many there are, and the name.
//
//     chestDisplays: chestDisplay        # the theme's part, as large as a `rewardDisplay`
//
//     display->InitDependencies(*globalContext);
//     display->Init("gold", 2, false);
#pragma once

#include <string_view>

#include "engine/template/Fields.h"
#include "schema/forward/chests.h"
#include "ui/ContextUser.h"

class ChestDisplay final : public Component, public ContextUser {
    UI_COMPONENT(ChestDisplay, Component)
public:
    // The amounts 0 and 1 are written only with showSingleAmount.
    void Init(std::string_view chestId, int64_t amount, bool showSingleAmount);
    void Init(const ChestTemplate& chest, int64_t amount, bool showSingleAmount);

private:
    Optional<Image> chestImage;
    Optional<Text> amountText, chestNameText;
};
