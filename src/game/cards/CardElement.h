// The picture of one card, wherever one is shown: face up with its picture, or face down as "???" with the stars it
// will have.
//
//     card: cardElement
//
//     card->InitDependencies(*globalContext);
//     card->SetCard(*template);
//     card->EnableInteractable(copies, Action::To<&AlbumPage::OnCardClicked>(this));
#pragma once

#include "engine/core/Callback.h"
#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "ui/ContextUser.h"

class GlobalContext;
class SpriteOverrider;

class CardElement : public Component, public ContextUser {
    UI_COMPONENT(CardElement, Component)
public:
    // Without a picture it lies face down.
    void SetCard(int rarity, const std::string& cardName, const std::string& cardIcon = {},
                 const std::string& cardSetSheetName = {});
    void SetCard(const CurrencyTemplate& card);                      // face up
    void SetReward(const CurrencyTemplate& reward, int64_t amount);  // a card, or another currency with its icon
    void SetUnknownCard(int rarity) { SetCard(rarity, "???"); }
    int Stars() const { return numOfStars; }  // what it is worth

    void ShowCard();  // it fades in
    void EnableInteractable(int64_t copies, Action onClick);
    void ShowNewCardBanner();
    void ShowNewCardCollectAnimation();  // with the stars that it brings

protected:
    void OnCreated() override;

private:
    void ToggleStars(int maxStarIndex, bool emptyCard);
    Routine AnimateStarFlying();

    std::vector<Ref<SpriteOverrider>> stars;
    std::vector<Ref<Object>> frames;  // by rarity
    Ref<Image> cardImage;
    Ref<Object> faceDown;  // in place of the picture
    Ref<Text> cardName;
    Ref<CustomButton> button;
    Ref<Object> newCardBannerObj;
    Ref<Object> duplicateObject;
    Ref<Text> duplicateText;
    Ref<Animator> animator;
    Ref<Object> starTrailParent;

    int numOfStars = 0;
};

// A card face down, of which only the stars are known.
class UnknownCard final : public Component {
    UI_COMPONENT(UnknownCard, Component)
public:
    void Init(int numberOfStars);

private:
    std::vector<Ref<Object>> stars, frames;  // one of these for each rarity
};
