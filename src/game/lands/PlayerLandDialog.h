// A land to look at: another player's, or one that the player has left complete.
//
//     rootUI->Open<PlayerLandDialog>(friendInfo, land);
#pragma once

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "schema/forward/lands.h"
#include "schema/profiles.h"
#include "ui/UIDialog.h"

class LandViewController;

class PlayerLandDialog final : public AnimatedDialog {
    UI_COMPONENT(PlayerLandDialog, AnimatedDialog)
public:
    static constexpr const char* kTemplate = "UI/Friends/PlayerLandDialog";

    void InitDependencies(GlobalContext& context) override;

    // As it stands now, or complete when the other player has gone on since.
    void Init(Shared<PlayerLandInfoTO> otherPlayer, const LandTemplate& land);
    void Init(const LandTemplate& land);  // complete

private:
    void ShowComplete(const LandTemplate& land, const std::string& playerId);

    Ref<LandViewController> landViewController;
    Ref<Text> landViewTitleText;
};
