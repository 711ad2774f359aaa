#include "events/minigames/ScratchCardGameDialog.h"

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "app/MusicPlayer.h"
#include "app/Pools.h"
#include "config/GameConfig.h"
#include "engine/core/After.h"
#include "engine/core/Contains.h"
#include "engine/device/Random.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "events/base/EventRun.h"
#include "events/base/MetaGameTipsPopup.h"
#include "events/minigames/ScratchCards.h"
#include "model/PlayerCurrencyService.h"
#include "schema/shop.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(ScratchCardWinningNumber, numberText, animator, matchedIcon, matchedIconRotator, timeBeforeMatchedIcon)
UI_TRIGGERS(ScratchCardWinningNumber, animator, {"Hidden", {}}, {"Reveal", {}}, {"Matched", {}})
UI_TEMPLATE(ScratchCardCoinScratcher, button, unmatchedNumber, matchedNumber, plainField, matchedField,
            matchedIconTarget, foil, unscratchedSprites, rewardDisplay, animator)
UI_CALLS(ScratchCardCoinScratcher, OnRevealed)
UI_TRIGGERS(ScratchCardCoinScratcher, animator, {"Reset", {}}, {"Reveal", {"OnRevealed"}},
            {"RevealMatched", {"OnRevealed"}})
UI_TEMPLATE(ScratchCardGameDialog, winningNumberParent, coinScratcherParent, titleText, cardsRemainingText, resultText,
            bonusText, playAgainObjects, resultObject, infoButton, replayConfirmButton, replayConfirmButtonWithPurchase,
            purchaseCostCurrencyDisplay, music, openAudioClip, noMatchAudio, winAudio, perfectAudio,
            timeBeforeRevealingWinningNumbers, timeBetweenRevealingWinningNumbers)

// ---- The pieces of a card

void ScratchCardWinningNumber::Init(int number) {
    StopAllRoutines();
    isMatched = false;
    numberText->SetText(std::to_string(number));
    animator->SetTrigger("Hidden");
    matchedIcon->object->SetActive(false);
}
void ScratchCardWinningNumber::Reveal() {
    if (!isMatched) animator->SetTrigger("Reveal");
}
void ScratchCardWinningNumber::ShowNumberMatched(Object& place) {
    isMatched = true;
    animator->SetTrigger("Matched");
    StartRoutine(After(Wait{timeBeforeMatchedIcon}, Action(this, [this, field = Ref(&place)] { FlyTo(*field); })));
}
void ScratchCardWinningNumber::FlyTo(Object& place) {
    matchedIcon->object->SetActive(true);
    matchedIconRotator->Stop();
    matchedIcon->AnimateBetweenTransforms(*object, place, {this, [this] { matchedIconRotator->Play(); }});
}

void ScratchCardCoinScratcher::Init(GlobalContext& context, const ScratchCardReward& reward, bool matches,
                                    Callback<ScratchCardCoinScratcher&> whenRevealed) {
    number = reward.matchingNumber;
    isMatched = matches;
    onRevealed = std::move(whenRevealed);
    for (const auto& text : {unmatchedNumber, matchedNumber}) text->SetText(std::to_string(number));
    plainField->SetActive(!matches);
    matchedField->SetActive(matches);
    rewardDisplay->InitDependencies(context);
    rewardDisplay->ShowCurrency(*reward.rewardAmount, {.showSingleAmount = true});
    const int covers = static_cast<int>(unscratchedSprites.all.size());
    if (covers > 0) foil->SetSprite(unscratchedSprites.all[Random::Below(covers, Random::Look)]);
    animator->SetTrigger("Reset");
    button->SetAction<&ScratchCardCoinScratcher::Scratch>(this);
    button->SetInteractable(true);
}
void ScratchCardCoinScratcher::DisableInteraction() {
    button->SetInteractable(false);
}
void ScratchCardCoinScratcher::Rub(const PointerEvent& event) {
    const bool isAlone = event.pressed == &*button->object && event.pressed->WorldRect().Contains(event.position);
    if (event.pressed && !isAlone && button->IsInteractable())
        Scratch();  // the one that is pressed waits for its click
}
void ScratchCardCoinScratcher::Scratch() {
    DisableInteraction();
    animator->SetTrigger(isMatched ? "RevealMatched" : "Reveal");
}

// ---- The card

template <class T>
static ScrollItemManager<T> PiecesOf(const GlobalContext& context, const char* name, Ref<Object> parent) {
    const Object* piece = context.prefabPool->LoadPrefab(std::string("UI/MetaGame/") + name);
    return ScrollItemManager<T>([piece, parent] { return Instantiate<T>(*piece, parent.get()); });
}

void ScratchCardGameDialog::InitDependencies(GlobalContext& context) {
    globalContext = &context;
    numberViews = PiecesOf<ScratchCardWinningNumber>(context, "ScratchCardWinningNumber", winningNumberParent);
    fieldViews = PiecesOf<ScratchCardCoinScratcher>(context, "ScratchCardScratchable", coinScratcherParent);
    infoButton->SetAction<&ScratchCardGameDialog::OnInfoButtonClicked>(this);
    replayConfirmButton->SetAction<&ScratchCardGameDialog::OnPlayClicked>(this);
    replayConfirmButtonWithPurchase->SetAction<&ScratchCardGameDialog::OnPlayClicked>(this);
}

void ScratchCardGameDialog::Init(const ScratchCardMetaGameTemplate& event, const RespPlayScratchCard& response,
                                 const HeldBack& prizes) {
    scratchCards = event.Clone();
    card = response.Clone();
    heldBack = prizes;
    unseen = card->rewards.empty() ? Promise()
                                   : ShowUnlessSeen(*globalContext, {.currencies = card->rewards, .heldBack = prizes});
    const LocalisationRepository& texts = *globalContext->localisation;
    titleText->SetText(texts.GetMetaGameName(event.nameTextId));
    bonusText->SetText(
        texts.GetFormattedTranslation("ScratchCardGameDialog_BonusFormat", int64_t{event.numberOfwinningNumbers}));
    ShowCardsLeft();
    globalContext->musicPlayer->PlayAudio(music, true);
    AudioService::Instance().PlaySoundEffect(openAudioClip);
    DealCard();
}
void ScratchCardGameDialog::OnClosed() {
    globalContext->musicPlayer->PlayGameMusic();
}

void ScratchCardGameDialog::ShowCardsLeft() {
    const int64_t left = ScratchCards::Owned(*globalContext);
    cardsRemainingText->SetText(FormatText(
        globalContext->localisation->GetQuantityDependentTranslation("ScratchCardGameDialog_CardRemaining", left),
        {left}));
}

void ScratchCardGameDialog::DealCard() {
    scratched = guessed = 0;
    resultObject->SetActive(false);
    bonusText->object->SetActive(true);
    infoButton->SetInteractable(true);
    const auto& numbers = std::as_const(*card).matchingNumbers;
    numberViews.GetScrollItems(static_cast<int>(numbers.size()));
    for (size_t i = 0; i < numbers.size(); ++i) numberViews.items()[i]->Init(numbers[i]);
    const auto& spots = std::as_const(*card).potentialRewards;
    fieldViews.GetScrollItems(static_cast<int>(spots.size()));
    for (size_t i = 0; i < spots.size(); ++i) {
        fieldViews.items()[i]->Init(
            *globalContext, spots[i], Contains(numbers, spots[i].matchingNumber),
            Callback<ScratchCardCoinScratcher&>::To<&ScratchCardGameDialog::OnFieldRevealed>(this));
    }
    revealing.Stop();
    revealing = StartLastingRoutine(RevealWinningNumbers());
}

Routine ScratchCardGameDialog::RevealWinningNumbers() {
    co_await Wait{timeBeforeRevealingWinningNumbers};
    for (const auto& view : numberViews.activeItems()) {
        view->Reveal();
        co_await Wait{timeBetweenRevealingWinningNumbers};
    }
}

// Once all winning numbers are found, the other fields need not be scratched. Some may still be revealed after that.
bool ScratchCardGameDialog::IsFinished() const {
    return scratched >= fieldViews.numActiveItems() || guessed >= scratchCards->numberOfwinningNumbers;
}
void ScratchCardGameDialog::OnFieldRevealed(ScratchCardCoinScratcher& field) {
    if (IsFinished()) return;
    const auto& numbers = std::as_const(*card).matchingNumbers;
    for (size_t i = 0; i < numbers.size(); ++i) {
        if (numbers[i] != field.Number()) continue;
        numberViews.items()[i]->ShowNumberMatched(field.PlaceOfStar());
        ++guessed;
        break;
    }
    ++scratched;
    if (!IsFinished()) return;
    infoButton->SetInteractable(false);
    for (const auto& other : fieldViews.activeItems()) other->DisableInteraction();
    StartLastingRoutine(ShowPrizes());
}

Routine ScratchCardGameDialog::ShowPrizes() {
    constexpr double kSecondsToSee = 1;
    co_await Wait{kSecondsToSee};
    unseen.CallOff();
    const Action seen = Action::To<&ScratchCardGameDialog::OnPrizesSeen>(this);
    const bool isPerfect = guessed == numberViews.numActiveItems() && scratchCards->prizeMultiplierForAllMatched > 1;
    if (card->rewards.empty()) {
        seen();
    } else if (isPerfect) {
        ShowBonus(seen);
    } else {
        const Rewards won{.currencies = card->rewards, .heldBack = heldBack};
        ShowRewards(*globalContext, won, seen);
    }
}

// Shows first the amounts on the fields, then what the bonus makes of them.
void ScratchCardGameDialog::ShowBonus(Action whenSeen) {
    std::map<CurrencyType, int64_t> won;
    for (const CurrencyAmount& reward : std::as_const(*card).rewards) {
        const CurrencyTemplate* currency = globalContext->Config().GetCurrencyById(reward.currencyTemplateId);
        if (currency) won[currency->currencyType] += reward.amount;
    }
    std::vector<CurrencyChange> changes;
    for (const auto& [type, amount] : won) {
        changes.push_back({type, amount / scratchCards->prizeMultiplierForAllMatched, amount});
    }
    MainDialog* main = globalContext->rootUI->GetMainDialog();
    heldBack.LetGo();
    if (!main) return whenSeen();
    main->RefreshCurrencyWithBonus(
        changes, Translate("ScratchCardGameDialog_AllMatchedBonusTitle", int64_t{scratchCards->numberOfwinningNumbers}),
        std::move(whenSeen));
}

// ---- The next one

void ScratchCardGameDialog::OnPrizesSeen() {
    const bool isPerfect = guessed > 0 && guessed == numberViews.numActiveItems();
    AudioService::Instance().PlaySoundEffect(isPerfect ? perfectAudio : guessed > 0 ? winAudio : noMatchAudio);
    ShowFinalResult();
}
void ScratchCardGameDialog::ShowFinalResult() {
    const LocalisationRepository& texts = *globalContext->localisation;
    const InGameProduct* offer =
        IsOver(*globalContext, *scratchCards) ? nullptr : ScratchCards::Offer(*globalContext, *scratchCards);
    const bool hasCards = ScratchCards::Owned(*globalContext) > 0;
    resultText->SetText(
        texts.GetTranslation(guessed > 0 ? "Standard_WellDone" : "ScratchCardGameDialog_BetterLuckNextTime"));
    ShowCardsLeft();
    bonusText->object->SetActive(false);
    resultObject->SetActive(true);
    for (const auto& part : playAgainObjects) part->SetActive(hasCards || offer);
    replayConfirmButton->object->SetActive(hasCards);
    replayConfirmButtonWithPurchase->object->SetActive(!hasCards && offer);
    if (!offer) return;
    ScratchCards::ShowOffer(*globalContext, *offer, *replayConfirmButtonWithPurchase, *purchaseCostCurrencyDisplay);
}

void ScratchCardGameDialog::OnPlayClicked() {
    if (!ScratchCards::Play(*globalContext, *scratchCards)) Close();
}

void ScratchCardGameDialog::OnInfoButtonClicked() {
    globalContext->rootUI->OpenFrom<MetaGameTipsPopup>("UI/MetaGame/ScratchcardInfoPopup");
}
