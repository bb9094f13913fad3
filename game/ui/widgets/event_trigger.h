// An area that tells about everything that a finger does on it.
#pragma once

#include "engine/widget.h"

namespace VX {
using namespace engine;

class EventTrigger : public Widget {
  FIELDS_OF(EventTrigger, Widget)

 public:
  enum Type : int { Down, BeginDrag, Drag, Up, Click, EndDrag };
  Event<Type> Happened;
  void Build(Shape&) override {}
  void OnDown(const Touch&) override { Happened(Down); }
  void OnBeginDrag(const Touch&) override { Happened(BeginDrag); }
  void OnDrag(const Touch&) override { Happened(Drag); }
  void OnUp(const Touch&) override { Happened(Up); }
  void OnClick(const Touch&) override { Happened(Click); }
  void OnEndDrag(const Touch&) override { Happened(EndDrag); }
};
NAMES(EventTrigger::Type, Down, BeginDrag, Drag, Up, Click, EndDrag)
}  // namespace VX
