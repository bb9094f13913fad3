#include "game/app/flow/category_singleton.h"

namespace Live {
void CheckCategorySingletons() {
  const auto all = VX::SingletonBehaviourBase::SingletonBehaviourList();  // a copy: some leave it
  for (const Ref<VX::SingletonBehaviourBase>& one : all)
    if (auto* const holder = one ? dynamic_cast<ICategorySingleton*>(one.Get()) : nullptr) holder->Check();
}
}  // namespace Live
