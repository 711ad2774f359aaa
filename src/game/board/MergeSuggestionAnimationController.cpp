#include "game/board/MergeSuggestionAnimationController.h"

#include "app/GlobalContext.h"
#include "engine/device/Random.h"
#include "engine/device/Time.h"
#include "engine/motion/Calm.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"

UI_TEMPLATE(MergeSuggestionAnimationController, secondsWaitAfterLastItemMove, timeBetweenAnimations)

void MergeSuggestionAnimationController::Init(MergeGrid& board) {
    grid = &board;
    board.onItemBeginMove.Add<&MergeSuggestionAnimationController::OnItemBeginMove>(this);
    board.onItemLevelUp.Add<&MergeSuggestionAnimationController::OnGridItemsChanged>(this);
    board.onGridReloaded.Add<&MergeSuggestionAnimationController::OnGridItemsChanged>(this);
    board.onNewMergeItem.Add<&MergeSuggestionAnimationController::OnGridMergeItemMoved>(this);
    board.onMergeItemMoved.Add<&MergeSuggestionAnimationController::OnGridMergeItemMoved>(this);
    OnGridMergeItemMoved();
}

void MergeSuggestionAnimationController::OnItemBeginMove(View& view) {
    OnGridMergeItemMoved();
    if (currentPair.first.get() == &view || currentPair.second.get() == &view) OnGridItemsChanged();
}
void MergeSuggestionAnimationController::OnGridMergeItemMoved() {
    timeOfLastMove = Time::Seconds();
}
void MergeSuggestionAnimationController::OnGridItemsChanged() {
    OnGridMergeItemMoved();
    if (leaning == 0) return;
    for (const Ref<View>& view : {currentPair.first, currentPair.second}) {
        if (view) view->StopSuggestedMoveAnimation();
    }
    SuggestedAnimComplete();
}
void MergeSuggestionAnimationController::SuggestedAnimComplete() {
    leaning = 0;
    timeOfLastAnim = Time::Seconds();
    currentPair = {};
}

void MergeSuggestionAnimationController::OnFrame(float) {
    const double now = Time::Seconds();
    if (!grid || leaning > 0 || now <= timeOfLastAnim + timeBetweenAnimations ||
        now <= timeOfLastMove + secondsWaitAfterLastItemMove || !grid->IsSeen() || grid->isAnyItemBeingDragged() ||
        grid->hasPendingSellItem() || Calm::IsForgotten()) {
        return;
    }
    DoMergeSuggestionAnim();
}

std::vector<MergeSuggestionAnimationController::Pair> MergeSuggestionAnimationController::FindPossibleMerges() const {
    const GameConfig& config = grid->Context().Config();
    std::vector<Pair> pairs;
    for (const Ref<View>& receiver : grid->allMergeItemViews()) {
        for (const Ref<View>& other : grid->allMergeItemViews()) {
            if (receiver->mergeItemTO()->CanMerge(*other->mergeItemTO(), config)) pairs.emplace_back(receiver, other);
        }
    }
    return pairs;
}

void MergeSuggestionAnimationController::DoMergeSuggestionAnim() {
    const std::vector<Pair> pairs = FindPossibleMerges();
    const auto first = static_cast<size_t>(Random::Below(static_cast<int>(pairs.size()), Random::Look));
    for (size_t i = 0; i < pairs.size(); ++i) {
        const auto& [one, other] = pairs[(first + i) % pairs.size()];
        if (!one->CanSuggestMove() || !other->CanSuggestMove()) continue;
        currentPair = {one, other};
        leaning = 2;
        const Action done(this, [this] {
            if (leaning > 0 && --leaning == 0) SuggestedAnimComplete();
        });
        one->PlaySuggestedMoveAnimation(*grid->GetCell(*other->mergeItemTO()->position), done);
        other->PlaySuggestedMoveAnimation(*grid->GetCell(*one->mergeItemTO()->position), done);
        return;
    }
    SuggestedAnimComplete();
}
