// What the player does with a finger: taps, drags and drops.
#include "analytics/AnalyticsHelper.h"
#include "app/AudioService.h"
#include "app/GlobalContext.h"
#include "engine/ui/Widgets.h"
#include "game/board/view/MergeGrid.h"
#include "game/board/view/MergeGridCell.h"
#include "game/board/view/MergeGridItemViewBase.h"
#include "game/board/view/MergeGridLayout.h"
#include "schema/board.h"

void MergeGrid::OnItemClicked(View& view) {
    SellPendingItem();
    const MergeItemStatus status = view.mergeItemTO()->mergeItemStatus;
    if (status == MergeItemStatus::Locked) {
        view.PlayMove("Refuse");
        return ShowMessage(AnimatedTextType::ItemLocked, *view.object);
    }
    if (selectedMergeItem() == &view) return DeselectSelectedItem();
    SelectMergeItem(view.mergeItemTO());
}
void MergeGrid::OnItemDoubleClicked(View& view) {
    const Ref<View> tapped = &view;
    onItemDoubleClicked(view);
    if (tapped) UseItem(view);
}

// ---- Where it would go

// A finger on an outer cell may hold the item's middle just outside of the board.
MergeGridCell* MergeGrid::CellAt(Vec2 point) const {
    constexpr float kBeyondTheEdge = 0.5f;  // of a cell
    const Rect board = cellParent->object->WorldRect();
    const float columns = static_cast<float>(width), rows = static_cast<float>(height);
    const float x = (point.x - board.min.x) / board.Size().x * columns;
    const float y = (board.max.y - point.y) / board.Size().y * rows;
    const auto isNear = [](float place, float end) {
        return place >= -kBeyondTheEdge && place <= end + kBeyondTheEdge;
    };
    if (!isNear(x, columns) || !isNear(y, rows)) return nullptr;
    return GetCell(Position(std::clamp(static_cast<int>(x), 0, width - 1),  //
                            std::clamp(static_cast<int>(y), 0, height - 1)));
}

bool MergeGrid::CanMergeInto(const View& view, const MergeGridCell& cell) const {
    const Item receiver = Items().GetMergeItem(cell.position());
    return receiver && receiver->CanMerge(*view.mergeItemTO(), globalContext->Config());
}

// Of the cells that the item leans over, the nearest in which it merges: a drop counts if it misses the twin by less
// than a cell.
MergeGridCell* MergeGrid::TargetOf(const View& view) const {
    constexpr float kOverrideCellEdgeDistance = 0.3f;
    constexpr size_t kNearest = 3;
    const Vec2 place = view.object->WorldPosition();
    MergeGridCell* target = CellAt(place);
    if (!target || CanMergeInto(view, *target)) return target;
    const Rect cell = target->object->WorldRect();
    const Vec2 size = cell.Size(), off = place - cell.Center();
    const bool leansX = std::abs(off.x) > size.x * kOverrideCellEdgeDistance;
    const bool leansY = std::abs(off.y) > size.y * kOverrideCellEdgeDistance;
    if (!leansX && !leansY) return target;
    const Vec2 probe = cell.Center() + Vec2{leansX ? std::copysign(size.x, off.x) : 0,  //
                                            leansY ? std::copysign(size.y, off.y) : 0};
    std::vector<MergeGridCell*> near = GetAdjacentCells(target->position(), true);
    const auto distance = [probe](const MergeGridCell* from) {
        const Vec2 way = from->object->WorldRect().Center() - probe;
        return way.x * way.x + way.y * way.y;
    };
    std::stable_sort(near.begin(), near.end(), [&](auto* a, auto* b) { return distance(a) < distance(b); });
    near.resize(std::min(near.size(), kNearest));
    const auto twin = std::find_if(near.begin(), near.end(), [&](auto* other) { return CanMergeInto(view, *other); });
    return twin == near.end() ? target : *twin;
}

void MergeGrid::MarkMergePartner(MergeGridCell* cell) {
    if (markedPartner.get() == cell) return;
    if (markedPartner) markedPartner->SetMergePartnerVisibility(false);
    markedPartner = cell;
    if (cell) cell->SetMergePartnerVisibility(true);
}

// ---- A drag

void MergeGrid::OnItemLifted(View& view) {
    DeselectSelectedItem();
    SellPendingItem();
    AudioService::Instance().PlaySoundEffect(itemSelectedAudio);
    if (MergeGridCell* home = GetCell(*view.mergeItemTO()->position)) home->SetQuestIndicatorVisibility(false);
    onItemBeginMove(view);
}
void MergeGrid::OnItemDragged(View& view) {
    MergeGridCell* target = TargetOf(view);
    MarkMergePartner(target && CanMergeInto(view, *target) ? target : nullptr);
}

// However it ends, the item is on its way to the cell in which MergeItemService has it, or merged away.
void MergeGrid::OnItemReleased(View& view) {
    MarkMergePartner(nullptr);
    const Item item = view.mergeItemTO();
    MergeGridCell& home = *GetCell(*item->position);
    MergeGridCell* target = TargetOf(view);
    const bool isFree = target && target != &home && !target->IsBeingUncovered();
    const auto drop = isFree ? Items().DropItem(item, target->position()) : MergeItemService::Drop{};
    AudioService& audio = AudioService::Instance();
    switch (drop.result) {
        case DropResult::Refused:
            audio.PlaySoundEffect(isFree ? itemRefusedAudio : itemDroppedAudio);
            view.MoveToCell(home);
            break;
        case DropResult::Moved:
            audio.PlaySoundEffect(itemDroppedAudio);
            home.SetItem(nullptr);
            home.RefreshMergeItem();
            target->SetItem(&view);
            view.MoveToCell(*target);
            break;
        case DropResult::Swapped: {
            audio.PlaySoundEffect(itemDroppedAudio);
            View* other = target->mergeItemView();
            home.SetItem(other);
            target->SetItem(&view);
            if (other) other->MoveToCell(home);
            view.MoveToCell(*target);
            break;
        }
        case DropResult::Merged:
            if (View* receiver = target->mergeItemView()) ShowMerge(view, *receiver, drop.uncovered);
            break;
    }
    onMergeItemMoved(view);
}

void MergeGrid::ShowMerge(View& moved, View& receiver, const MergeItemService::Items& uncovered) {
    const Item item = receiver.mergeItemTO();
    AudioService::Instance().PlaySoundEffectWithPitch(itemMergedAudio, item->level - 1);
    globalContext->analyticsHelper->SurveyCheckShowButton(true, false);
    TakeAway(moved);
    onItemMergedAway(moved);
    receiver.HideCooldown();  // of the item that it was before

    // A merge may have made a generator of it, which needs another kind of view.
    const bool isSameKind = PrototypeFor(*item)->Get<View>()->TypeName() == std::string_view(receiver.TypeName());
    View* grown = isSameKind ? &receiver : ReplaceView(receiver, item);
    if (!grown) return;
    grown->PlayMove("LevelUp");
    GetCell(*item->position)->RefreshMergeItem();
    for (const Item& neighbour : uncovered) {
        View* view = GetView(neighbour);
        if (view && Items().GetMergeItem(*neighbour->position) != neighbour) DestroyItem(*view);
        GetCell(*neighbour->position)->RefreshMergeItem();
        GetCell(*neighbour->position)->UnlockIfRequired();  // whoever merges looks at it, whatever flies above
    }
    if (!uncovered.empty()) AudioService::Instance().PlaySoundEffect(cellUncoveredAudio);
    ShowMessage(AnimatedTextType::ItemLevelledUp, *grown->object);
    if (isSameKind) ShowSpecialParticles(*grown);
    if (Items().LevelOf(*item)->autoBeginCooldown) CheckToSetUpCooldown(*grown);
    StartNewItemCooldownFromQueue();  // the other items may have waited for the cooldown of one of the two
    onItemLevelUp(*grown);
    Items().PostSuccessfulMergeActions(item);
}
