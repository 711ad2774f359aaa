#include "events/base/TokenDispenser.h"

#include "app/GlobalContext.h"
#include "engine/template/Values.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(TokenDispenser, tokenTemplate, tokenAnimatorParent, optionalOverrideSprite, maxTokenDispensingTime,
            maxIntervalBetweenTokens, animationDuration)

void TokenDispenser::Init(Vec2 worldTarget, Sprite token) {
    defaultTargetPosition = worldTarget;
    optionalOverrideSprite = std::move(token);
}
void TokenDispenser::SetTransformToCopy(const Object& element) {
    tokenSize = element.Size();
}
void TokenDispenser::SetUpTokenIcon(IconPositionAnimator& token) const {
    token.image->SetSprite(optionalOverrideSprite);
}

void TokenDispenser::PlayDispenseAnimation(Vec2 startWorldPosition, int64_t tokens, Action onEachAnimationCompleted,
                                           Action onCompletedAnimation) {
    if (tokens <= 0) return onCompletedAnimation();
    tokenAnimatorParent->MoveToFront();
    std::vector<Ref<IconPositionAnimator>> waiting;
    for (int64_t i = 0; i < tokens; ++i) {
        IconPositionAnimator& token = *tokenTemplate.Instantiate(tokenAnimatorParent.get());
        if (tokenSize) token.object->SetSize(*tokenSize);
        token.object->SetWorldPosition(startWorldPosition);
        SetUpTokenIcon(token);
        waiting.emplace_back(&token);
    }
    const double interval =
        std::min(maxTokenDispensingTime / static_cast<double>(tokens), static_cast<double>(maxIntervalBetweenTokens));
    StartLastingRoutine(
        Launch(std::move(waiting), interval, std::move(onEachAnimationCompleted), std::move(onCompletedAnimation)));
}

Routine TokenDispenser::Launch(std::vector<Ref<IconPositionAnimator>> waiting, double interval, Action onEach,
                               Action onCompleted) {
    const auto flying = std::make_shared<size_t>(waiting.size());
    while (!waiting.empty()) {  // the uppermost first
        const Ref<IconPositionAnimator> token = waiting.back();
        waiting.pop_back();
        const Action arrived(this, [token, flying, onEach] {
            --*flying;
            token->object->Destroy();
            onEach();
        });
        token->uiPositionAnimator->AnimatePosition(defaultTargetPosition, animationDuration, arrived);
        co_await Wait{interval};
    }
    while (*flying > 0) co_await NextFrame{};
    onCompleted();
}
