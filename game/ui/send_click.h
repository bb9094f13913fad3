// Sends an event to the state machine above when the button on its object is clicked.
#pragma once

#include "engine/machine.h"

class SendClick : public engine::Component {
  FIELDS_OF(SendClick, engine::Component, event)

 public:
  engine::EventName event;
  void Awake() override;
};
