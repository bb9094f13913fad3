// A list of method calls that the document of a scene defines for one of its phases. State machines run it.
//
//   {"is": "VXE_OnActivatedActions", "with": {"events": [{"target": "../Banner", "method": "Turn", "argument": 2}]}}
#pragma once

#include "engine/value.h"
#include "game/framework/words.h"

namespace VX {
class VXE_ActionsBase : public Component {
  FIELDS_OF(VXE_ActionsBase, Component, events)

 public:
  struct Call {
    Ref<GameObject> target;
    std::string method;  // a registered method of one of its components
    Value argument;
    FIELDS(Call, target, method, argument)
  };
  std::vector<Call> events;

  void Invoke() const;
};

class VXE_OnActiveBeginActions : public VXE_ActionsBase {};
class VXE_OnActiveEndActions : public VXE_ActionsBase {};
class VXE_OnActivatedActions : public VXE_ActionsBase {};
class VXE_OnDeactiveBeginActions : public VXE_ActionsBase {};
class VXE_OnDeactiveEndActions : public VXE_ActionsBase {};
}  // namespace VX
