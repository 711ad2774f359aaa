// Tokens that fly, one after the other, from where they were won to where they count:
//
//     dispenser = TokenDispenser::Create(*globalContext, object);
//     dispenser->Init(counter->WorldRect().Center(), sprite);
//     dispenser->PlayDispenseAnimation(chest->WorldPosition(), 5, onEachArrived, onAllArrived);
#pragma once

#include "engine/core/Callback.h"
#include "engine/draw/Sprite.h"
#include "engine/template/Fields.h"

class GlobalContext;
class IconPositionAnimator;

class TokenDispenser final : public Component {
    UI_COMPONENT(TokenDispenser, Component)
public:
    // Some events have their own. Null: there is no template.
    static TokenDispenser* Create(const GlobalContext& context, Object* parent, const std::string& eventId = {});

    // The action comes for each token shortly before it arrives: what counts it may begin to move.
    void Init(Vec2 worldTarget, Sprite token, Action onEachComingUp = {});
    void SetTokenSize(std::optional<Vec2> size) { tokenSize = size; }  // none: as in the template
    float SecondsFor(int64_t tokens) const;                            // from the first that arrives to the last
    double Interval(int64_t tokens) const;                             // from one to the next

    // Several flights may overlap. Without tokens all have arrived at once; of very many only some are seen.
    void PlayDispenseAnimation(Vec2 startWorldPosition, int64_t tokens, Action onEachAnimationCompleted,
                               Action onCompletedAnimation);

private:
    Routine Launch(std::vector<Ref<IconPositionAnimator>> waiting, Action onEach, Action onCompleted);

    Template<IconPositionAnimator> tokenTemplate;
    Ref<Object> tokenAnimatorParent;
    float maxTokenDispensingTime = 1, maxIntervalBetweenTokens = .1f;  // seconds: for all launches, and between two
    float animationDuration = .5f;                                     // of one flight

    Vec2 target;
    Sprite picture;
    Action comingUp;
    std::optional<Vec2> tokenSize;
};
