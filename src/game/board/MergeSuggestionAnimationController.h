// Two items that could be merged lean towards each other when the player has not touched the board for a while.
#pragma once

#include "engine/template/Fields.h"

class MergeGrid;
class MergeGridItemViewBase;

class MergeSuggestionAnimationController final : public Component {
    UI_COMPONENT(MergeSuggestionAnimationController, Component)
public:
    void Init(MergeGrid& board);

protected:
    void OnFrame(float seconds) override;

private:
    using View = MergeGridItemViewBase;
    using Pair = std::pair<Ref<View>, Ref<View>>;

    void OnItemBeginMove(View& view);
    void OnGridItemsChanged();  // the hint is over, and the player is busy
    void OnGridMergeItemMoved();
    std::vector<Pair> FindPossibleMerges() const;
    void DoMergeSuggestionAnim();
    void SuggestedAnimComplete();

    float secondsWaitAfterLastItemMove = 5, timeBetweenAnimations = 3;

    Ref<MergeGrid> grid;
    Pair currentPair;
    int leaning = 0;  // how many of the pair still move
    double timeOfLastMove = 0, timeOfLastAnim = 0;
};
