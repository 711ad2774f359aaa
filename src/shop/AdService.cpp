#include "shop/AdService.h"

#include "app/CoroutineRepository.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/Patience.h"
#include "model/PlayerService.h"
#include "ui/RootUI.h"

namespace {
constexpr double kLoadSeconds = 8;
}

AdService::AdService(GlobalContext& context) : globalContext(context) {
    context.outsideServices->adverts->Init(false);
    LoadNext(Advert::Rewarded);
    if (!PlayerService::IsPayUser(*context.player, context.Config(), false)) LoadNext(Advert::Interstitial);
}

void AdService::LoadNext(Advert kind) const {
    globalContext.outsideServices->adverts->Load(kind, {});
}

void AdService::ShowVideoAd(Callback<bool> onClosed) {
    if (showing) return onClosed(false);
    showing = true;
    globalContext.coroutineRepository->StartRoutine(PlayVideo(std::move(onClosed)));
}

Routine AdService::PlayVideo(Callback<bool> onClosed) {
    Adverts& adverts = *globalContext.outsideServices->adverts;
    if (!adverts.IsLoaded(Advert::Rewarded)) {
        globalContext.rootUI->ShowLoadingScreen();
        Answer<bool> loaded;
        adverts.Load(Advert::Rewarded, loaded);
        globalContext.coroutineRepository->StartRoutine(AnswerAfter(kLoadSeconds, loaded, false));
        co_await loaded;
        globalContext.rootUI->CloseLoadingScreen();
    }
    bool isRewardDue = false;
    if (adverts.IsLoaded(Advert::Rewarded)) {
        Answer<ServiceResult> closed;
        adverts.Show(Advert::Rewarded, closed);
        isRewardDue = co_await closed == ServiceResult::Success;
        LoadNext(Advert::Rewarded);
    } else {
        globalContext.rootUI->ShowTopNotification(
            globalContext.localisation->GetTranslation("AdsWatchingProduct_NoVideo"));
    }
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
    Answer<ServiceResult> closed;
    globalContext.outsideServices->adverts->Show(Advert::Interstitial, closed);
    co_await closed;
    LoadNext(Advert::Interstitial);
    showing = false;
    onFinished();
}
