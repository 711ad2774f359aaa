// Short messages that rise where something happened on the board: a merge, a refusal, an amount.
//
//     animatedTextManager->ShowAnimatedText(AnimatedTextType::GridFull, view.object->WorldPosition());
#pragma once

#include <map>

#include "engine/template/Fields.h"
#include "schema/currency.h"
#include "ui/widgets/lists/ObjectPool.h"

class CurrencyDisplay;
class GlobalContext;

enum class AnimatedTextType {
    ItemLevelledUp,
    OutOfEnergy,
    ItemLocked,
    Currency,
    CooldownActive,
    LockedTile,
    EventOver,
    CurrencyMax,
    NotMaxLevel,
    GridFull,
    EventComplete
};

class MergeGridAnimatedTextMessage final : public Component {
    UI_COMPONENT(MergeGridAnimatedTextMessage, Component)
public:
    void Play(const std::string& text, Vec2 worldPosition, bool showParticles);
    void Play(GlobalContext& context, const CurrencyAmount& amount, Vec2 worldPosition);

protected:
    void OnCreated() override;

private:
    void Animate(Vec2 worldPosition, bool showsAmount);
    void OnAnimationEnded();

    Ref<SimpleAnimation> mergeTextAnimation;
    Ref<Text> mergeMessageText;
    Ref<CurrencyDisplay> currencyDisplay;
    Ref<Particles> mergeParticles;
};

class AnimatedTextManager final : public Component {
    UI_COMPONENT(AnimatedTextManager, Component)
public:
    void Init(GlobalContext& context);

    // Several merge messages can show at once, with sparkles, but only the last refusal.
    void ShowAnimatedText(AnimatedTextType type, Vec2 worldPosition);
    void ShowAnimatedCurrencyText(const CurrencyAmount& amount, Vec2 worldPosition);

private:
    using Messages = ObjectPool<MergeGridAnimatedTextMessage>;
    Messages& MessagesOf(AnimatedTextType type);

    Template<MergeGridAnimatedTextMessage> messageTemplate;

    Ref<GlobalContext> globalContext;
    std::map<AnimatedTextType, Messages> animatedTextPools;
    Ref<MergeGridAnimatedTextMessage> refusal;  // the last one
};
