#include "analytics/AnalyticsHelper.h"

#include "analytics/PlayerSurvey.h"
#include "analytics/UaEventHelper.h"
#include "app/GDPRHelper.h"
#include "app/GameLogger.h"
#include "app/GlobalContext.h"
#include "app/PlayerCache.h"
#include "app/SecureStorage.h"
#include "app/ServerTime.h"
#include "codec/Codec.h"
#include "engine/core/Milliseconds.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/land_progress.h"
#include "schema/model_types.h"
#include "schema/player.h"
#include "schema/tribe.h"
#include "services/OutsideServices.h"

namespace {

constexpr int64_t kJustNowMs = MinuteMS;

std::string Describe(const EventProperties& properties) {
    std::string text;
    for (const auto& [name, value] : properties) {
        text += (text.empty() ? "\"" : ",\"") + name + "\": \"" + TextOf(value) + "\"";
    }
    return "{" + text + "}";
}

}  // namespace

AnalyticsHelper::AnalyticsHelper(GlobalContext& context)
    : globalContext(context), m_Survey(std::make_shared<PlayerSurvey>(context)) {}

void AnalyticsHelper::SurveyCheckShowButton(bool isMergeTrigger, bool isBuildTrigger) const {
    survey().SurveyCheckShowButton(isMergeTrigger, isBuildTrigger);
}
void AnalyticsHelper::CheckUnlockSurvey() const {
    survey().CheckUnlockSurvey();
}
void AnalyticsHelper::SaveLocalStatWhenExit() const {
    survey().SaveLocalStatWhenExit();
}

// ---- Events

EventProperties AnalyticsHelper::AboutPlayer(const GlobalContext& context) {
    if (!context.player) return {};
    const PlayerTO& player = *context.player;
    const PlayerCoreTO& core = *player.coreInfo;
    const PlayerAdditionalStatsTO& stats = *player.stats;
    const auto count = [&](StatType type) { return PlayerService::GetStatAmount(type, player); };
    EventProperties about = {
        {"playerName", core.playerName.str()},
        {"playerId", player.playerId.str()},
        {"install_time", stats.installTime},
        {"ab_test", core.abTestGroupNo},
        {"social", GetSocialType(context)},
        {"land", core.landProgress->landNumber},
        {"star", AmountOf(core, CurrencyType::Stars)},
        {"total_usd_spent", stats.totalUSDSpent},
        {"last_paid_time", stats.lastPaidTime},
        {"ads_count", count(StatType::WatchAd)},
        {"coins_balance", AmountOf(core, CurrencyType::Standard)},
        {"energy_balance", AmountOf(core, CurrencyType::Energy)},
        {"premium_balance", AmountOf(core, CurrencyType::Premium)},
        {"spins_balance", AmountOf(core, CurrencyType::Spins)},
        {"tribe_coin", AmountOf(core, CurrencyType::TribeCoin)},
        {"days_since_install", (context.serverTime->NowMs() - stats.installTime) / DayMS},
        {"friend_count", static_cast<int64_t>(context.playerCache->facebookFriendPlayerIDs.size())},
        {"merge_count", count(StatType::Merge)},
        {"generate_count", count(StatType::Generate)},
        {"extra_coin_count", count(StatType::ExtraCoin)},
        {"extra_energy_count", count(StatType::ExtraEnergy)},
        {"complete_quests", count(StatType::CompleteQuests)},
    };
    if (core.isTester) about.emplace_back("tester", true);
    if (stats.firstPayLocation > 0) about.emplace_back("first_pay_location", stats.firstPayLocation);
    if (!stats.firstPayItem.empty()) about.emplace_back("first_pay_item", stats.firstPayItem);
    const protobuf::Str& tribeId = core.playerTribeInfo->tribeId;
    if (!tribeId.IsNull()) about.emplace_back("belong_to_tribe_id", tribeId);
    return about;
}

void AnalyticsHelper::SendEvent(const std::string& name, EventProperties properties) const {
    EventProperties about = AboutPlayer(globalContext);
    properties.insert(properties.end(), std::make_move_iterator(about.begin()), std::make_move_iterator(about.end()));
    const PlayerAdditionalStatsTO& stats = *std::as_const(globalContext.player->stats);
    if (!stats.campaign.empty()) properties.emplace_back("ua_campaign", stats.campaign);
    if (!stats.channel.empty()) properties.emplace_back("ua_channel", stats.channel);
    GameLogger::Debug("SendEvent " + name + Describe(properties));
    SendEventStatic(globalContext, name, properties);
}

void AnalyticsHelper::SendEventStatic(const GlobalContext& context, const std::string& name,
                                      const EventProperties& properties) {
    if (!GDPRHelper::IsGDPRAdAllowed() || !IsTaEventTrackingEnable(context)) return;
    context.outsideServices->eventAnalytics->Track(name, properties);
}

bool AnalyticsHelper::IsTaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
bool AnalyticsHelper::IsUaEventTrackingEnable(const GlobalContext& context) {
    return context.IsNonDebug();
}
bool AnalyticsHelper::IsEventTrackingEnable(const GlobalContext& context) {
    return context.IsProduction() || context.Config().root->debugTrackEventOnDevBuild;
}

std::string AnalyticsHelper::GetSocialType(const GlobalContext& context) {
    if (!context.secureStorage->GetFacebookId().empty()) return "Facebook";
    return context.secureStorage->GetAppleId().empty() ? "Guest" : "Apple";
}

// ---- Coming and going

void AnalyticsHelper::InitAnalytics() const {
    survey().SurveyInit();
    const PlayerTO& player = *globalContext.player;
    const int64_t now = globalContext.serverTime->NowMs();
    const bool isNew = now - player.stats->installTime < kJustNowMs;
    if (isNew && player.gameData->completedTutorialStage == 0) SendEvent("first_open");
    const PlayerCoreTO& core = *player.coreInfo;
    if (core.linkedFacebookId.empty() || now - core.timeLinkedFacebook >= kJustNowMs) return;
    LogLinkedAccount();
    const auto& rewards = globalContext.Config().root->newPlayerConfig->rewardForFacebookLogin;
    if (rewards.empty()) return;
    CurrencyList shown;
    shown.Add(rewards.At(0));
    LogRewardReceived("FB_login", {}, shown);
}

void AnalyticsHelper::LogSignUpEvent(const GlobalContext& context, const std::string& loginId,
                                     const std::string& socialType, const std::string& playerId) {
    if (IsTaEventTrackingEnable(context)) {
        UaEventHelper::uaRegistration(*context.outsideServices, playerId, socialType, loginId);
        context.outsideServices->eventAnalytics->LogIn(playerId);
    }
    SendEventStatic(context, "SignUp", {{"id", loginId}, {"social", socialType}, {"playerId", playerId}});
}

void AnalyticsHelper::LogSyncSuccessEvent() const {
    if (!IsTaEventTrackingEnable(globalContext)) return;
    const PlayerTO& player = *globalContext.player;
    UaEventHelper::uaLogin(*globalContext.outsideServices, player.playerId.str(), GetSocialType(globalContext));
    EventProperties about = AboutPlayer(globalContext);
    const protobuf::Str& avatar = player.coreInfo->facebookPicUrl;
    if (!avatar.IsNull()) about.emplace_back("avatar", avatar);
    EventAnalytics& analytics = *globalContext.outsideServices->eventAnalytics;
    analytics.LogIn(player.playerId.str());
    analytics.SetUserProperties(about);
}

void AnalyticsHelper::LogShowMainDialog() const {
    SendEvent("show_main_dialog");
    if (!IsTaEventTrackingEnable(globalContext)) return;
    globalContext.outsideServices->eventAnalytics->TrackOnce("new_device", AboutPlayer(globalContext));
}

void AnalyticsHelper::LogLogout(const std::string& funcName) const {
    if (IsTaEventTrackingEnable(globalContext)) {
        globalContext.outsideServices->eventAnalytics->SetUserProperties(AboutPlayer(globalContext));
    }
    SendEvent("logout", {{"funcName", funcName}});
}

// ---- Loading

void AnalyticsHelper::LogLoadingStart(const GlobalContext& context) {
    SendEventStatic(context, "loading_start", AboutPlayer(context));
    if (IsTaEventTrackingEnable(context)) context.outsideServices->eventAnalytics->StartTiming("loading_completed");
}
void AnalyticsHelper::LogLoadingComplete(const GlobalContext& context) {
    SendEventStatic(context, "loading_completed", AboutPlayer(context));
}
void AnalyticsHelper::LogConfigLoadingStart(const GlobalContext& context) {
    SendEventStatic(context, "config_loading_start", AboutPlayer(context));
}
void AnalyticsHelper::LogConfigLoadingComplete(const GlobalContext& context) {
    SendEventStatic(context, "config_loading_completed", AboutPlayer(context));
}
void AnalyticsHelper::LogAssetBundleLoadingStart(const GlobalContext& context) {
    SendEventStatic(context, "asset_loading_start", AboutPlayer(context));
}
void AnalyticsHelper::LogAssetBundleLoadingComplete(const GlobalContext& context, int attemptsLeft) {
    EventProperties properties = AboutPlayer(context);
    properties.emplace_back("attemptsLeft", attemptsLeft);
    SendEventStatic(context, "asset_loading_completed", properties);
}
void AnalyticsHelper::LogIntroEventStatic(const std::string& type, const GlobalContext& context) {
    EventProperties properties = AboutPlayer(context);
    properties.emplace_back("type", type);
    GameLogger::Debug("SendEvent Static intro_" + type);
    SendEventStatic(context, "intro_" + type, properties);
}
