#include "game/screens/music/select/music_name_scroll.h"

#include "engine/tween.h"

namespace Live {
REGISTER(MusicNameScroll)

void MusicNameScroll::SetText(const std::string& text) {
  inScrollText->text = text;
  OnEnable();
}
void MusicNameScroll::OnEnable() {
  scrolling_.Stop();
  inScrollText->Object()->localPosition.x = 0;
  inScrollText->color.a = 1;
  const float text = inScrollText->WantedSize().x, frame = Object()->Area().size.x;
  if (text > frame && Object()->IsActiveInHierarchy()) scrolling_ = StartTask(Scroll(text, frame));
}
Task MusicNameScroll::Scroll(float text, float frame) {
  const Ref<GameObject> moved = inScrollText->Object();
  Thing movement;  // owns the tweens, so that they end with this task
  const auto moveTo = [&](float x, float seconds) {
    return Animate(&movement, moved->localPosition.x, x, seconds, Ease::Linear);
  };
  for (;;) {
    co_await Seconds(moveWaitSecond);
    if (backScrollType == ScrollBackType::Right) {
      co_await moveTo(frame - text, (text - frame) / moveTextPerSecond);
      co_await Seconds(0.5f);
      co_await moveTo(0, moveReturnTime);
      continue;
    }
    co_await moveTo(-text, text / moveTextPerSecond);
    if (backScrollType == ScrollBackType::Left) {
      moved->localPosition.x = frame;
      co_await moveTo(0, moveReturnTime * frame / text);
    } else {
      moved->localPosition.x = 0;
      inScrollText->color.a = 0;
      co_await Animate(&movement, inScrollText->color.a, 1, moveReturnTime);
    }
  }
}
}  // namespace Live
