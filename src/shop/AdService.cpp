#include "shop/AdService.h"

#include "analytics/AnalyticsHelper.h"
#include "app/EnvBuildConfig.h"
#include "app/GDPRHelper.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/core/After.h"
#include "engine/device/Time.h"
#include "model/PlayerService.h"
#include "ui/RootUI.h"

// A video that never tells of its end must not keep anybody from playing, nor from watching another.
static constexpr double kLongestSeconds = 180;

AdService::AdService(GlobalContext& context) : globalContext(context) {
    const ServiceSettings& settings = context.buildConfig->services;
    const bool isForPlayers = context.IsNonDebug();
    context.outsideServices->adverts->Init(
        {.rewarded = isForPlayers ? settings.rewardedAdvertUnit : settings.rewardedAdvertTestUnit,
         .interstitial = isForPlayers ? settings.interstitialAdvertUnit : settings.interstitialAdvertTestUnit},
        GDPRHelper::IsGDPRAdAllowed());
    LoadNext(Advert::Rewarded);
    if (!PlayerService::IsPayUser(*context.player, context.Config(), false)) LoadNext(Advert::Interstitial);
}

void AdService::LoadNext(Advert kind) {
    const auto loaded = [this, kind](bool isLoaded) {
        const char* step = kind == Advert::Rewarded ? "CreateAndLoadRewardedAd" : "RequestInterstitial";
        if (!isLoaded) ReportFailure(step, "none was loaded");
    };
    globalContext.outsideServices->adverts->Load(kind, {this, loaded});
}
void AdService::ReportFailure(const std::string& step, const std::string& what) const {
    if (globalContext.analyticsHelper) globalContext.analyticsHelper->LogAdShowFail(step, what);
    globalContext.LogOnLoggly("Ads", step + " exception " + what);
}

bool AdService::HadNoVideo() const {
    return Time::Seconds() < noVideoUntil;
}

void AdService::ShowVideoAd(Callback<bool> onClosed, bool tellsOfNone) {
    if (showing) return onClosed(false);
    showing = true;
    globalContext.coroutineRepository->StartRoutine(PlayVideo(std::move(onClosed), tellsOfNone));
}

// Nothing can be pressed meanwhile, as the loading screen lies below the video. A login replaces this service and the
// record: who has watched is paid after it.
Routine AdService::PlayVideo(Callback<bool> onClosed, bool tellsOfNone) {
    constexpr double kLoadSeconds = 8, kNoVideoSeconds = 300;
    const Ref<AdService> self = this;
    const RootUI& rootUI = *globalContext.rootUI;
    const bool isInGame = rootUI.GetMainDialog() != nullptr;
    Adverts& adverts = *globalContext.outsideServices->adverts;
    const auto loading = globalContext.rootUI->ShowLoadingScreen();
    if (!adverts.IsLoaded(Advert::Rewarded)) {
        Answer<bool> loaded;
        adverts.Load(Advert::Rewarded, loaded);
        globalContext.coroutineRepository->StartRoutine(After(Wait{kLoadSeconds}, loaded, false));
        const bool isLoaded = co_await loaded;
        if (!self) co_return onClosed(false);
        if (!isLoaded) ReportFailure("WaitWhilstLoadingAd", "none was loaded in time");
    }
    bool isRewardDue = false;
    const bool isThere = adverts.IsLoaded(Advert::Rewarded);
    noVideoUntil = isThere ? 0 : Time::Seconds() + kNoVideoSeconds;
    if (isThere) {
        Answer<ServiceResult> closed;
        adverts.Show(Advert::Rewarded, closed);
        const Action giveUp = Action::Unowned([self, shown = std::weak_ptr(loading)] {
            const auto screen = shown.lock();
            if (screen && screen->Close() && self) self->showing = false;
        });
        globalContext.coroutineRepository->StartRoutine(After(Wait{kLongestSeconds}, giveUp));
        const ServiceResult result = co_await closed;  // it is paid whenever that comes
        isRewardDue = result == ServiceResult::Success;
        while (isInGame && !rootUI.GetMainDialog()) co_await NextFrame{};
        if (!self) co_return onClosed(isRewardDue);
        if (result == ServiceResult::Failed) ReportFailure("ShowRewardedAd", "it broke off");
        LoadNext(Advert::Rewarded);
    } else if (tellsOfNone) {
        globalContext.rootUI->ShowTopNotification(
            globalContext.localisation->GetTranslation("AdsWatchingProduct_NoVideo"));
    }
    loading->Close();
    showing = false;
    onClosed(isRewardDue);
}

void AdService::ShowInterstitial(Action onFinished) {
    const bool isReady = !showing && globalContext.outsideServices->adverts->IsLoaded(Advert::Interstitial);
    if (!isReady || PlayerService::IsPayUser(*globalContext.player, globalContext.Config(), false)) return onFinished();
    showing = true;
    globalContext.coroutineRepository->StartRoutine(PlayInterstitial(std::move(onFinished)));
}
Routine AdService::PlayInterstitial(Action onFinished) {
    const Ref<AdService> self = this;
    Answer<ServiceResult> closed;
    globalContext.outsideServices->adverts->Show(Advert::Interstitial, closed);
    globalContext.coroutineRepository->StartRoutine(After(Wait{kLongestSeconds}, closed, ServiceResult::Failed));
    const ServiceResult result = co_await closed;
    if (!self) co_return onFinished();
    if (result == ServiceResult::Failed) ReportFailure("ShowInterstitial", "it broke off");
    LoadNext(Advert::Interstitial);
    showing = false;
    onFinished();
}
