#pragma once
// Chance and order in lists. Searching, sorting and reversing are the standard library's.
#include <algorithm>
#include <random>
#include <unordered_set>
#include <vector>

#include "object/error.h"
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

template <class Sequence, class Action>
void ForEach(Sequence&& sequence, Action action) {
  for (auto&& element : sequence) action(element);
}

// Among the elements from `startIndex` to before `endIndex`. Both must be places of the list.
template <class T>
bool ContainsInRange(const std::vector<T>& list, const T& value, int startIndex, int endIndex) {
  if (startIndex < 0 || startIndex >= std::ssize(list)) throw RangeError("startIndex");
  if (endIndex < 0 || endIndex >= std::ssize(list)) throw RangeError("endIndex");
  if (endIndex < startIndex) throw ArgumentError("endIndex");
  return std::count(list.begin() + startIndex, list.begin() + endIndex, value) > 0;
}
// The same; false where the places make no range.
template <class T>
bool ContainsWithin(const std::vector<T>& list, const T& value, int startIndex, int endIndex) {
  return startIndex >= 0 && startIndex < endIndex && endIndex < std::ssize(list) &&
         ContainsInRange(list, value, startIndex, endIndex);
}

// Each value stays where it stands first.
template <class T, class Hash = std::hash<T>>
void RemoveDuplicates(std::vector<T>& list) {
  std::unordered_set<T, Hash> seen;
  std::erase_if(list, [&](const T& value) { return !seen.insert(value).second; });
}
