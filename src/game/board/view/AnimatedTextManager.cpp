#include "game/board/view/AnimatedTextManager.h"

#include "app/GlobalContext.h"
#include "app/LocalisationRepository.h"
#include "engine/motion/Particles.h"
#include "engine/motion/SimpleAnimation.h"
#include "engine/ui/Widgets.h"
#include "ui/currency/CurrencyDisplay.h"
#include "ui/widgets/displays/MessageDisplayer.h"

UI_TEMPLATE(MergeGridAnimatedTextMessage, mergeTextAnimation, mergeMessageText, currencyDisplay, mergeParticles)
UI_TEMPLATE(AnimatedTextManager, messageTemplate)

// ---- One message

void MergeGridAnimatedTextMessage::OnCreated() {
    mergeTextAnimation->onAnimationEnd.Add<&MergeGridAnimatedTextMessage::OnAnimationEnded>(this);
}
void MergeGridAnimatedTextMessage::Play(const std::string& text, Vec2 worldPosition, bool showParticles) {
    mergeMessageText->SetText(text);
    Animate(worldPosition, false);
    if (showParticles) mergeParticles->Restart();
}
void MergeGridAnimatedTextMessage::Play(GlobalContext& context, const CurrencyAmount& amount, Vec2 worldPosition) {
    currencyDisplay->InitDependencies(context);
    currencyDisplay->ShowCurrency(amount, {.iconPrefix = {}, .showSingleAmount = true});
    Animate(worldPosition, true);
}

// The whole message stays within the board, also above the outermost cells.
void MergeGridAnimatedTextMessage::Animate(Vec2 worldPosition, bool showsAmount) {
    mergeMessageText->object->SetActive(!showsAmount);
    currencyDisplay->object->SetActive(showsAmount);
    object->SetWorldPosition(worldPosition);
    const Rect own = object->WorldRect(), board = object->Parent()->WorldRect();
    const float missing = std::max(board.min.x - own.min.x, 0.0f) - std::max(own.max.x - board.max.x, 0.0f);
    object->SetWorldPosition(worldPosition + Vec2{missing, 0});
    PlayToBeRead(*mergeTextAnimation, showsAmount ? std::string_view() : mergeMessageText->GetText());
}
void MergeGridAnimatedTextMessage::OnAnimationEnded() {
    object->SetActive(false);  // back into its pool
}

// ---- All of them

static const char* TextKey(AnimatedTextType type) {
    switch (type) {
        case AnimatedTextType::ItemLevelledUp:
            return "MergeGrid_MergeMessage";
        case AnimatedTextType::OutOfEnergy:
            return "MergeGrid_OutOfEnergyMessage";
        case AnimatedTextType::ItemLocked:
            return "MergeGrid_ItemLockedMessage";
        case AnimatedTextType::CooldownActive:
            return "MergeGrid_ItemCooldownActiveMessage";
        case AnimatedTextType::LockedTile:
            return "MergeGrid_LockedTile";
        case AnimatedTextType::EventOver:
            return "MergeGrid_EventOver";
        case AnimatedTextType::EventComplete:
            return "MergeGrid_EventComplete";
        case AnimatedTextType::CurrencyMax:
            return "MergeGrid_CurrencyMax";
        case AnimatedTextType::NotMaxLevel:
            return "MergeGrid_NotMaxLevel";
        case AnimatedTextType::GridFull:
            return "MergeGrid_GridFull";
        case AnimatedTextType::Currency:
            break;
    }
    return "";
}

void AnimatedTextManager::Init(GlobalContext& context) {
    globalContext = &context;
}
AnimatedTextManager::Messages& AnimatedTextManager::MessagesOf(AnimatedTextType type) {
    const auto create = [this] { return messageTemplate.Instantiate(object); };
    return animatedTextPools.try_emplace(type, create).first->second;
}

void AnimatedTextManager::ShowAnimatedText(AnimatedTextType type, Vec2 worldPosition) {
    Messages& messages = MessagesOf(type);
    const bool isMerge = type == AnimatedTextType::ItemLevelledUp;
    if (!isMerge && messages.GetNumActiveObjects() > 0) return;
    if (!isMerge && refusal) refusal->object->SetActive(false);
    MergeGridAnimatedTextMessage* message = messages.Get();
    message->Play(globalContext->localisation->GetTranslation(TextKey(type)), worldPosition, isMerge);
    if (!isMerge) refusal = message;
}
void AnimatedTextManager::ShowAnimatedCurrencyText(const CurrencyAmount& amount, Vec2 worldPosition) {
    MessagesOf(AnimatedTextType::Currency).Get()->Play(*globalContext, amount, worldPosition);
}
