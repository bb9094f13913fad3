// Shows a page while the tab on its object is chosen.
#include "engine/button.h"

using namespace engine;

namespace {
class TabPage : public Component {
  FIELDS_OF(TabPage, Component, page)

 public:
  Ref<GameObject> page;

  void Awake() override {
    const Ref<Toggle> tab = Object()->Get<Toggle>();
    tab->Changed.Add(this, [this](bool isOn) { page->SetActive(isOn); });
    page->SetActive(tab->IsOn());
  }
};
REGISTER(TabPage)
}  // namespace
