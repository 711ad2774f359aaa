// Finds what lies near a place without looking at everything. An item lies in the smallest quarter that holds all of
// it.
//
//     struct Boat : common::QuadTreeItem<Boat> { using QuadTreeItem::QuadTreeItem; };
//
//     common::QuadTree<Boat> sea({0, 0, 1000, 1000}, 10, 5);
//     sea.Insert(boat);                                       // which must outlive its place in the tree
//     for (Boat* boat : sea.Retrieve(common::Circle(200, 300, 50))) ...
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "app/common/Shapes.h"

namespace common {

template <class T>
class QuadTreeItem {
public:
    explicit QuadTreeItem(const Rectangle& bound) : bound(bound) {}

    Rectangle bound;
    std::vector<T*>* parentQuadTreeNodes = nullptr;  // the list that holds it, to take it out again; or none
};

template <class T>
class QuadTree {
public:
    QuadTree(const Rectangle& bounds, size_t maxObjectsBeforeSplitting, int maxLevelsOfDepth, int level = 0)
        : bounds(bounds), maxObjects(maxObjectsBeforeSplitting), maxLevels(maxLevelsOfDepth), level(level) {}

    void Insert(T& item) {
        const int index = Splitted() ? GetIndex(item.bound) : kStraddles;
        if (index != kStraddles) return nodes[static_cast<size_t>(index)]->Insert(item);
        item.parentQuadTreeNodes = &objects;
        objects.push_back(&item);
        if (objects.size() <= maxObjects || level >= maxLevels) return;
        if (!Splitted()) SplitToQuads();
        ReshuffleCurrentLevelObjects();
    }
    void Clear() {
        objects.clear();
        for (auto& node : nodes) node.reset();
    }

    bool Splitted() const { return nodes[0] != nullptr; }
    size_t TotalItemCount() const {
        size_t count = objects.size();
        for (const auto& node : nodes) count += node ? node->TotalItemCount() : 0;
        return count;
    }

    // Gives `handler` each item that the shape meets, those in smaller quarters first, until it returns false. Process
    // then returns false, too.
    template <class Handler>
    bool Process(const Shape& shape, Handler&& handler) const {
        const int index = Splitted() ? GetIndex(shape) : kStraddles;
        for (int i = 0; Splitted() && i < 4; ++i) {
            const QuadTree& node = *nodes[static_cast<size_t>(i)];
            const bool isMet = index == kStraddles ? node.bounds.Intersects(shape) : index == i;
            if (isMet && !node.Process(shape, handler)) return false;
        }
        for (T* item : objects) {
            if (item->bound.Intersects(shape) && !handler(*item)) return false;
        }
        return true;
    }
    std::vector<T*> Retrieve(const Shape& shape) const {
        std::vector<T*> found;
        Process(shape, [&](T& item) {
            found.push_back(&item);
            return true;
        });
        return found;
    }
    template <class Predicate>
    T* RetrieveFirst(const Shape& shape, Predicate&& isWanted) const {
        T* first = nullptr;
        Process(shape, [&](T& item) {
            if (isWanted(item)) first = &item;
            return !first;
        });
        return first;
    }

private:
    static constexpr int kStraddles = -1;

    // 0 and 1 are the upper quarters, 2 and 3 the lower ones, clockwise from the left.
    int GetIndex(const Shape& shape) const {
        const int64_t midX = bounds.x + bounds.myWidth / 2, midY = bounds.y + bounds.myHeight / 2;
        const bool isRight = shape.minX() >= midX, isLeft = shape.minX() + shape.width() <= midX;
        const bool isAbove = shape.minY() >= midY, isBelow = shape.minY() + shape.height() <= midY;
        if ((!isRight && !isLeft) || (!isAbove && !isBelow)) return kStraddles;
        return isAbove ? (isRight ? 1 : 0) : (isRight ? 2 : 3);
    }
    void SplitToQuads() {
        const int64_t left = bounds.myWidth / 2, lower = bounds.myHeight / 2;
        const int64_t right = bounds.myWidth - left, upper = bounds.myHeight - lower;
        const Rectangle quarters[] = {{bounds.x, bounds.y + lower, left, upper},
                                      {bounds.x + left, bounds.y + lower, right, upper},
                                      {bounds.x + left, bounds.y, right, lower},
                                      {bounds.x, bounds.y, left, lower}};
        for (size_t i = 0; i < nodes.size(); ++i) {
            nodes[i] = std::make_unique<QuadTree>(quarters[i], maxObjects, maxLevels, level + 1);
        }
    }
    void ReshuffleCurrentLevelObjects() {
        for (T* item : std::exchange(objects, {})) {
            const int index = GetIndex(item->bound);
            if (index == kStraddles) {
                objects.push_back(item);
            } else {
                nodes[static_cast<size_t>(index)]->Insert(*item);
            }
        }
    }

    const Rectangle bounds;
    const size_t maxObjects;
    const int maxLevels, level;
    std::vector<T*> objects;
    std::array<std::unique_ptr<QuadTree>, 4> nodes;
};

}  // namespace common
