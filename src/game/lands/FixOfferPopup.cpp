#include "game/lands/FixOfferPopup.h"

#include "analytics/AnalyticsHelper.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/core/Milliseconds.h"
#include "engine/ui/Button.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "shop/VideoRewardsService.h"

UI_TEMPLATE(FixOfferPopup, instructionText, priceText, saveText, endTimeText, watchButton)
UI_CALLS(FixOfferPopup, OnNoThanksClicked)

int64_t FixOfferPopup::EndOfOffer(int64_t nowMs, int64_t dayStartMs, int64_t pauseMs) {
    return dayStartMs + std::min<int64_t>(DayMS, pauseMs * ((nowMs - dayStartMs) / pauseMs + 1));
}

void FixOfferPopup::Init(const CurrencyAdReward& advert, int64_t originalPrice, Action onNoThanksClicked,
                         Action whenWatched) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const ServerTime& clock = *globalContext->serverTime;
    const int percent = 100 - globalContext->Config().root->fixPercentageCostAfterWatchingAd;
    advertId = advert.id;
    onNoThanks = std::move(onNoThanksClicked);
    onWatched = std::move(whenWatched);
    const int64_t pauseMs = int64_t{advert.minSecondsBetweenClaims} * 1000;
    endTimeText->object->SetActive(pauseMs > 0);  // without a pause each repair is offered for less
    if (pauseMs > 0) endTime = EndOfOffer(clock.NowMs(), ServerTimeExtensions::GetStartOfDayMS(clock), pauseMs);
    instructionText->SetText(texts.GetFormattedTranslation("FixOfferDialog_Instruction", percent));
    saveText->SetText(texts.GetFormattedTranslation("FixOfferDialog_DiscountAmountText", percent));
    priceText->SetText(CurrencyHelper::FormatCurrencyAmount(originalPrice));
    watchButton->SetAction<&FixOfferPopup::OnWatchClicked>(this);
    globalContext->analyticsHelper->LogAdIconShow(advertId, "FixLand");
}

void FixOfferPopup::OnFrame(float) {
    const LocalisationRepository& texts = *globalContext->localisation;
    const std::string left = TimeFormatHelper::FormatRemainingTime(endTime, *globalContext->serverTime, texts);
    endTimeText->SetText(texts.GetFormattedTranslation("Standard_EndsIn", left));
}

void FixOfferPopup::OnNoThanksClicked() {
    Close();
    onNoThanks();
}

void FixOfferPopup::OnWatchClicked() {
    globalContext->videoRewardsService->OnVideoRewardClicked(advertId, {this, [this](bool watched) {
                                                                            Close();
                                                                            if (watched) onWatched();
                                                                        }});
}
