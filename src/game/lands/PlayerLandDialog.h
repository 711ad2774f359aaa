// A land to look at: another player's, or one that the player has left complete.
//
//     rootUI->ShowDialogByDefault<PlayerLandDialog>("UI/Friends/PlayerLandDialog")->Init(friendInfo, land);
#pragma once

#include "app/GlobalContext.h"
#include "engine/template/Fields.h"
#include "schema/profiles.h"
#include "ui/UIDialog.h"

class CustomButton;
class LandViewController;
class Text;

class PlayerLandDialog final : public GameUIDialog {
    UI_COMPONENT(PlayerLandDialog, GameUIDialog)
public:
    std::string GetDialogID() const override { return "PlayerLandDialog"; }
    void InitDependencies(GlobalContext& context) override;

    // As it stands now, or complete when the other player has gone on since.
    void Init(Shared<PlayerLandInfoTO> otherPlayer, const LandTemplate& land);
    void InitCompleteLand(const LandTemplate& land);

private:
    void ShowComplete(const LandTemplate& land, const std::string& playerId);

    Ref<LandViewController> landViewController;
    Ref<Text> landViewTitleText;
    Ref<CustomButton> closeDialogButton;

    Ref<GlobalContext> globalContext;
};
