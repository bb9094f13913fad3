// A canvas of 1280 x 720 units, and views on it that are read from documents.
#pragma once

#include "engine/canvas.h"
#include "engine/platform/screen.h"
#include "testing/documents.h"
#include "testing/fingers.h"
#include "testing/frames.h"

namespace engine {
class CanvasFixture : public testing::Test {
 protected:
  CanvasFixture() {
    Screen::Open({});
    canvas->Add<Canvas>();
  }
  ~CanvasFixture() override {
    canvas->Destroy();
    if (original) original->Destroy();
    World::Step();
  }
  template <class View> Ref<View> Show(std::string_view document) {
    if (original) original->Destroy();
    original = TemplateFrom(document);
    return Copy(original, canvas)->Get<View>();
  }

  Ref<GameObject> canvas = GameObject::Make("canvas"), original;
};
}  // namespace engine
