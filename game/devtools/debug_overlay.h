// A line at the top of the screen that tells what the game costs, with a bar for each of the last frames. A touch on it
// opens the developer menu.
#pragma once

#include <array>

#include "game/devtools/debug_menu.h"

namespace Live {
// One bar for the time of a frame, without waiting for the graphics processor. The line is the time that a frame has.
class PerformanceMeter : public Widget {
  FIELDS_OF(PerformanceMeter, Widget)

 public:
  bool Listens() const override { return false; }
  void Update() override;
  void Build(Shape& shape) override;

 private:
  struct Bar {
    float world = 0, drawing = 0;  // seconds
  };
  std::array<Bar, 60> bars_;
  size_t next_ = 0;
  int64_t pictures_ = 0;
};

class DebugOverlay : public Component {
  FIELDS_OF(DebugOverlay, Component)

 public:
  static void Switch();  // opens or closes it, together with the menu
  static void Open();
  void Start() override;
  void Update() override;
  void SwitchMenu();
  static Task ShowMenu(std::string name);

 private:
  void ShowFigures();
  Ref<Text> text_;
  Ref<GameObject> canvas_, menu_;
  double since_ = 0, next_ = 0;  // real time
  int64_t pictures_ = 0;
  float picturesPerSecond_ = 0;
};
// Opens the developer menu with the log when there is a new error. The log has a switch for it.
class DebugOnErrorCallBack : public Component {
  FIELDS_OF(DebugOnErrorCallBack, Component)

 public:
  static inline bool enable = false;
  static void Switch();
  void Awake() override;
  void Update() override;

 private:
  int errors_ = 0;
};
}  // namespace Live
