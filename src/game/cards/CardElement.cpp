#include "game/cards/CardElement.h"

#include "app/EnvironmentSpritesheetService.h"
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/CardSetTemplate.h"
#include "config/GameConfig.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Widgets.h"
#include "game/cards/CardCache.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/rewards.h"
#include "ui/UIService.h"
#include "ui/effects/TransformAnimationPlayer.h"
#include "ui/widgets/looks/GraphicChanger.h"

UI_TEMPLATE(CardElement, stars, frames, cardImage, faceDown, cardName, button, newCardBannerObj, duplicateObject,
            duplicateText, animator, starTrailParent)
UI_TRIGGERS(CardElement, animator, {"FadeIn", {}})
UI_TEMPLATE(UnknownCard, stars, frames)

void CardElement::OnCreated() {
    ToggleStars(0, false);
    newCardBannerObj->SetActive(false);
    button->object->SetActive(false);  // until there is something that it does
    duplicateObject->SetActive(false);
}

void CardElement::SetCard(int rarity, const std::string& name, const std::string& cardIcon,
                          const std::string& cardSetSheetName) {
    cardName->SetText(name);
    numOfStars = rarity + 1;
    const bool isFaceUp = !cardIcon.empty();
    if (isFaceUp) globalContext->uiService->SetSpriteImage(cardSetSheetName, cardIcon, *cardImage);
    cardImage->object->SetActive(isFaceUp);
    faceDown->SetActive(!isFaceUp);
    for (size_t i = 0; i < frames.size(); ++i) frames[i]->SetActive(static_cast<int>(i) == rarity);
    ToggleStars(numOfStars, !isFaceUp);
}

void CardElement::SetCard(const CurrencyTemplate& card) {
    const CardSetTemplate* set = globalContext->cardCache->GetCardSetForCard(card.id);
    if (!set) return;
    const std::string sheet = set->spriteSheetName.str();
    globalContext->landSpritesheetService->LoadCardSetSpritesheet(sheet, globalContext->Config());
    SetCard(static_cast<int>(card.rarity), Translate(card.id.str()), card.iconName.str(), sheet);
}

void CardElement::SetReward(const CurrencyTemplate& reward, int64_t amount) {
    if (reward.currencyType == CurrencyType::Cards) return SetCard(reward);
    SetCard(static_cast<int>(reward.rarity), CurrencyHelper::FormatCurrencyAmount(amount), reward.iconName.str(),
            "CommonUI");
    ToggleStars(0, false);
}

void CardElement::ToggleStars(int maxStarIndex, bool emptyCard) {
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->SetUseOverrideSprite(emptyCard);
        stars[i]->object->SetActive(static_cast<int>(i) < maxStarIndex);
    }
}

void CardElement::ShowCard() {
    animator->SetTrigger("FadeIn");
}

void CardElement::EnableInteractable(int64_t copies, Action onClick) {
    button->object->SetActive(static_cast<bool>(onClick));
    button->SetAction(std::move(onClick));
    duplicateObject->SetActive(copies > 1);
    duplicateText->SetText("+" + std::to_string(copies));
}

void CardElement::ShowNewCardBanner() {
    newCardBannerObj->SetActive(true);
}

void CardElement::ShowNewCardCollectAnimation() {
    ShowNewCardBanner();
    if (globalContext->Config().root->starRewards->rewardStarOnGainCard) StartRoutine(AnimateStarFlying());
}

Routine CardElement::AnimateStarFlying() {
    constexpr double kInterval = 0.1;
    const Object* trail = globalContext->prefabPool->LoadPrefab("UI/Stars/StarTrailUI");
    for (int i = 0; trail && i < numOfStars; ++i) {
        Instantiate<StarTrail>(*trail, starTrailParent.get())->Animate({});
        co_await Wait{kInterval};
    }
}

void UnknownCard::Init(int numberOfStars) {
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(static_cast<int>(i) < numberOfStars);
    for (size_t i = 0; i < frames.size(); ++i) frames[i]->SetActive(static_cast<int>(i) == numberOfStars - 1);
}
