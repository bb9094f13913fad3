// An index that finds the rows of a master table by the values of some members.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

namespace Live {
template <class Row, class T> Row RowOf(T Row::*);
template <class Row, class T> T ValueOf(T Row::*);
// The type of a value to search for. Strings are searched for without copying them.
template <auto Member> using MasterValue = std::conditional_t<std::is_same_v<decltype(ValueOf(Member)), std::string>,
                                                              std::string_view, decltype(ValueOf(Member))>;

template <auto Member, auto... More> class MasterIndex {
 public:
  using Row = decltype(RowOf(Member));
  using Key = std::tuple<MasterValue<Member>, MasterValue<More>...>;

  explicit MasterIndex(const std::vector<Row>& table) {
    for (const Row& row : table) rows_.push_back(&row);
    if (!rows_.empty())
      std::qsort(rows_.data(), rows_.size(), sizeof(Row*), Compare);  // compiled once, unlike std::sort
  }
  // The rows are in the order of their table.
  std::span<const Row* const> Find(const Key& key) const { return std::ranges::equal_range(rows_, key, {}, KeyOf); }

 private:
  static Key KeyOf(const Row* row) { return {row->*Member, row->*More...}; }
  static int Compare(const void* a, const void* b) {
    const Row *const one = *static_cast<const Row* const*>(a), *const other = *static_cast<const Row* const*>(b);
    const Key its = KeyOf(one), others = KeyOf(other);
    if (its == others) return one < other ? -1 : one > other;
    return its < others ? -1 : 1;
  }
  std::vector<const Row*> rows_;
};
}  // namespace Live
