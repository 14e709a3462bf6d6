#pragma once
// Grid: a table with columns and rows, which can be put in order by any of them.
//
//   recipes = WithSortedColumns(recipes, 0, 1, recipes.Columns());     // by what stands in row 0; column 0 stays first
#include <algorithm>
#include <functional>
#include <numeric>
#include <vector>

#include "object/error.h"

template <class T>
class Grid {
 public:
  Grid() = default;
  Grid(int columns, int rows) : _columns(columns), _rows(rows), _cells(size_t(columns) * size_t(rows)) {}

  int Columns() const { return _columns; }
  int Rows() const { return _rows; }
  T& At(int column, int row) { return _cells[Place(column, row)]; }
  const T& At(int column, int row) const { return _cells[Place(column, row)]; }
  bool operator==(const Grid&) const = default;

 private:
  size_t Place(int column, int row) const {
    if (column < 0 || column >= _columns) throw RangeError("column");
    if (row < 0 || row >= _rows) throw RangeError("row");
    return size_t(column) * size_t(_rows) + size_t(row);
  }
  int _columns = 0, _rows = 0;
  std::vector<T> _cells;  // column by column
};

namespace detail {
// Which line goes where when those from `start` to before `end` are sorted by their keys.
template <class Key, class Less>
std::vector<int> SortedLines(int count, int start, int end, bool hasKeys, const char* keysName, Key key, Less less) {
  if (start < 0 || start >= count) throw RangeError("startIndex");
  if (end < 0 || end > count) throw RangeError("endIndex");
  if (!hasKeys) throw RangeError(keysName);
  std::vector<int> lines(static_cast<size_t>(count));
  std::iota(lines.begin(), lines.end(), 0);
  if (start < end)
    std::stable_sort(lines.begin() + start, lines.begin() + end, [&](int a, int b) { return less(key(a), key(b)); });
  return lines;
}
}  // namespace detail

// The columns from `startIndex` to before `endIndex` in the order of what stands in row `rowIndex`.
template <class T, class Less = std::less<T>>
Grid<T> WithSortedColumns(const Grid<T>& self, int rowIndex, int startIndex, int endIndex, Less less = {}) {
  const std::vector<int> order = detail::SortedLines(
      self.Columns(), startIndex, endIndex, rowIndex >= 0 && rowIndex < self.Rows(), "rowIndex",
      [&](int column) -> const T& { return self.At(column, rowIndex); }, less);
  Grid<T> sorted(self.Columns(), self.Rows());
  for (int column = 0; column < self.Columns(); ++column)
    for (int row = 0; row < self.Rows(); ++row) sorted.At(column, row) = self.At(order[size_t(column)], row);
  return sorted;
}

template <class T, class Less = std::less<T>>
Grid<T> WithSortedRows(const Grid<T>& self, int columnIndex, int startIndex, int endIndex, Less less = {}) {
  const std::vector<int> order = detail::SortedLines(
      self.Rows(), startIndex, endIndex, columnIndex >= 0 && columnIndex < self.Columns(), "columnIndex",
      [&](int row) -> const T& { return self.At(columnIndex, row); }, less);
  Grid<T> sorted(self.Columns(), self.Rows());
  for (int column = 0; column < self.Columns(); ++column)
    for (int row = 0; row < self.Rows(); ++row) sorted.At(column, row) = self.At(column, order[size_t(row)]);
  return sorted;
}

// The same in place.
template <class T, class Less = std::less<T>>
void SortColumns(Grid<T>& self, int rowIndex, int startIndex, int endIndex, Less less = {}) {
  self = WithSortedColumns(self, rowIndex, startIndex, endIndex, less);
}
template <class T, class Less = std::less<T>>
void SortRows(Grid<T>& self, int columnIndex, int startIndex, int endIndex, Less less = {}) {
  self = WithSortedRows(self, columnIndex, startIndex, endIndex, less);
}
