// Hands out hidden objects again, in any order. Hide one to give it back:
//
//     pool = ObjectPool<DigMarker>([this] { return markerTemplate.Instantiate(markerParent.get()); });
//     DigMarker* marker = pool.Get();
//     marker->object->SetActive(false);
#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "engine/scene/Object.h"

template <class T>
class ObjectPool {
public:
    using CreateObject = std::function<T*()>;

    ObjectPool() = default;
    explicit ObjectPool(CreateObject createCallback) : createCallback(std::move(createCallback)) {}
    ObjectPool(const ObjectPool&) {}  // a copied screen makes its own
    ObjectPool(ObjectPool&&) = default;
    ObjectPool& operator=(ObjectPool&&) = default;

    T* Get() {
        const auto free = std::find_if(pooledObjects.begin(), pooledObjects.end(), IsFree);
        if (free == pooledObjects.end()) {
            pooledObjects.push_back(createCallback());
            return Shown(pooledObjects.back());
        }
        return Shown(*free);
    }
    void Clear() {
        for (const Ref<T>& pooled : pooledObjects) pooled->object->Destroy();
        pooledObjects.clear();
    }
    int GetNumActiveObjects() const {
        return static_cast<int>(pooledObjects.size() -
                                std::count_if(pooledObjects.begin(), pooledObjects.end(), IsFree));
    }

private:
    static bool IsFree(const Ref<T>& pooled) { return !pooled->object->IsActive(); }
    static T* Shown(const Ref<T>& pooled) {
        pooled->object->SetActive(true);
        return pooled.get();
    }

    CreateObject createCallback;
    std::vector<Ref<T>> pooledObjects;
};
