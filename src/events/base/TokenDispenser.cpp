#include "events/base/TokenDispenser.h"

#include "app/GlobalContext.h"
#include "app/Pools.h"
#include "config/GameConfigConstants.h"
#include "engine/core/After.h"
#include "engine/device/Time.h"
#include "engine/ui/Widgets.h"
#include "ui/effects/UIPositionAnimator.h"

UI_TEMPLATE(TokenDispenser, tokenTemplate, tokenAnimatorParent, maxTokenDispensingTime, maxIntervalBetweenTokens,
            animationDuration)

TokenDispenser* TokenDispenser::Create(const GlobalContext& context, Object* parent, const std::string& eventId) {
    using namespace GameConfigConstants;
    const PrefabPool& prefabs = *context.prefabPool;
    const Object* own = eventId.empty() ? nullptr : prefabs.LoadPrefab(TokenDispenserPrefabPrefixPath + eventId);
    const Object* prefab = own ? own : prefabs.LoadPrefab(TokenDispenserGenericPrefabPath);
    return prefab ? Instantiate<TokenDispenser>(*prefab, parent) : nullptr;
}

void TokenDispenser::Init(Vec2 worldTarget, Sprite token, Action onEachComingUp) {
    target = worldTarget;
    picture = std::move(token);
    comingUp = std::move(onEachComingUp);
}

static constexpr int64_t kMostTokens = 100;

double TokenDispenser::Interval(int64_t tokens) const {
    return std::min(maxTokenDispensingTime / static_cast<double>(std::min(tokens, kMostTokens)),
                    static_cast<double>(maxIntervalBetweenTokens));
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
        token.image->SetSprite(picture);
        waiting.emplace_back(&token);
    }
    StartLastingRoutine(
        Launch(std::move(waiting), std::move(onEachAnimationCompleted), std::move(onCompletedAnimation)));
}

Routine TokenDispenser::Launch(std::vector<Ref<IconPositionAnimator>> waiting, Action onEach, Action onCompleted) {
    constexpr float kComesUp = .75f;  // of its way
    const Vec2 goal = target;         // the next flight may have another
    const Action each = comingUp;
    const double interval = Interval(static_cast<int64_t>(waiting.size())), start = Time::Seconds();
    const auto flying = std::make_shared<size_t>(waiting.size());
    for (int launched = 0; !waiting.empty(); ++launched) {  // the uppermost first
        while (Time::Seconds() < start + launched * interval) co_await NextFrame{};
        const Ref<IconPositionAnimator> token = waiting.back();
        waiting.pop_back();
        const Action arrived(this, [token, flying, onEach] {
            --*flying;
            token->object->Destroy();
            onEach();
        });
        token->uiPositionAnimator->AnimatePosition(goal, animationDuration, arrived);
        if (each) StartLastingRoutine(After(Wait{animationDuration * kComesUp}, each));
    }
    while (*flying > 0) co_await NextFrame{};
    onCompleted();
}
