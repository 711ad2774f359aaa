// Is it in the list?
#pragma once

#include <algorithm>
#include <iterator>

template <class List, class T>
bool Contains(const List& list, const T& wanted) {
    return std::find(std::begin(list), std::end(list), wanted) != std::end(list);
}
