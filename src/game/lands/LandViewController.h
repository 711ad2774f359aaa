// Shows a land where a screen has room for it, and another one when it is asked to. The player's own land stays as the
// record has it, whatever changes that.
//
//     landViewController: LandViewController
//       landViewParent: box 1440x1920 at=center
//
//     landViewController->InitDependencies(context);
//     landViewController->RefreshLandView(target.landProgress, target.playerInfo->playerId.str());
//     if (LandView* view = landViewController->View()) ...       // none: the land has no picture
#pragma once

#include "engine/sound/Sounds.h"
#include "game/lands/LandView.h"
#include "ui/ContextUser.h"

class LandViewController final : public Component, public ContextUser {
    UI_COMPONENT(LandViewController, Component)
public:
    void InitDependencies(GlobalContext& context) override;
    // The same land of the same owner is only shown anew with `forceRefresh`.
    void RefreshLandView(Shared<LandProgressTO> progress, const std::string& playerId, bool forceRefresh = false);
    void ReceiveAttack(const std::string& landFeatureId, bool attackByPet);

    LandView* View() const { return landView.get(); }
    const LandTemplate* Land() const { return landTemplate.get(); }  // null: none was shown yet
    int LandTemplateNumber() const { return landTemplate ? std::as_const(landTemplate)->order : -1; }
    void SetPeriodicRefresh(bool on) { periodicRefresh = on; }

    Event<> onFollowedRecord;  // the own land has changed without anybody asking, and is shown anew

protected:
    void OnFrame(float seconds) override;

private:
    static constexpr int64_t kMsBetweenChecks = 3001;

    bool DiffersFromRecord() const;

    Ref<Object> landViewParent;
    Sound attackHitAudioClip, petAttackHitAudioClip;
    bool showTargetIconsBehindTargetFX = false;
    // On screens narrower than this part of their height, lands that say so are shown smaller.
    float minLandViewWidthPercentage = 0.525f;

    Shared<LandTemplate> landTemplate;
    Ref<LandView> landView;
    int64_t lastCheckTime = 0;  // server milliseconds
    bool periodicRefresh = false;
};
