// How the server draws from weights: it goes along the entries until their sum has reached the drawn number. A draw of
// 0 gives the first one, whatever its weight.
#pragma once

#include <stdexcept>
#include <string>

#include "engine/device/Random.h"

template <class List>
int SumOfWeights(const List& entries) {
    int sum = 0;
    for (const auto& entry : entries) sum += entry.weight;
    return sum;
}

template <class List>
auto EntryAt(const List& entries, int drawn) -> decltype(&*entries.begin()) {  // null: the sum is less
    int sum = 0;
    for (const auto& entry : entries) {
        sum += entry.weight;
        if (sum >= drawn) return &entry;
    }
    return nullptr;
}

template <class List>
auto DrawByWeight(const List& entries) {
    return EntryAt(entries, Random::Below(SumOfWeights(entries)));
}

template <class List>
const auto& AnyOf(const List& entries) {  // all alike; there must be one
    if (std::empty(entries)) throw std::runtime_error("the configuration has nothing to draw from");
    return *std::next(std::begin(entries), Random::Below(static_cast<int>(std::size(entries))));
}
template <class T>
T TakeAny(std::vector<T>& entries) {  // it is gone from them; there must be one
    const auto chosen = entries.begin() + Random::Below(static_cast<int>(entries.size()));
    T taken = *chosen;
    entries.erase(chosen);
    return taken;
}

template <class List>
void Shuffle(List& list) {
    for (size_t left = list.size(); left > 1; --left) {
        std::swap(list[left - 1], list[static_cast<size_t>(Random::Below(static_cast<int>(left)))]);
    }
}

std::string NewGuid();  // in its form with hyphens
