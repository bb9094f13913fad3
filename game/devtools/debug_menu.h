// A window with lists for developers. Each list is a function in debug_menus.cpp, which is asked again and again while
// it can be seen.
#pragma once

#include <deque>
#include <functional>

#include "engine/canvas.h"
#include "game/framework/words.h"

namespace Live {
struct DebugRow {
  std::string text;                    // may contain tags
  std::function<void()> pressed = {};  // makes it a button
};
struct DebugMenu {
  std::string_view category, name;
  std::vector<DebugRow> (*rows)();
  bool (*isEnabled)() = [] { return true; };  // whether the current scene has anything to show
};
// For a trial, code can add its own: debugMenus.push_back({"Trials", "Doors", [] { return ListDoors(); }});
extern std::deque<DebugMenu>& debugMenus;

class DebugMenuWindow : public Component {
  FIELDS_OF(DebugMenuWindow, Component)

 public:
  void Start() override;
  void Update() override;
  void Select(const DebugMenu& menu);

 private:
  Ref<GameObject> AddRow(const Ref<GameObject>& list, std::function<void()> pressed);
  void Show();
  const DebugMenu* menu_ = nullptr;
  Ref<GameObject> names_, rows_;
  std::vector<DebugRow> shown_;
  double next_ = 0;
};

// Both are for the canvas of the tools.
struct DebugPlace {
  vec2 min{0}, max{1};  // anchors
  vec2 from{0}, to{0};  // offsets from them: of the lower left corner, and of the upper right one
};
Ref<GameObject> AddPlace(std::string name, const Ref<GameObject>& parent, const DebugPlace& place);
Ref<Text> AddText(const Ref<GameObject>& object, float size);
}  // namespace Live
