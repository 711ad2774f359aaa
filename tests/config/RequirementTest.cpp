#include "shop/Requirements.h"

#include <gtest/gtest.h>

#include "app/GlobalContext.h"
#include "codec/Codec.h"
#include "devtools/GameRun.h"
#include "schema/land_progress.h"
#include "schema/shop.h"

namespace {

TEST(Requirements, AskThePlayersLand) {
    GameRun run({.assetsFolder = ASSETS_FOLDER, .dataFolder = testing::TempDir() + "requirements"});
    GlobalContext& context = run.Context();
    const struct {
        const char* requirements;
        bool withoutPlayer, onLand4;
    } cases[] = {
        {R"([])", true, true},
        {R"([{"@PlayerLevelGateRequirement": {}}])", false, true},
        {R"([{"@PlayerLevelGateRequirement": {"level": 4}}])", false, true},
        {R"([{"@PlayerLevelGateRequirement": {"level": 5}}])", false, false},
        {R"([{"@PlayerLevelGateRequirement": {"level": 4}}, {"@PlayerLevelGateRequirement": {"level": 5}}])", false,
         false},
        {R"([{"@NotRequirement": {"requirement": {"@PlayerLevelGateRequirement": {"level": 5}}}}])", true, true},
        {R"([{"@NotRequirement": {}}])", true, true},
        {R"([{"@OrRequirement": {}}])", false, false},
        {R"([{"@OrRequirement": {"requirements": [{"@PlayerLevelGateRequirement": {"level": 9}}, {"@NotRequirement": {}}]}}])",
         true, true},
        {R"([{"@_UnknownRequirement": {"_inheritanceType": 104}}])", false, false},
        {R"([{"@NotRequirement": {"requirement": {"@_UnknownRequirement": {"_inheritanceType": 104}}}}])", true, true},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.requirements);
        auto bundle = protobuf::Make<BundleProduct>();
        protobuf::MergeFromJson(*bundle, std::string("{\"requirements\": ") + expected.requirements + "}");
        context.player = nullptr;
        EXPECT_EQ(Requirements::IsValid(bundle->requirements, context, "bundle"), expected.withoutPlayer);
        context.player = protobuf::Make<PlayerTO>();
        context.player->coreInfo.Ensure().landProgress.Ensure().landNumber = 4;
        EXPECT_EQ(Requirements::IsValid(bundle->requirements, context, "bundle"), expected.onLand4);
    }
}

}  // namespace
