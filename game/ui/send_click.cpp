#include "game/ui/send_click.h"

#include "engine/button.h"

using namespace engine;

REGISTER(SendClick)

void SendClick::Awake() {
  if (const Ref<Button> button = Object()->Get<Button>())
    button->Clicked.Add(this, [this] {
      if (const Ref<Machine> machine = Object()->GetAbove<Machine>(); machine && event) machine->Send(event);
    });
}
