/*
 * Plays a carousel of three pages in a stepped world, first by its timer, then with made-up
 * touches, and checks which page stands in the window.
 */
#include "game/gallery/slides.h"

#include <cmath>

#include <gtest/gtest.h>

#include "engine/detail/document.h"
#include "engine/world.h"

using namespace engine;

namespace {
TEST(Slides, GoRoundByThemselvesAndWithAFinger) {
  const Json document(R"({"name": "Slides", "size": [300, 100],
    "components": [{"is": "Slides", "with": {"pages": ["A", "B", "C"], "seconds": 1}}],
    "children": [{"name": "A"}, {"name": "B"}, {"name": "C"}]})");
  ObjectDocument object;
  ASSERT_TRUE(ReadDocument(document, object));
  const Ref<GameObject> original = MakeTemplate(object);
  const Ref<GameObject> canvas = GameObject::Make("canvas");
  canvas->Add<Canvas>();
  const Ref<GameObject> slides = Copy(original, canvas);
  const auto run = [](float seconds) {
    for (float t = 0; t < seconds; t += Now.delta) World::Step();
  };
  const auto seen = [&] {  // the only one that stands in the window
    std::string all;
    // A question mark tells that a page is active but a unit or more off the middle, so two pages
    // in mid-move fail the comparison.
    for (const Ref<GameObject>& page : slides->Children())
      if (page->IsActive()) all += page->name + (std::abs(page->localPosition.x) < 1 ? "" : "?");
    return all;
  };
  run(0.5f);
  EXPECT_EQ(seen(), "A");
  run(1);
  EXPECT_EQ(seen(), "B");
  // At 3.5 seconds C and then A have had their turns, which shows the way round.
  run(2);
  EXPECT_EQ(seen(), "A");

  const Ref<Gallery::Slides> widget = slides->Get<Gallery::Slides>();
  const auto swipe = [&](float way) {
    Touch touch;
    touch.position = Canvas::UnitsToPixels({0, 0});
    widget->OnDown(touch);
    // The first drag only notes where the finger took hold; the second one moves.
    widget->OnDrag(touch);
    touch.position = Canvas::UnitsToPixels({way, 0});
    widget->OnDrag(touch);
    widget->OnEndDrag(touch);
    run(0.4f);
  };
  swipe(100);
  EXPECT_EQ(seen(), "C") << "to the right comes the one before";
  swipe(-100);
  EXPECT_EQ(seen(), "A");
  // 20 of 300 units is 0.07 of a page, under the 0.15 that turns one.
  swipe(-20);
  EXPECT_EQ(seen(), "A") << "too little";
  original->Destroy();
  canvas->Destroy();
  World::Step();
}
}  // namespace
