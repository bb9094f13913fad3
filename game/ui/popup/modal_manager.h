// Blocks all touches on screens and popups while an operation must not be disturbed:
//
//   VX_UI_ModalManager::Instance()->SetActiveModal(ModalType::Server, true);
//
// Each type is a separate reason, and the screen is blocked while at least one is on. A type does not count how often
// it was switched on. A task uses Live::Blocked, which ends its block however the task ends. Those blocks count: one
// that ends leaves the others of its type.
#pragma once

#include <limits>
#include <set>
#include <type_traits>

#include "game/framework/singleton.h"
#include "game/ui/popup/modal_layer.h"

namespace VX {
// The game's own types, LIVEModalType, are small positive numbers. Popup: there are popups to come, and only those that
// are shown can be touched.
enum class ModalType { Common = std::numeric_limits<int>::min() + 1, Popup, Server, System, Debug, Download };
NAMES(ModalType, Common, Popup, Server, System, Debug, Download)

class VX_UI_ModalManager final : public SingletonBehaviour<VX_UI_ModalManager> {
 public:
  template <class Type> void SetActiveModal(Type type, bool isActive) {
    static_assert(std::is_enum_v<Type>);
    if (!isActive) on_.erase(int(type));
    else if (!on_.contains(int(type))) on_.insert(int(type));
  }
  void Block(int type) { on_.insert(type); }
  void Unblock(int type) {
    if (const auto one = on_.find(type); one != on_.end()) on_.erase(one);
  }
  bool IsAnyOn() const { return on_.size() > on_.count(int(ModalType::Popup)); }  // nothing at all can be touched
  bool IsActiveModal() const;  // also while a popup loads, opens or closes

 protected:
  void OnInitialize() override;

 private:
  std::multiset<int> on_;
};
}  // namespace VX

namespace Live {
enum class LIVEModalType {
  SceneChangeModal = 1,
  WakeUp,
  ProjectStart,
  CacheClear = 5,
  CardVoiceDownload,
  Footer,
  Spinner,
};
NAMES(LIVEModalType, SceneChangeModal, WakeUp, ProjectStart, CacheClear, CardVoiceDownload, Footer, Spinner)

// Blocks all touches for one reason as long as the object exists.
class [[nodiscard]] Blocked {
 public:
  template <class Type> explicit Blocked(Type type) : type_(int(type)) {
    VX::VX_UI_ModalManager::Instance()->Block(type_);
  }
  ~Blocked() {
    if (VX::VX_UI_ModalManager::Exist()) VX::VX_UI_ModalManager::Instance()->Unblock(type_);
  }
  Blocked(const Blocked&) = delete;

 private:
  const int type_;
};
}  // namespace Live
