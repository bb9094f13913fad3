// Named queries of the master data. If a required row is missing, an error is logged:
//
//   if (const MasterCard* card = MasterCardUtility::FetchMasterCard(10101)) ...
//
// MasterDataDatabase returns whole tables. `now` is the server's time.
#pragma once

#include "game/data/master/master_data_database.h"

namespace Live {
// The first row with these values, or none.
template <auto... Members> struct MasterRow {
  const char* missing = nullptr;  // the error message, with placeholders for the values; none: the row is optional

  auto operator()(MasterValue<Members>... values) const {
    const auto row = MasterDataDatabase::FetchOne<Members...>(values...);
    if (missing) Assert(row, missing, values...);
    return row;
  }
};
// All rows with these values. An empty result is an error.
template <auto... Members> struct MasterRows {
  const char* missing;

  auto operator()(MasterValue<Members>... values) const {
    const auto rows = MasterDataDatabase::FetchAll<Members...>(values...);
    Assert(!rows.empty(), missing, values...);
    return rows;
  }
};
// The rows whose start time has passed.
template <auto Time> struct MasterRowsSince {
  using Row = decltype(RowOf(Time));

  std::vector<const Row*> operator()(int64_t now) const {
    std::vector<const Row*> rows;
    for (const Row& row : MasterDataDatabase::FetchAll<Row>())
      if (row.*Time <= now) rows.push_back(&row);
    return rows;
  }
};
// A query with several overloads.
template <class... Ways> struct MasterOverloads : Ways... {
  using Ways::operator()...;
};
template <class... Ways> MasterOverloads(Ways...) -> MasterOverloads<Ways...>;
}  // namespace Live
