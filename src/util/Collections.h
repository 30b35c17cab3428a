#pragma once

#include <algorithm>
#include <functional>
#include <set>
#include <vector>

namespace game {

/// Whether the list begins with the elements of the other.
template <class T>
bool StartsWith(const std::vector<T>& list, const std::vector<T>& beginning) {
    return list.size() >= beginning.size() && std::equal(beginning.begin(), beginning.end(), list.begin());
}

/// The first element of each key, in their order.
template <class T, class TKey>
std::vector<T> DistinctBy(const std::vector<T>& list, TKey key) {
    std::vector<T> distinct;
    std::set<std::decay_t<std::invoke_result_t<TKey, const T&>>> keys;
    for (const T& element : list)
        if (keys.insert(std::invoke(key, element)).second) distinct.push_back(element);
    return distinct;
}

}  // namespace game
