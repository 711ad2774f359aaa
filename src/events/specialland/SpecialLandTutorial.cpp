#include "app/ServerTime.h"
#include "model/MetaGameService.h"
#include "tutorial/TriggeredTutorialStage.h"

namespace {

// The first time that Pumpkin Night is on the map, on whichever land the player is.
class HalloweenEventTriggeredTutorialStage final : public UnlockedFeatureTriggeredTutorialStage {
public:
    using UnlockedFeatureTriggeredTutorialStage::UnlockedFeatureTriggeredTutorialStage;
    std::string tutorialFlag() const override { return "HalloweenEventUnlock"; }
    int32_t ShouldLaunchSources() const override {
        return UnlockedFeatureTriggeredTutorialStage::ShouldLaunchSources() | TutorialTriggerSources::MapOpened;
    }
    bool ShouldLaunch() const override {
        const GameConfig& config = globalContext.Config();
        const auto* event = MetaGameService::GetSpecialLandMetaGameTemplateWithId(config, "HalloweenEvent");
        return event &&
               MetaGameService::IsInProgress(*globalContext.player, config, *event, globalContext.serverTime->NowMs());
    }
    bool IsCompleted() const override { return TriggeredTutorialStage::IsCompleted(); }

protected:
    std::string messageKey1() const override { return "MetaGame_HalloweenUnlocked"; }
    int32_t featureUnlockLevel() const override { return 1; }
    std::string dialogPath() const override { return "UI/FeatureUnlockedDialogs/HalloweenUnlockedDialog"; }
};

}  // namespace
TRIGGERED_TUTORIAL(21, HalloweenEventTriggeredTutorialStage)
