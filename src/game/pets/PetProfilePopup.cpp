#include "game/pets/PetProfilePopup.h"

#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/LocalPlayerDataStore.h"
#include "app/LocalisationRepository.h"
#include "app/ServerTime.h"
#include "app/TimeFormatHelper.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "game/pets/PetService.h"
#include "game/pets/PetStats.h"
#include "game/pets/PetStatusDisplay.h"
#include "game/pets/PetUIDisplay.h"
#include "model/CurrencyHelper.h"
#include "model/PlayerCurrencyService.h"
#include "model/PlayerService.h"
#include "schema/bots.h"
#include "schema/config.h"
#include "schema/currency_types.h"
#include "schema/pets.h"
#include "schema/progress.h"
#include "schema/rewards.h"
#include "shop/AdService.h"
#include "ui/MainDialog.h"
#include "ui/RootUI.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/currency/HeldBack.h"
#include "ui/currency/ParticleCurrencyAnimator.h"
#include "ui/effects/Shines.h"
#include "ui/widgets/displays/MessageDisplayer.h"
#include "ui/widgets/lists/ScrollItemManager.h"

UI_TEMPLATE(PetProfilePopup, addPetButton, onDutyMark, petDisplay, petViewLoader, petDescriptionText, petStatTexts,
            statMoves, manaStatusDisplay, manaAnimation, m_FreeManaButton, m_ManaPotionButton, m_XPPotionButton,
            m_SmallXPPotionButton, freeManaNotificationObj, manaPotionCurrencyDisplay, xpPotionCurrencyDisplay,
            smallXpPotionCurrencyDisplay, xpPotionParticles, xpPotionParticleTarget, levelUpMessage, shineAnim,
            petAudio, levelUpAudio, manaPotionAudio, xpPotionAudio)
UI_CALLS(PetProfilePopup, ShowTrick)

namespace {

constexpr const char* kAdPlace = "PetFreeMana";

const PetsConfig& Settings(const GlobalContext& context) {
    return *context.Config().root->petsConfig;
}

// The mana for a watched video comes even if the popup has closed.
bool GiveFreeMana(GlobalContext& context, const std::string& petId) {
    const AnalyticsHelper& analytics = *context.analyticsHelper;
    analytics.LogAdViewSuccess(kAdPlace);
    analytics.LogAdReward(kAdPlace, kAdPlace);
    Shared<PetTO> pet = PetService::GetPlayerPet(petId, *context.player);
    return pet && context.petService->UseManaPotion(*pet, *context.player, true) == UseManaPotionStatus::NoError;
}

}  // namespace

PetProfilePopup* PetProfilePopup::Show(GlobalContext& context, const std::string& petId, Action onPetModified,
                                       Callback<const std::string&> onUsePetClicked) {
    const Shared<PetTO> pet = PetService::GetPlayerPet(petId, *context.player);
    if (!pet) return nullptr;
    context.localPlayerDataStore->RemoveNewPet(petId);
    return context.rootUI->Open<PetProfilePopup>(*pet, std::move(onPetModified), std::move(onUsePetClicked));
}

std::string PetProfilePopup::GetTitleText() const {
    return petId.empty() ? "" : globalContext->localisation->GetPetName(petId);
}

void PetProfilePopup::InitDependencies(GlobalContext& context) {
    UIPopup::InitDependencies(context);
    petDisplay->InitDependencies(context);
    petViewLoader->InitDependencies(context);
    xpPotionParticles->InitDependencies(context);
    for (const auto& display : {manaPotionCurrencyDisplay, xpPotionCurrencyDisplay, smallXpPotionCurrencyDisplay}) {
        display->InitDependencies(context);
    }
    addPetButton->SetAction<&PetProfilePopup::SendToWork>(this);
    m_FreeManaButton->SetAction<&PetProfilePopup::UseFreeManaPotion>(this);
    m_ManaPotionButton->SetAction<&PetProfilePopup::UseManaPotion>(this);
    m_XPPotionButton->SetAction<&PetProfilePopup::UseBigXPPotion>(this);
    m_SmallXPPotionButton->SetAction<&PetProfilePopup::UseSmallXPPotion>(this);
}

void PetProfilePopup::Init(const PetTO& pet, Action whenModified, Callback<const std::string&> onUsePetClicked) {
    petId = pet.petId;
    onPetModified = std::move(whenModified);
    whenUsed = std::move(onUsePetClicked);
    manaStatusDisplay->Init(*globalContext, globalContext->Config().pets.Get(petId));
    RefreshDuty();
    petDisplay->ShowPlayerPet(Pet());
    manaAnimation->Init(pet.mana, Settings(*globalContext).maxMana);
    petDescriptionText->SetText(globalContext->localisation->GetPetDescription(petId));
    petViewLoader->ShowPet(petId);
    RefreshStats();
    RefreshCurrencyDisplays();
    RefreshFreeManaButton();
    if (m_FreeManaButton->object->IsActive()) globalContext->analyticsHelper->LogAdIconShow(kAdPlace, kAdPlace);
}

Shared<PetTO> PetProfilePopup::Pet() const {
    return PetService::GetPlayerPet(petId, *globalContext->player);
}

void PetProfilePopup::SendToWork() {
    const auto use = whenUsed;
    const std::string used = petId;
    Close();
    use(used);
}

void PetProfilePopup::RefreshDuty() {
    const bool isActive = PetService::IsPetActive(*globalContext->player, petId);
    addPetButton->object->SetActive(!isActive);
    const bool isAwake = globalContext->petService->DoesPetHaveEnoughManaAfterRefresh(petId, *globalContext->player);
    onDutyMark->SetActive(isActive && isAwake);
}

// Shows what the pet can do now, then what its next level brings.
void PetProfilePopup::RefreshStats() {
    const GameConfig& config = globalContext->Config();
    const Shared<PetTO> pet = Pet();
    const PetTemplate* known = config.GetPetById(petId);
    const PetLevelMatrix* level = pet ? config.GetPetLevelMatrix(petId, pet->level) : nullptr;
    std::vector<std::string> lines;
    if (known && level) {
        const PetStatString stats = GetPetStats(*known, config, *globalContext->localisation, *level,
                                                config.GetPetLevelMatrix(petId, pet->level + 1));
        lines = stats.statStrings;
        lines.insert(lines.end(), stats.nextLevelStatStrings.begin(), stats.nextLevelStatStrings.end());
    }
    ShowEach(petStatTexts, lines, [](Text& text, const std::string& line) { text.SetText(line); });
}

void PetProfilePopup::RefreshCurrencyDisplays() {
    const auto show = [this](CurrencyDisplay& display, CurrencyType type) {
        const int64_t owned =
            globalContext->playerCurrencyService->GetShownAmount(*globalContext->player->coreInfo, type);
        display.ShowCurrency(*protobuf::Make<CurrencyAmount>(CurrencyHelper::CurrencyTemplateId(type), owned),
                             {.showSingleAmount = true, .showAnimation = true});
    };
    show(*manaPotionCurrencyDisplay, CurrencyType::ManaPotion);
    show(*xpPotionCurrencyDisplay, CurrencyType::XPPotion);
    show(*smallXpPotionCurrencyDisplay, CurrencyType::XPPotionSmall);
}

void PetProfilePopup::ShowTrick() {
    petViewLoader->ShowTrick();
    AudioService::Instance().PlaySoundEffect(petAudio);
}

// ---- Mana

void PetProfilePopup::OnFrame(float) {
    if (!petId.empty()) RefreshFreeManaButton();
}

void PetProfilePopup::RefreshFreeManaButton() {
    PlayerTO& player = *globalContext->player;
    const bool isOffered = !PlayerService::IsPayUser(player, globalContext->Config(), true);
    m_FreeManaButton->object->SetActive(isOffered);
    if (!isOffered) return;
    const PetService& pets = *globalContext->petService;
    const bool isFree = pets.IsFreeManaAvailable(player);
    m_FreeManaButton->SetInteractable(isFree);
    freeManaNotificationObj->SetActive(isFree && !pets.DoesPetHaveEnoughManaAfterRefresh(petId, player));
    m_FreeManaButton->SetLabelText(isFree ? Translate("Standard_Free")
                                          : TimeFormatHelper::FormatRemainingTime(pets.GetNextFreeManaTime(player),
                                                                                  *globalContext->serverTime,
                                                                                  *globalContext->localisation));
}

void PetProfilePopup::UseFreeManaPotion() {
    globalContext->analyticsHelper->LogAdIconClick(kAdPlace, kAdPlace);
    const Shared<PetTO> pet = Pet();
    if (!pet) return;
    if (pet->mana >= Settings(*globalContext).maxMana) return SayWhy("Pet_ManaFull");
    const auto closed = [context = globalContext, popup = Ref(this), id = petId](bool isRewardDue) {
        context->analyticsHelper->LogWatchedFreePetManaRewardVideo(isRewardDue);
        const bool isGiven = isRewardDue && GiveFreeMana(*context, id);
        if (popup) popup->OnFreeManaAnswered(isGiven);
    };
    globalContext->adService->ShowVideoAd({globalContext.get(), closed});
}
void PetProfilePopup::OnFreeManaAnswered(bool isGiven) {
    if (isGiven) ShowManaUsed(*m_FreeManaButton);
    RefreshFreeManaButton();
}

void PetProfilePopup::UseManaPotion() {
    Shared<PetTO> pet = Pet();
    if (!pet) return;
    const UseManaPotionStatus status = globalContext->petService->UseManaPotion(*pet, *globalContext->player, false);
    if (status == UseManaPotionStatus::NoError) ShowManaUsed(*m_ManaPotionButton);
    if (status == UseManaPotionStatus::NotEnoughCurrency) SayWhy("Pet_NoneLeft");
    if (status == UseManaPotionStatus::ManaAtMax) SayWhy("Pet_ManaFull");
}
void PetProfilePopup::SayWhy(const char* textKey) {
    globalContext->rootUI->ShowTopNotification(Translate(textKey));
}

void PetProfilePopup::ShowManaUsed(CustomButton& from) {
    manaAnimation->SetManaAmountWithManaBottle(Pet()->mana, *from.object);
    manaStatusDisplay->Refresh();
    RefreshDuty();
    AudioService::Instance().PlaySoundEffect(manaPotionAudio);
    onPetModified();
}

// ---- Food

void PetProfilePopup::UseXPPotion(bool useSmallPotion) {
    Shared<PetTO> pet = Pet();
    if (!pet) return;
    petDisplay->ShowPlayerPet(pet);  // the bar counts up from here
    EnableXPButtons(false);
    const int levelBefore = pet->level;
    const UseXPPotionStatus status =
        globalContext->petService->UseXPPotion(*pet, *globalContext->player, useSmallPotion);
    if (status != UseXPPotionStatus::NoError) {
        SayWhy(status == UseXPPotionStatus::PetAtMaxLevel ? "Pet_TopLevel" : "Pet_NoneLeft");
        return EnableXPButtons(true);
    }
    const PetsConfig& settings = Settings(*globalContext);
    const CurrencyType food = useSmallPotion ? CurrencyType::XPPotionSmall : CurrencyType::XPPotion;
    const CustomButton& pressed = useSmallPotion ? *m_SmallXPPotionButton : *m_XPPotionButton;
    constexpr int kMostPieces = 12;
    const int pieces = std::min(kMostPieces, useSmallPotion ? settings.xpPerBiscuit : settings.xpPerPotion);
    xpPotionParticles->AddCurrency(pressed.object, *xpPotionParticleTarget, food, pieces,
                                   Action::To<&UIPetController::Eat>(petViewLoader.get()));

    const bool hasRisen = pet->level != levelBefore;
    const int64_t earned =
        hasRisen ? globalContext->Config().root->starRewards->amountOfStarsGainedOnPetLevelUp : int64_t{0};
    const HeldBack stars(*globalContext->playerCurrencyService,
                         CurrencyAmount(std::string_view(CurrencyId(CurrencyType::Stars)), earned));
    const Action counted(this, [this, stars] {
        EnableXPButtons(true);
        stars.LetGo();
    });
    petDisplay->RefreshXP(Callback<int>::To<&PetProfilePopup::PlayLevelUpAnimation>(this),
                          xpPotionParticles->GetTimeToReachTarget(food), counted);
    AudioService::Instance().PlaySoundEffect(xpPotionAudio);
    onPetModified();
}

void PetProfilePopup::EnableXPButtons(bool on) {
    m_XPPotionButton->SetInteractable(on);
    m_SmallXPPotionButton->SetInteractable(on);
}

void PetProfilePopup::PlayLevelUpAnimation() {
    RefreshStats();
    statMoves->Play("Pulse");
    shineAnim->ShowAnimationAndHide();
    levelUpMessage->ShowMessage(Translate("Pet_LevelUp") + "\n" + StarsOfPetLevel(globalContext->Config()));
    petViewLoader->LevelUp();
    AudioService::Instance().PlaySoundEffect(levelUpAudio);
}
