// Every screen is a scene with one SceneBase at its root, which leads it through the phases of its life:
//
//   OnActiveBegin   it is loaded, and gets ready while nobody sees it
//   OnActiveEnd     it is seen
//   OnActivated     the player has it
//   OnDeactiveBegin, OnDeactiveEnd   it leaves: before the picture is covered, and behind the cover
//
// Other components of a scene take part in a phase by its interface. A phase lasts until all of them are done.
#pragma once

#include "engine/machine.h"
#include "game/framework/words.h"

namespace VX {
struct IOnActiveBegin {
  virtual Task OnActiveBegin() = 0;
};
struct IOnActiveEnd {
  virtual Task OnActiveEnd() = 0;
};
struct IOnActivated {
  virtual void OnActivated() = 0;
};
struct IOnDeactiveBegin {
  virtual Task OnDeactiveBegin() = 0;
};
struct IOnDeactiveEnd {
  virtual Task OnDeactiveEnd() = 0;
};

class SceneBase : public Component,
                  public IOnActiveBegin,
                  public IOnActiveEnd,
                  public IOnActivated,
                  public IOnDeactiveBegin,
                  public IOnDeactiveEnd {
 public:
  bool isStarted = false;  // for others to read

  void Start() override { isStarted = true; }
  Task OnActiveBegin() override {
    co_await Until([this] { return isStarted; });
  }
  Task OnActiveEnd() override { co_return; }
  void OnActivated() override {}
  Task OnDeactiveBegin() override { co_return; }
  Task OnDeactiveEnd() override { co_return; }
};

// Leads its whole scene: all components with the interface of a phase, hidden ones too, and the machines. These get the
// event "VX/SceneBase/OnActiveBegin" and say that they are done by resting in "Finish OnActiveBegin"; the other phases
// have the like. Nobody waits for a machine without the event, nor for any in OnActivated.
class VX_UI_Scene : public SceneBase {
  FIELDS_OF(VX_UI_Scene, SceneBase)

 public:
  Task OnActiveBegin() override;
  Task OnActiveEnd() override;
  void OnActivated() override;
  Task OnDeactiveBegin() override;
  Task OnDeactiveEnd() override;

 private:
  template <class Phase> Task Lead(Task own, Task (Phase::*phase)(), Id event, Id finished);
};

// Runs a task to its end. What it throws is logged and ends only that task.
Task Contained(Task task);
}  // namespace VX
