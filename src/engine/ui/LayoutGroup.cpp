#include "engine/template/Values.h"

UI_TEMPLATE(LayoutGroup, gap, pad, align, cross, columns)

namespace {
float Part(Side align) {
    return align == Side::Start ? 0.f : align == Side::End ? 1.f : 0.5f;
}
// Members that fill a row share what is left of it by their values.
float ShareOf(Length length) {
    return length.mode != Length::Fill ? 0 : length.value > 0 ? length.value : 1;
}
float& Along(Vec2& size, bool row) {
    return row ? size.x : size.y;
}
}  // namespace

void LayoutGroup::SetGap(float value) {
    if (value == gap) return;
    gap = value;
    Changed();
}
void LayoutGroup::SetPadding(Insets value) {
    if (value == pad) return;
    pad = value;
    Changed();
}
void LayoutGroup::SetColumns(int count) {
    if (count == columns) return;
    columns = count;
    Changed();
}
void LayoutGroup::SetCellSize(Vec2 newSize) {
    if (newSize == cellSize) return;
    cellSize = newSize;
    Changed();
}
void LayoutGroup::Changed() {
    object->MarkForLayout();
    object->ContentChanged();
}

std::vector<Object*> LayoutGroup::Members() const {
    std::vector<Object*> members;
    for (const auto& child : object->children) {
        if (child->IsActive() && !child->IgnoresLayout()) members.push_back(child.get());
    }
    return members;
}

Vec2 LayoutGroup::LargestOf(const std::vector<Object*>& members) const {
    if (cellSize != Vec2{}) return cellSize;
    Vec2 largest;
    for (Object* member : members) {
        const Vec2 size = member->Measure(-1);
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    }
    return largest;
}

// Members that fill a row learn their width first, as the height of a wrapped text depends on it.
std::vector<Vec2> LayoutGroup::MeasureRow(const std::vector<Object*>& members, float inner) const {
    std::vector<Vec2> sizes;
    float left = inner - gap * static_cast<float>(members.size() - 1);
    float filling = 0;
    for (Object* member : members) {
        const bool fills = member->width.mode == Length::Fill;
        sizes.push_back(fills && inner >= 0 ? Vec2{} : member->Measure(-1));
        filling += ShareOf(member->width);
        if (!fills) left -= std::max(0.f, sizes.back().x);
    }
    // In a row that is too short, members give way that can do with less, such as a text with `fit`.
    constexpr float kRounding = 0.5f;
    for (size_t i = 0; i < members.size() && inner >= 0 && left < -kRounding; ++i) {
        const float wished = sizes[i].x;
        if (members[i]->width.mode == Length::Fill || wished <= 0) continue;
        sizes[i] = members[i]->Measure(std::max(0.f, wished + left));
        left += wished - sizes[i].x;
    }
    if (filling <= 0 || inner < 0) return sizes;
    for (size_t i = 0; i < members.size(); ++i) {
        const float width = std::max(0.f, left) * ShareOf(members[i]->width) / filling;
        if (members[i]->width.mode == Length::Fill) sizes[i] = {width, members[i]->Measure(width).y};
    }
    return sizes;
}

Vec2 LayoutGroup::OnMeasure(float availableWidth) {
    const std::vector<Object*> members = Members();
    const Vec2 padding{pad.left + pad.right, pad.top + pad.bottom};
    const int count = static_cast<int>(members.size());
    if (count == 0) return padding;
    if (kind == Grid) {
        const Vec2 cell = LargestOf(members);
        const int most = std::max<int>(columns, 1), across = std::min(count, most), rows = (count + most - 1) / most;
        return padding + Vec2{cell.x * across + gap * (across - 1), cell.y * rows + gap * (rows - 1)};
    }
    const bool row = kind == Row;
    const float inner = availableWidth < 0 ? availableWidth : availableWidth - padding.x;
    float along = gap * (count - 1), across = 0;
    const std::vector<Vec2> inRow = row ? MeasureRow(members, inner) : std::vector<Vec2>();
    for (size_t i = 0; i < members.size(); ++i) {
        Vec2 size = row ? inRow[i] : members[i]->Measure(inner);
        along += std::max(0.f, Along(size, row));
        across = std::max(across, Along(size, !row));
    }
    return padding + (row ? Vec2{along, across} : Vec2{across, along});
}

void LayoutGroup::Place() {
    const std::vector<Object*> members = Members();
    if (members.empty()) return;
    const Vec2 inner = object->size - Vec2{pad.left + pad.right, pad.top + pad.bottom};
    // Distances are counted from the upper left corner of what the padding leaves.
    const auto put = [&](Object& member, float x, float top, Vec2 size) {
        const Vec2 corner = Vec2{pad.left + x, object->size.y - pad.top - top - size.y} + member.placement.position;
        member.PlaceIn({corner, corner + size});
    };
    if (kind == Grid) {
        PlaceGrid(members, inner, put);
    } else {
        PlaceLine(members, inner, put);
    }
}

template <class Put>
void LayoutGroup::PlaceGrid(const std::vector<Object*>& members, Vec2 inner, Put put) {
    const Vec2 cell = LargestOf(members);
    const int count = static_cast<int>(members.size()), most = std::max<int>(columns, 1),
              rows = (count + most - 1) / most;
    const float top = (inner.y - rows * cell.y - (rows - 1) * gap) * Part(cross);
    for (int i = 0; i < count; ++i) {
        const int row = i / most, inRow = std::min(most, count - row * most);  // a short last row is aligned too
        const float used = inRow * cell.x + (inRow - 1) * gap;
        put(*members[i], (inner.x - used) * Part(align) + (i % most) * (cell.x + gap), top + row * (cell.y + gap),
            cell);
    }
}

template <class Put>
void LayoutGroup::PlaceLine(const std::vector<Object*>& members, Vec2 inner, Put put) {
    const bool row = kind == Row;
    const auto fills = [row](const Object* member, bool along) {
        return (row == along ? member->width : member->height).mode == Length::Fill;
    };
    std::vector<Vec2> sizes, inRow;
    if (row) inRow = MeasureRow(members, inner.x);
    float left = (row ? inner.x : inner.y) - gap * static_cast<float>(members.size() - 1);
    float filling = 0;
    for (size_t i = 0; i < members.size(); ++i) {
        Object* const member = members[i];
        Vec2 size = row ? inRow[i] : member->Measure(inner.x);
        if (!row) size.x = std::min(size.x, inner.x);
        if (fills(member, false)) Along(size, !row) = row ? inner.y : inner.x;
        size = {std::max(size.x, 0.f), std::max(size.y, 0.f)};
        if (fills(member, true)) {
            filling += ShareOf(row ? member->width : member->height);
        } else {
            left -= Along(size, row);
        }
        sizes.push_back(size);
    }
    float at = filling > 0 ? 0 : left * Part(align);
    for (size_t i = 0; i < members.size(); ++i) {
        Vec2 size = sizes[i];
        if (fills(members[i], true)) {
            Along(size, row) = std::max(0.f, left) * ShareOf(row ? members[i]->width : members[i]->height) / filling;
        }
        const float beside = ((row ? inner.y : inner.x) - Along(size, !row)) * Part(cross);
        if (row) {
            put(*members[i], at, beside, size);
        } else {
            put(*members[i], beside, at, size);
        }
        at += Along(size, row) + gap;
    }
}
