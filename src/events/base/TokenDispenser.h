// Tokens that fly, one after the other, from where they were won to where they count. The template
// TokenDispensers/TournamentTokenDispenser_Generic has the ordinary one:
//
//     dispenser->Init(counter->WorldRect().Center(), sprite);
//     dispenser->PlayDispenseAnimation(chest->WorldPosition(), 5, onEachArrived, onAllArrived);
#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

class GlobalContext;
class IconPositionAnimator;

class TokenDispenser : public Component {
    UI_COMPONENT(TokenDispenser, Component)
public:
    void InitDependencies(GlobalContext& context) { globalContext = &context; }
    void Init(Vec2 worldTarget, Sprite token);
    void SetTransformToCopy(const Object& element);  // from then on tokens are as large

    // Several flights may overlap. Without tokens all have arrived at once.
    void PlayDispenseAnimation(Vec2 startWorldPosition, int64_t tokens, Action onEachAnimationCompleted,
                               Action onCompletedAnimation);

protected:
    virtual void SetUpTokenIcon(IconPositionAnimator& token) const;

    Ref<GlobalContext> globalContext;

private:
    Routine Launch(std::vector<Ref<IconPositionAnimator>> waiting, double interval, Action onEach, Action onCompleted);

    Template<IconPositionAnimator> tokenTemplate;
    Ref<Object> tokenAnimatorParent;
    Sprite optionalOverrideSprite;
    float maxTokenDispensingTime = 1, maxIntervalBetweenTokens = .1f, animationDuration = .5f;  // seconds

    Vec2 defaultTargetPosition;
    std::optional<Vec2> tokenSize;
};
