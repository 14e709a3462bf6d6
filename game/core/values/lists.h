#pragma once
// Chance and order in lists. Searching, sorting and reversing are the standard library's.
#include <algorithm>
#include <random>
#include <unordered_set>
#include <vector>

#include "object/random.h"

// A value as constructed for an empty list.
template <class List>
auto GetRandom(const List& list) -> std::ranges::range_value_t<List> {
  const int count = int(std::ranges::size(list));
  if (count == 0) return {};
  return list[size_t(Random::Range(0, count))];
}

// Leaves the game's own sequence of random numbers alone.
template <class List>
void Shuffle(List& list) {
  std::ranges::shuffle(list, std::mt19937(Random::FreshSeed()));
}

// Each value stays where it stands first.
template <class T, class Hash = std::hash<T>>
void RemoveDuplicates(std::vector<T>& list) {
  std::unordered_set<T, Hash> seen;
  std::erase_if(list, [&](const T& value) { return !seen.insert(value).second; });
}
