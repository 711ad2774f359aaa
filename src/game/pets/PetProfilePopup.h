// One of the player's pets: what it can do, its mana and level, and what it likes to eat and drink.
//
//     PetProfilePopup::Show(context, petId, whenChanged, whenSentToWork);
#pragma once

#include "engine/sound/Sounds.h"
#include "schema/forward/currency_types.h"
#include "schema/forward/progress.h"
#include "ui/RootUI.h"
#include "ui/UIPopup.h"

class CurrencyDisplay;
class ManaStatusDisplay;
class MessageDisplayer;
class ParticleCurrencyAnimator;
class PetManaAmountAnimation;
class PetUIDisplay;
class ShineBackgroundAnimController;
class UIPetController;

class PetProfilePopup final : public UIPopup, public ICurrencyChangeListener {
    UI_COMPONENT(PetProfilePopup, UIPopup)
public:
    static constexpr const char* kTemplate = "UI/Pets/PetProfilePopup";

    void PlayerCurrencyChanged(CurrencyType) override { RefreshCurrencyDisplays(); }
    // Null: the player has no such pet. Without `onUsePetClicked` it cannot be sent to work from here.
    static PetProfilePopup* Show(GlobalContext& context, const std::string& petId, Action onPetModified,
                                 Callback<const std::string&> onUsePetClicked);

    std::string GetTitleText() const override;
    void InitDependencies(GlobalContext& context) override;

    void Init(const PetTO& pet, Action whenModified, Callback<const std::string&> onUsePetClicked);

    // Lessons point at these.
    const std::string& PetId() const { return petId; }
    CustomButton& ManaPotionButton() const { return *m_ManaPotionButton; }
    CustomButton& XPPotionButton() const { return *m_XPPotionButton; }

protected:
    void OnFrame(float seconds) override;

private:
    Shared<PetTO> Pet() const;  // as it is now: the record may be another one since this was opened
    void SendToWork();
    void RefreshStats();
    void RefreshDuty();
    void RefreshCurrencyDisplays();
    void ShowTrick();

    void RefreshFreeManaButton();
    void UseFreeManaPotion();
    void OnFreeManaAnswered(bool isGiven);
    void UseManaPotion();
    void SayWhy(const char* textKey);  // tells why nothing was used
    void ShowManaUsed(CustomButton& from);

    void UseBigXPPotion() { UseXPPotion(false); }
    void UseSmallXPPotion() { UseXPPotion(true); }
    void UseXPPotion(bool useSmallPotion);
    void EnableXPButtons(bool on);
    void PlayLevelUpAnimation();

    Ref<CustomButton> addPetButton;
    Ref<Object> onDutyMark;  // in place of that button, while the pet has mana for it
    Ref<PetUIDisplay> petDisplay;
    Ref<UIPetController> petViewLoader;
    Ref<Text> petDescriptionText;
    std::vector<Ref<Text>> petStatTexts;
    Ref<SimpleAnimation> statMoves;
    Ref<ManaStatusDisplay> manaStatusDisplay;
    Ref<PetManaAmountAnimation> manaAnimation;
    Ref<CustomButton> m_FreeManaButton, m_ManaPotionButton, m_XPPotionButton, m_SmallXPPotionButton;
    Ref<Object> freeManaNotificationObj;
    Ref<CurrencyDisplay> manaPotionCurrencyDisplay, xpPotionCurrencyDisplay, smallXpPotionCurrencyDisplay;
    Ref<ParticleCurrencyAnimator> xpPotionParticles;
    Ref<Object> xpPotionParticleTarget;
    Ref<MessageDisplayer> levelUpMessage;
    Ref<ShineBackgroundAnimController> shineAnim;
    Sound petAudio, levelUpAudio, manaPotionAudio, xpPotionAudio;

    std::string petId;
    Action onPetModified;
    Callback<const std::string&> whenUsed;
};
