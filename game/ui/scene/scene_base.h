// Every screen is a scene with one SceneBase at its root, which leads it through the phases of its life:
//
//   OnActiveBegin     the scene is loaded, and gets ready while it is invisible
//   OnActiveEnd       the scene has become visible
//   OnActivated       the player can use the scene
//   OnDeactiveBegin   the player leaves the scene, which is still visible
//   OnDeactiveEnd     the scene is covered, and unloaded next
//
// Other components of a scene take part in a phase when they implement its interface. A phase ends when all of them
// have finished.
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

// Runs each phase for its whole scene: for all components with the interface of the phase, hidden ones included, and
// for the state machines. A machine receives the event "VX/SceneBase/OnActiveBegin" and answers by entering the state
// "Finish OnActiveBegin"; the other phases have similar names. A machine without a transition for the event is not
// waited for, and OnActivated waits for no machine.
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

// Runs a task to its end. An exception is logged and ends only that task.
Task Contained(Task task);
}  // namespace VX
