#include "game/quests/QuestView.h"

#include <cmath>

#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "app/TextFormatSettings.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Button.h"
#include "game/board/MergeItemInfoPopup.h"
#include "game/quests/QuestActions.h"
#include "model/CurrencyHelper.h"
#include "schema/config.h"
#include "schema/config_types.h"
#include "schema/currency_types.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/effects/AnimatedQuestCharacter.h"
#include "ui/widgets/displays/MergeItemDisplay.h"
#include "ui/widgets/layout/CanvasHelper.h"
#include "ui/widgets/lists/ListItemAnimator.h"

UI_TEMPLATE(QuestItemDisplay, mergeItemDisplay, requiredByQuestObject)
UI_CALLS(QuestItemDisplay, OnClicked)
UI_TEMPLATE(QuestView, mergeItemDisplayParent, questRewardDisplayParent, animatedCharacterParent, questPetBadge,
            claimGlow, card, claimRewardParent, typeLooks, itemDisplayTemplate, rewardDisplayTemplate,
            claimRewardTemplate, bonusCoinText, shieldReplacementText, claimShieldText, m_CompleteQuestButton,
            cardMoves, questPetBadgeAnimation, questCompleteAudio)

// ---- A wanted item

void QuestItemDisplay::Init(GlobalContext& context, const std::string& groupIdAndLevel) {
    globalContext = &context;
    itemId = groupIdAndLevel;
    mergeItemDisplay->ShowMergeItem(itemId, context);
}
void QuestItemDisplay::SetPresent(bool isOnBoard) {
    requiredByQuestObject->SetActive(isOnBoard);
}
void QuestItemDisplay::OnClicked() {
    MergeItemInfoPopup::Show(*globalContext, itemId);
}

// ---- The card

void QuestView::Init(GlobalContext& context, const Shared<QuestTemplate>& wanted) {
    quest = wanted;
    object->name = wanted->questId;
    for (const protobuf::Str& itemId : wanted->itemLevelsRequired) {
        itemDisplays.push_back(itemDisplayTemplate.Instantiate(mergeItemDisplayParent.get()));
        itemDisplays.back()->Init(context, itemId.str());
    }
    const auto type = static_cast<size_t>(wanted->backgroundType);
    for (size_t i = 0; i < typeLooks.size(); ++i) typeLooks[i]->SetActive(i == (type < typeLooks.size() ? type : 0));
    m_CompleteQuestButton->SetAction<&QuestView::OnDeliverClicked>(this);
    ShowRewards(context);
    ShowGiver(context);

    constexpr float kWidthOfRest = 146, kWidthOfItem = 87, kWidthOfReward = 134;
    const float items = kWidthOfItem * static_cast<float>(std::max<size_t>(itemDisplays.size(), 2));
    const float rewards = kWidthOfReward * static_cast<float>(wanted->rewardKeys.size());
    object->SetWidth(kWidthOfRest + std::max(items, rewards));
}

void QuestView::ShowRewards(GlobalContext& context) {
    for (const CurrencyAmount& reward : GetQuestRewards(context, *quest)) {
        const CurrencyTemplate* currency = context.Config().GetCurrencyById(reward.currencyTemplateId);
        if (currency && currency->currencyType == CurrencyType::Shields) {
            // A player without room for another shield gets energy in its place.
            const std::string energy =
                CurrencyHelper::FormatCurrencyAmount(PlayerCurrencyServiceV2::CalcUsedEnergyQuest(*quest));
            const std::string inEnergy = TextFormatSettings::ApplyMaterialToTextForCurrency(
                "+" + energy + " <sprite name=inventory_energy>", CurrencyType::Energy);
            for (const auto& text : {shieldReplacementText, claimShieldText}) {
                text->object->SetActive(true);
                text->SetText("+" + CurrencyHelper::FormatCurrencyAmount(reward.amount) +
                              " <sprite name=" + currency->iconName + ">/" + inEnergy);
            }
            continue;
        }
        for (const auto& display : {claimRewardTemplate.Instantiate(claimRewardParent.get()),
                                    rewardDisplayTemplate.Instantiate(questRewardDisplayParent.get())}) {
            display->InitDependencies(context);
            display->ShowCurrency(reward, {.iconPrefix = "inventory_", .showSingleAmount = true});
        }
    }
}

void QuestView::ShowGiver(const GlobalContext& context) {
    constexpr const char *kFolder = "QuestGivers/", *kAnybody = "mayor_quest";
    const std::string name = quest->questGiverSpriteName.empty() ? kAnybody : quest->questGiverSpriteName.str();
    const Object* figure = context.prefabPool->LoadPrefab(kFolder + name);
    if (!figure) return;
    questGiverCharacter = Instantiate<AnimatedQuestCharacter>(*figure, animatedCharacterParent.get());
    questGiverCharacter->Init();
}

void QuestView::SetMergeItemPresent(std::string_view groupIdAndLevel, int numberPresent) {
    int change = 0;
    for (const auto& display : itemDisplays) {
        if (display->ItemId() != groupIdAndLevel) continue;
        const bool isPresent = numberPresent-- > 0;
        change += isPresent - display->IsPresent();
        display->SetPresent(isPresent);
    }
    if (questGiverCharacter && change != 0) questGiverCharacter->NumMergeItemsChanged(change);
}

void QuestView::SetComplete(bool isComplete) {
    if (std::exchange(complete, isComplete) == isComplete) return;
    m_CompleteQuestButton->object->SetActive(isComplete);  // the button shows the rewards itself
    questRewardDisplayParent->SetActive(!isComplete);
    claimGlow->SetActive(isComplete);
    if (isComplete && questGiverCharacter) questGiverCharacter->AllQuestItemsFound();
}
void QuestView::SetBonusCoins(int64_t coins) {
    questPetBadge->SetActive(coins > 0);
    bonusCoinText->SetText("+" + CurrencyHelper::FormatCurrencyAmountLongForm(coins));
}
void QuestView::PulseQuestPetIcon() {
    if (questPetBadge->IsActiveInTree()) questPetBadgeAnimation->Play("Pulse");
}

Vec2 QuestView::GetItemViewPosition(std::string_view groupIdAndLevel, int index) const {
    for (const auto& display : itemDisplays) {
        if (display->ItemId() == groupIdAndLevel && index-- == 0) return display->object->WorldRect().Center();
    }
    return object->WorldRect().Center();
}

void QuestView::OnDeliverClicked() {
    if (complete && !hiding) onCompleteQuestButtonClicked(*this);
}

void QuestView::SlideFrom(float worldX) {
    card->pose.move.x += (worldX - object->WorldPosition().x) / CanvasHelper::CanvasScale(*object);
}
void QuestView::OnAnimate(float seconds) {
    float& slide = card->pose.move.x;
    if (slide == 0) return;
    constexpr float kPerSecond = 12;
    slide *= std::exp(-kPerSecond * seconds);
    if (std::abs(slide) < 1) slide = 0;
}

void QuestView::PlayAppearAnimation() {
    card->pose.move.x = 0;  // where it belongs: only those that were there slide
    cardMoves->Play("Appear");
}
bool QuestView::IsComingOrGoing() const {
    return hiding || cardMoves->IsPlaying();
}
void QuestView::PlayHideAnimation(Action whenGone) {
    constexpr float kSeconds = 1.1f;  // the giver is glad first
    hiding = true;
    m_CompleteQuestButton->object->SetActive(false);
    questRewardDisplayParent->SetActive(true);
    claimGlow->SetActive(false);
    cardMoves->Play("Hide");
    if (questGiverCharacter) questGiverCharacter->QuestClaimed();
    AudioService::Instance().PlaySoundEffect(questCompleteAudio);
    object->Get<ListItemAnimator>()->Disappear(kSeconds, true, std::move(whenGone));
}
