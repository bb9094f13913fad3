#include "game/screens/music/select/music_name_scroll.h"

#include "testing/canvas.h"

namespace Live {
namespace {
class NameScrolls : public CanvasFixture {};

TEST_F(NameScrolls, ShowTheNextNameAlthoughALongOneWasMoving) {
  const auto title = Show<MusicNameScroll>(R"({"name": "Title", "size": [100, 50],
    "MusicNameScroll": {"inScrollText": "Words"}, "children": {"Words": {"Text": {}}}})");
  const float& x = title->inScrollText->Object()->localPosition.x;
  title->SetText(std::string(200, 'o'));
  StepSeconds(title->moveWaitSecond + 0.5f);
  EXPECT_LT(x, -50);
  title->SetText("o");
  StepSeconds(0.5f);
  EXPECT_EQ(x, 0);
}
}  // namespace
}  // namespace Live
