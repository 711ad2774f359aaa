// Two lessons about building: what quests bring becomes a roof, and then three more.
#include "analytics/AnalyticsHelper.h"
#include "app/GameLogger.h"
#include "app/LocalisationRepository.h"
#include "config/GameConfig.h"
#include "config/Lands.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "model/LandHelper.h"
#include "model/PlayerHelper.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "tutorial/TutorialProgress.h"
#include "tutorial/UITutorialStage.h"
#include "ui/MainDialog.h"
#include "ui/currency/CurrencyDisplay.h"

namespace {

class BuildLesson : public UITutorialStage {
public:
    using UITutorialStage::UITutorialStage;

protected:
    const LandTemplate* Land() const { return globalContext.Config().GetLandById(globalContext.LandNumber()); }
    std::string PreferredFeature() const {  // empty: there is nothing to build
        const int32_t index = globalContext.Config().root->newPlayerConfig->remindBuildTutorialPrefferedFeatureIndex;
        const LandTemplate* land = Land();
        if (!land || land->landFeatures.empty()) return {};
        return land->landFeatures[std::min(static_cast<size_t>(index), land->landFeatures.size() - 1)].id.str();
    }
    Ref<Object> Balance(CurrencyType type) const {  // null: it is not shown
        const CurrencyDisplay* display = Main().GetCurrencyDisplay(type);
        return display ? display->object : nullptr;
    }
    bool IsBuilt(const std::string& featureId) const {
        const LandTemplate* land = Land();
        const LandFeatureTemplate* feature = land ? land->GetLandFeatureById(featureId) : nullptr;
        return feature &&
               PlayerService::GetCurrentFeatureLevelNumber(*feature, globalContext.player->coreInfo->landProgress) >= 0;
    }
};

class BuildTutorialStage final : public BuildLesson {
public:
    using BuildLesson::BuildLesson;
    Routine RunTutorial() override;
};

Routine BuildTutorialStage::RunTutorial() {
    const std::string roof = PreferredFeature();
    if (!IsBuilt(roof)) {
        bool isBuilding = false;
        if (CanBuild(roof)) {
            co_await SayAbout(Balance(CurrencyType::Standard), "Tutorial_Build1_Start");
            isBuilding = co_await Build(roof);
        } else if (roof.empty()) {
            GameLogger::Log("Could not find first land feature to build");
        } else {
            GameLogger::Log(
                "Player does not have enough currency to build in the tutorial. Initial currency should be increased.");
        }
        CompleteTutorialStage();  // what follows is not worth a second time
        if (isBuilding) co_await UntilBuilt();
        const std::string text =
            globalContext.localisation->GetFormattedTranslation("Tutorial_Build1_BuildPoints", Markup{IconOf("Stars")});
        co_await SayAbout(Balance(CurrencyType::Stars), text);
        co_await GoTo(MainDialogPageType::Merge);
    }
    globalContext.analyticsHelper->LogTutorialStep(initialStage, "First Build");
}

class Build2TutorialStage final : public BuildLesson {
public:
    using BuildLesson::BuildLesson;
    Routine RunTutorial() override;

private:
    static constexpr int32_t kTutorialId = 0;  // in the record, which counts what has been built
    static constexpr size_t NumFeaturesToBuild = 3;
    size_t NumBuilt() const {
        return static_cast<size_t>(
            PlayerHelper::GetOrCreatePlayerTutorialStage(*globalContext.player->gameData, kTutorialId).stageNumber);
    }
    void CountOne() {
        TutorialProgress::IncreasePlayerTutorialStageNumber(*globalContext.player->gameData, kTutorialId,
                                                            *globalContext.gameRpcService);
    }
    std::vector<std::string> Features() const;
};

// The cheapest first, and last the one that stands since the first lesson.
std::vector<std::string> Build2TutorialStage::Features() const {
    std::vector<std::pair<int64_t, std::string>> priced;
    const LandTemplate* land = Land();
    if (!land) return {};
    for (const LandFeatureTemplate& feature : land->landFeatures) {
        const int64_t price = feature.id == PreferredFeature() ? std::numeric_limits<int64_t>::max()
                                                               : LandHelper::GetLandFeaturePurchaseCost(
                                                                     globalContext.Config(), *land, 0, feature.id);
        priced.emplace_back(price, feature.id);
    }
    std::stable_sort(priced.begin(), priced.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<std::string> ids;
    for (const auto& [price, id] : priced) ids.push_back(id);
    return ids;
}

Routine Build2TutorialStage::RunTutorial() {
    const std::vector<std::string> features = Features();
    const size_t wanted = std::min(NumFeaturesToBuild, features.size());
    while (NumBuilt() < wanted && CanBuild(features[NumBuilt()])) {
        if (NumBuilt() == 0) co_await SayAbout(Balance(CurrencyType::Standard), "Tutorial_Build2_Start");
        while (NumBuilt() < wanted && IsBuilt(features[NumBuilt()])) CountOne();
        // If the player has built them all already, the last one gets another level.
        if (!co_await Build(features[std::min(NumBuilt(), wanted - 1)])) break;
        CountOne();
        if (NumBuilt() >= wanted) CompleteTutorialStage();
        co_await UntilBuilt();
    }
    if (NumBuilt() > 0) {
        if (NumBuilt() < wanted) CompleteTutorialStage();  // there are no coins for more
        const bool isAtBoard = co_await GoTo(MainDialogPageType::Merge);
        const Item toolbox = isAtBoard ? FindItem("spawn2-1") : Item();
        const auto* view = toolbox ? Board().GetView(toolbox) : nullptr;
        if (view) co_await SayAbout(view->object, "Tutorial_Build2_ToolBox");
    }
    globalContext.analyticsHelper->LogTutorialStep(initialStage, "2nd Build");
}

}  // namespace
MAIN_TUTORIAL(2, BuildTutorialStage)
MAIN_TUTORIAL(4, Build2TutorialStage)
