// Sends an event to the state machine above when the button on its object is clicked.
#include "engine/button.h"
#include "engine/machine.h"

using namespace engine;

namespace {
class SendClick : public Component {
  FIELDS_OF(SendClick, Component, event)

 public:
  EventName event;

  void Awake() override {
    if (const Ref<Button> button = Object()->Get<Button>())
      button->Clicked.Add(this, [this] {
        if (const Ref<Machine> machine = Object()->GetAbove<Machine>(); machine && event) machine->Send(event);
      });
  }
};
REGISTER(SendClick)
}  // namespace
