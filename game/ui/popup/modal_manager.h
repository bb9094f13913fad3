// Keeps all touches from screens and popups while something goes on that must not be disturbed:
//
//   VX_UI_ModalManager::Instance()->SetActiveModal(ModalType::Server, true);
//
// Each type is a reason of its own, and the screen is free when none is on. A type does not count how often it was
// switched on.
#pragma once

#include <limits>
#include <set>
#include <type_traits>

#include "game/framework/singleton.h"
#include "game/ui/popup/modal_layer.h"

namespace VX {
// The game's own types are small positive numbers.
enum class ModalType { Common = std::numeric_limits<int>::min() + 1, Popup, Server, System, Debug, Download };
NAMES(ModalType, Common, Popup, Server, System, Debug, Download)

class VX_UI_ModalManager final : public SingletonBehaviour<VX_UI_ModalManager> {
 public:
  template <class Type> void SetActiveModal(Type type, bool isActive) {
    static_assert(std::is_enum_v<Type>);
    if (isActive) on_.insert(int(type));
    else on_.erase(int(type));
  }
  bool IsAnyOn() const { return !on_.empty(); }
  bool IsActiveModal() const;  // whether nothing can be touched: a type is on, or a popup comes, opens or closes

 protected:
  void OnInitialize() override;

 private:
  std::set<int> on_;
};
}  // namespace VX
