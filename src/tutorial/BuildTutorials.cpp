// Two lessons about building: what quests bring becomes a roof, and then three more.
#include "analytics/AnalyticsHelper.h"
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
    const LandTemplate& Land() const { return *globalContext.Config().GetLandById(globalContext.LandNumber()); }
    std::string PreferredFeature() const {
        const int32_t index = globalContext.Config().root->newPlayerConfig->remindBuildTutorialPrefferedFeatureIndex;
        const auto& features = Land().landFeatures;
        return features[std::min(static_cast<size_t>(index), features.size() - 1)].id.str();
    }
    bool IsBuilt(const std::string& featureId) const {
        return PlayerService::GetCurrentFeatureLevelNumber(*Land().GetLandFeatureById(featureId),
                                                           globalContext.player->coreInfo->landProgress) >= 0;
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
        if (CanBuild(roof)) {
            co_await Say("Tutorial_Build1_Start");
            co_await Build(roof);
        }
        const CurrencyDisplay* stars = Main().GetCurrencyDisplay(CurrencyType::Stars);
        const std::string icon = globalContext.Config().GetCurrencyById("Stars")->iconName.str();
        const std::string text = globalContext.localisation->GetFormattedTranslation(
            "Tutorial_Build1_BuildPoints", Markup{"<sprite name=" + icon + ">"});
        if (stars) co_await SayAbout(stars->object, text);
    }
    co_await GoTo(MainDialogPageType::Merge);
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
    std::vector<std::string> Features() const;
};

// The cheapest first, and last the one that stands since the first lesson.
std::vector<std::string> Build2TutorialStage::Features() const {
    std::vector<std::pair<int64_t, std::string>> priced;
    for (const LandFeatureTemplate& feature : Land().landFeatures) {
        const int64_t price = feature.id == PreferredFeature() ? std::numeric_limits<int64_t>::max()
                                                               : LandHelper::GetLandFeaturePurchaseCost(
                                                                     globalContext.Config(), Land(), 0, feature.id);
        priced.emplace_back(price, feature.id);
    }
    std::stable_sort(priced.begin(), priced.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<std::string> ids;
    for (const auto& [price, id] : priced) ids.push_back(id);
    return ids;
}

Routine Build2TutorialStage::RunTutorial() {
    const std::vector<std::string> features = Features();
    if (NumBuilt() == 0 && CanBuild(features[0])) co_await Say("Tutorial_Build2_Start");
    while (NumBuilt() < std::min(NumFeaturesToBuild, features.size())) {
        const std::string& next = features[NumBuilt()];
        if (!IsBuilt(next) && (!CanBuild(next) || !co_await Build(next))) break;
        TutorialProgress::IncreasePlayerTutorialStageNumber(*globalContext.player->gameData, kTutorialId,
                                                            *globalContext.gameRpcService);
    }
    const bool isAtBoard = NumBuilt() > 0 && co_await GoTo(MainDialogPageType::Merge);
    const Item toolbox = isAtBoard ? FindItem("spawn2-1") : Item();
    const auto* view = toolbox ? Board().GetView(toolbox) : nullptr;
    if (view) co_await SayAbout(view->object, "Tutorial_Build2_ToolBox");
    globalContext.analyticsHelper->LogTutorialStep(initialStage, "2nd Build");
}

}  // namespace
MAIN_TUTORIAL(2, BuildTutorialStage)
MAIN_TUTORIAL(4, Build2TutorialStage)
