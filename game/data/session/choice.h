// What the player has chosen on a page. A choice is a type, so that no page holds it, and who reads it says what is
// offered now. What is not offered is not forgotten.
//
//   struct SongRate : Choice<CostRateType> {};                     // beside the page
//   Choose<SongRate>(CostRateType::Twice);                         // the player has touched it
//   const CostRateType rate = Chosen<SongRate>({Equal, Quadruple});  // what is offered; the first one is the usual one
//
// A choice lasts until the return to the title, a SavedChoice for good. A banner or a menu that means something else
// only leads the player: his own choice is back when he has been at home.
#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "game/data/session/session.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
struct HomeVisits {
  int count = 0;
};
template <class T> struct Lead {
  T value{};
  int visit = 0;
};
template <class T> struct Choice {
  using Value = T;
  std::optional<T> wish;  // none before his first touch
  std::optional<Lead<T>> lead;
  const std::optional<T>& Wish() const { return wish; }
  void Keep(T value) { wish = std::move(value); }
};
// Its place is a member of a record in LocalData.
template <auto record, auto member> struct SavedChoice {
  using Value = std::remove_cvref_t<decltype(LocalData().*record.*member)>;
  std::optional<Lead<Value>> lead;
  static std::optional<Value> Wish() { return LocalDataManager::Instance()->localData.*record.*member; }
  static void Keep(Value value) {
    const auto local = LocalDataManager::Instance();
    local->localData.*record.*member = std::move(value);
    local->Save();
  }
};

// Only for the player's own touch. It also ends a lead.
template <class C> void Choose(typename C::Value value) {
  Session<C>().lead.reset();
  Session<C>().Keep(std::move(value));
}
template <class C> void LeadTo(typename C::Value value) {
  Session<C>().lead = {std::move(value), Session<HomeVisits>().count};
}
template <class C> typename C::Value Chosen(const std::vector<typename C::Value>& offered) {
  const C& its = Session<C>();
  const auto isThere = [&](const auto& value) { return std::ranges::count(offered, value) > 0; };
  if (its.lead && its.lead->visit == Session<HomeVisits>().count && isThere(its.lead->value)) return its.lead->value;
  if (its.Wish() && isThere(*its.Wish())) return *its.Wish();
  return offered.empty() ? typename C::Value() : offered.front();
}
}  // namespace Live
