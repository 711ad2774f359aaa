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
    float SecondsFor(int64_t tokens) const;          // from the first that arrives to the last

    // Several flights may overlap. Without tokens all have arrived at once; of very many only some are seen.
    void PlayDispenseAnimation(Vec2 startWorldPosition, int64_t tokens, Action onEachAnimationCompleted,
                               Action onCompletedAnimation);

private:
    double Interval(int64_t tokens) const;
    Routine Launch(std::vector<Ref<IconPositionAnimator>> waiting, Vec2 target, double interval, Action onEach,
                   Action onCompleted);

    Template<IconPositionAnimator> tokenTemplate;
    Ref<Object> tokenAnimatorParent;
    Sprite optionalOverrideSprite;
    float maxTokenDispensingTime = 1, maxIntervalBetweenTokens = .1f, animationDuration = .5f;  // seconds

    Vec2 defaultTargetPosition;
    std::optional<Vec2> tokenSize;
    Ref<GlobalContext> globalContext;
};
