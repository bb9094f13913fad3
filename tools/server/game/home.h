// The login and the home screen tell of everything. Each family adds its part to their answers:
//
//   static const AtLogin login([](Player& player, ResponseHomeLogin& answer) {
//     answer.PlayerGachaDiscountList = Discounts(player);
//   });
//   static const AtHome home([](Player& player, ResponseHomeAccess& answer) {
//     answer.PlayerBadgeInfo->PresentCount = CountPresents(player);
//   });
//
// The parts come in no order. Nobody has to add what he gives the player: those lists are made last.
#pragma once

#include "game/api/records/home.h"
#include "tools/server/game/endpoints.h"

namespace server {
template <class Answer> struct PartOf {
  using Function = void (*)(Player&, Answer&);
  explicit PartOf(Function function) { All().push_back(function); }
  static std::vector<Function>& All() {
    static std::vector<Function> all;
    return all;
  }
};
using AtLogin = PartOf<ResponseHomeLogin>;
using AtHome = PartOf<ResponseHomeAccess>;
}  // namespace server
