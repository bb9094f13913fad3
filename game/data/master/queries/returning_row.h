// Scouts and festivals come back at other times under the same number.
#pragma once

#include <algorithm>
#include <functional>

#include "game/data/master/queries/master_row.h"

namespace Live {
// The row with this value that has begun last. `Begin` is a member or a function.
template <auto Member, auto Begin> struct ReturningRow {
  const char* missing;  // the error message, as in MasterRow

  auto operator()(MasterValue<Member> value, int64_t now) const {
    const auto rows = MasterDataDatabase::FetchAll<Member>(value);
    const auto begun = [=](const auto* row) {
      const int64_t begin = std::invoke(Begin, *row);
      return begin <= now ? begin : -1;
    };
    const auto last = std::ranges::max_element(rows, {}, begun);
    return Assert(last != rows.end(), missing, value) ? *last : nullptr;
  }
};
}  // namespace Live
