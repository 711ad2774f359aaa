#include "game/lands/LandViewController.h"

#include "app/AudioService.h"
#include "app/Pools.h"
#include "app/ServerTime.h"
#include "engine/device/Log.h"
#include "game/lands/FixOfferPopup.h"
#include "ui/PopUpDialog.h"
#include "ui/RootUI.h"

UI_TEMPLATE(LandViewController, landViewParent, attackHitAudioClip, petAttackHitAudioClip,
            showTargetIconsBehindTargetFX, minLandViewWidthPercentage)

void LandViewController::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    periodicRefresh = true;
}

void LandViewController::RefreshLandView(Shared<LandProgressTO> progress, const std::string& playerId,
                                         bool forceRefresh) {
    const ShownLand land(*globalContext, std::move(progress), playerId);
    const bool isSameLand = landTemplate && land.Template() && landTemplate->id == land.Land().id;
    if (landView && isSameLand && !forceRefresh && landView->Shown().OwnerPlayerId() == playerId) return;
    if (!landView || !isSameLand) {
        if (landView) landView->object->Destroy();
        landTemplate = land.Template();
        const Object* prefab =
            land.Template() ? globalContext->prefabPool->LoadPrefab("Lands/" + land.Land().prefab) : nullptr;
        landView = prefab && prefab->Get<LandView>() ? Instantiate<LandView>(*prefab, landViewParent.get()) : nullptr;
        if (auto* offer = globalContext->rootUI->GetPopup<FixOfferPopup>()) offer->Close();  // of the other land
        if (!landView) {
            return Log::Write(Log::Warning, "no picture of land " + std::to_string(LandTemplateNumber()));
        }
    }
    landView->Init(land, showTargetIconsBehindTargetFX);
    if (!landView->ResizesToFitMinWidth()) return landViewParent->SetScale(1);
    const Vec2 room = object->Size();
    landViewParent->SetScale(std::min(1.f, room.x / room.y / minLandViewWidthPercentage));
}

void LandViewController::ReceiveAttack(const std::string& landFeatureId, bool attackByPet) {
    AudioService::Instance().PlaySoundEffect(attackByPet ? petAttackHitAudioClip : attackHitAudioClip);
    if (landView) landView->ReceiveAttack(landFeatureId);
}

// ---- The player's own land follows the record

void LandViewController::OnFrame(float) {
    if (!periodicRefresh) return;
    const int64_t now = globalContext->serverTime->NowMs();
    if (now - lastCheckTime < kMsBetweenChecks) return;
    lastCheckTime = now;
    if (!landView || !landView->Shown().IsOwn() || landView->IsUpgrading() || !DiffersFromRecord()) return;
    const PlayerTO& player = *globalContext->player;
    RefreshLandView(globalContext->player->coreInfo->landProgress, player.playerId.str(), true);
    onFollowedRecord();
}

bool LandViewController::DiffersFromRecord() const {
    const LandProgressTO& record = *globalContext->Player().coreInfo->landProgress;
    return std::any_of(
        record.featureProgress.begin(), record.featureProgress.end(), [&](const LandFeatureProgressTO& progress) {
            const LandFeatureTemplate* feature = landTemplate->GetLandFeatureByOrder(progress.featureOrderNumber);
            const LandFeatureView* view = feature ? landView->GetLandFeatureView(feature->id) : nullptr;
            if (!view) return false;
            const bool isRuin = progress.destroyed && progress.levelNumber >= 0;
            return view->ShowsDestroyedState() != isRuin || view->CurrentLevelNumber() != progress.levelNumber;
        });
}
