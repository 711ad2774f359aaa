// Adverts: videos that players ask for because of their reward, and those between two screens.
//
//     context.adService->ShowVideoAd({this, [this](bool isRewardDue) { ... }});
//
// Every call is answered, also when there is no advert to be had. Until then nothing else can be pressed.
#pragma once

#include "engine/core/Callback.h"
#include "engine/core/Routine.h"
#include "services/OutsideServices.h"

class GlobalContext;

class AdService : public Tracked {
public:
    explicit AdService(GlobalContext& context);

    // True: it was seen to its end. Where something else is offered instead, nobody needs to hear that there is none.
    void ShowVideoAd(Callback<bool> onClosed, bool tellsOfNone = true);
    bool HadNoVideo() const;                        // when somebody asked for one, minutes ago at most
    void ShowInterstitial(Action onFinished = {});  // never to who has paid, and only one that is ready

private:
    Routine PlayVideo(Callback<bool> onClosed, bool tellsOfNone);
    Routine PlayInterstitial(Action onFinished);
    void LoadNext(Advert kind);
    void ReportFailure(const std::string& step, const std::string& what) const;

    GlobalContext& globalContext;
    bool showing = false;
    double noVideoUntil = 0;  // seconds of the game's time: then another may have come
};
