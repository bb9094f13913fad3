// What the game asks of the master data by name. A row that must exist and does not leaves a line in the log:
//
//   if (const MasterCard* card = MasterCardUtility::FetchMasterCard(10101)) ...
//
// Whole tables, and lists that follow no rule, come from MasterDataDatabase itself. `now` is the server's time.
#pragma once

#include "game/data/master/master_data_database.h"

namespace Live {
// The first row with these values, or none.
template <auto... Members> struct MasterRow {
  const char* missing = nullptr;  // for the log, with the values in it; none: it need not exist

  auto operator()(MasterValue<Members>... values) const {
    const auto row = MasterDataDatabase::FetchOne<Members...>(values...);
    if (missing) Assert(row, missing, values...);
    return row;
  }
};
// All of them; there must be some.
template <auto... Members> struct MasterRows {
  const char* missing;

  auto operator()(MasterValue<Members>... values) const {
    const auto rows = MasterDataDatabase::FetchAll<Members...>(values...);
    Assert(!rows.empty(), missing, values...);
    return rows;
  }
};
// Those whose time has come.
template <auto Time> struct MasterRowsSince {
  using Row = decltype(RowOf(Time));

  std::vector<const Row*> operator()(int64_t now) const {
    std::vector<const Row*> rows;
    for (const Row& row : MasterDataDatabase::FetchAll<Row>())
      if (row.*Time <= now) rows.push_back(&row);
    return rows;
  }
};
// A name that can be asked in several ways.
template <class... Ways> struct MasterOverloads : Ways... {
  using Ways::operator()...;
};
template <class... Ways> MasterOverloads(Ways...) -> MasterOverloads<Ways...>;
}  // namespace Live
