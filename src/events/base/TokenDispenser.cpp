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

static constexpr int64_t kMostTokens = 20;

double TokenDispenser::Interval(int64_t tokens) const {
    return std::min<double>(maxTokenDispensingTime / static_cast<double>(std::min(tokens, kMostTokens)),
                            maxIntervalBetweenTokens);
}
float TokenDispenser::SecondsFor(int64_t tokens) const {
    return static_cast<float>(Interval(tokens) * static_cast<double>(std::min(tokens, kMostTokens)));
}

void TokenDispenser::PlayDispenseAnimation(Vec2 startWorldPosition, int64_t tokens, Action onEachAnimationCompleted,
                                           Action onCompletedAnimation) {
    if (tokens <= 0) return onCompletedAnimation();
    tokenAnimatorParent->MoveToFront();
    std::vector<Ref<IconPositionAnimator>> waiting;
    for (int64_t i = 0; i < std::min(tokens, kMostTokens); ++i) {
        IconPositionAnimator& token = *tokenTemplate.Instantiate(tokenAnimatorParent.get());
        if (tokenSize) token.object->SetSize(*tokenSize);
        token.object->SetWorldPosition(startWorldPosition);
        token.image->SetSprite(optionalOverrideSprite);
        waiting.emplace_back(&token);
    }
    StartLastingRoutine(Launch(std::move(waiting), defaultTargetPosition, Interval(tokens),
                               std::move(onEachAnimationCompleted), std::move(onCompletedAnimation)));
}

Routine TokenDispenser::Launch(std::vector<Ref<IconPositionAnimator>> waiting, Vec2 target, double interval,
                               Action onEach, Action onCompleted) {
    const auto flying = std::make_shared<size_t>(waiting.size());
    while (!waiting.empty()) {  // the uppermost first
        const Ref<IconPositionAnimator> token = waiting.back();
        waiting.pop_back();
        const Action arrived(this, [token, flying, onEach] {
            --*flying;
            token->object->Destroy();
            onEach();
        });
        token->uiPositionAnimator->AnimatePosition(target, animationDuration, arrived);
        co_await Wait{interval};
    }
    while (*flying > 0) co_await NextFrame{};
    onCompleted();
}
