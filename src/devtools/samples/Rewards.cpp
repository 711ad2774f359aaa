#include "codec/Codec.h"
#include "devtools/LookSamples.h"
#include "engine/template/Templates.h"
#include "schema/currency_types.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/rewards/MetaGameRewardDialog.h"
#include "ui/rewards/RewardDialog.h"

namespace {
CurrencyList SomeRewards() {
    CurrencyList rewards;
    for (const auto& [id, amount] : {std::pair("Standard", 25000), {"Energy", 10}, {"Premium", 5}}) {
        CurrencyAmount& reward = rewards.Add();
        reward.currencyTemplateId = id;
        reward.amount = amount;
    }
    return rewards;
}
}  // namespace

LOOK_SAMPLE(Reward, "UI/RewardDialogs/RewardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<RewardDialog>(SomeRewards(), RewardCallbacks());
})
LOOK_SAMPLE(BonusReward, "UI/RewardDialogs/BonusRewardDialog", [](GlobalContext& context, const std::string&) {
    context.rootUI->Open<BonusRewardDialog>(
        std::vector<CurrencyChange>{{CurrencyType::Standard, 25000, 50000}, {CurrencyType::Energy, 10, 20}},
        "Double rewards!", RewardCallbacks());
})

LOOK_SAMPLE(MetaGameReward, "UI/RewardDialogs/MetaGameRewardDialog", [](GlobalContext& context, const std::string&) {
    CurrencyList bonuses;
    bonuses.Add(protobuf::Make<CurrencyAmount>("Standard", 5000));
    context.rootUI->Open<MetaGameRewardDialog>(SomeRewards(), bonuses, Vec2(), RewardCallbacks());
})

static void OpenCloud(GlobalContext& context, const std::string& path) {
    Object& layer = context.rootUI->DialogLayer();
    auto* cloud = Instantiate<CurrencyParticleCloud>(*Templates::Find(path), &layer);
    cloud->PlayParticles(20, layer.WorldRect().Center(), layer, {});
}
[[maybe_unused]] static const bool sampleClouds = [] {
    for (const char* currency :
         {"Standard", "Premium", "Energy", "XPPotion", "XPPotionSmall", "Star", "CardStar", "HugEvent", "Spins"}) {
        RegisterLookSample(std::string("CurrencyParticleClouds/CurrencyParticleCloud_") + currency, OpenCloud);
    }
    return true;
}();
