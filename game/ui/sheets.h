// Coloured sheets below a window or a card, which slide out from behind it one after the other.
#pragma once

#include "engine/image.h"
#include "engine/tween.h"

namespace Ui {
using namespace engine;

class Sheets : public Component {
  FIELDS_OF(Sheets, Component, sheets_)

 public:
  void Awake() override;
  void ComeOut();
  void GoBack();

 private:
  void Stop();
  std::vector<Ref<Image>> sheets_;  // from top to bottom
  std::vector<float> places_;
  std::vector<Tween> moves_;
};
}  // namespace Ui
