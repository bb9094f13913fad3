// The digits of a keyboard press the buttons of a page, as do Backspace and Return.
#include "engine/canvas.h"
#include "engine/touch.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
class KeyPad : public Component {
  FIELDS_OF(KeyPad, Component, digits, erase, done)

 public:
  std::vector<Ref<GameObject>> digits;  // from 0 to 9
  Ref<GameObject> erase, done;

  void Update() override {
    const Ref<Canvas> canvas = Object()->GetAbove<Canvas>();
    std::vector<KeyFinger> keys;
    const auto add = [&](std::string key, const Ref<GameObject>& button) {
      const vec3 middle = button->PointToWorld(vec3(button->Area().min + button->Area().size / 2.0f, 0));
      keys.push_back({std::move(key), vec2(canvas->Object()->PointToLocal(middle))});
    };
    if (!VX::VX_UI_PopupManager::IsAnyShown()) {
      for (size_t i = 0; i < digits.size(); ++i)
        for (const char* const block : {"", "Keypad "}) add(block + std::to_string(i), digits[i]);
      add("Backspace", erase);
      add("Return", done);
      add("Keypad Enter", done);
    }
    if (std::ranges::equal(keys, keys_, {}, &KeyFinger::place, &KeyFinger::place)) return;
    keys_ = keys;
    SetKeyFingers(std::move(keys));
  }
  void OnDisable() override {
    keys_.clear();
    SetKeyFingers({});
  }

 private:
  std::vector<KeyFinger> keys_;
};
REGISTER(KeyPad)
}  // namespace Live
