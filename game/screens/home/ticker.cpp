#include "game/screens/home/ticker.h"

#include "engine/tween.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/session.h"

namespace Live {
REGISTER(HomeTickerAnimation)

void HomeTickerAnimation::StartTickerAnimation() {
  const std::vector<std::string>& news = Session<HomeNews>().TickerNewsList;
  Object()->SetActive(!news.empty());
  if (news.empty() || (news == lines_ && !running_.IsOver())) return;
  lines_ = news;
  running_.Stop();
  running_ = StartTask(Run());
}

Task HomeTickerAnimation::Run() {
  constexpr float slideIn = 0.6f, wait = 4, speed = 60;
  const Ref<GameObject> text = line->Object();
  Thing movement;  // owns the tweens, so that they end with this task
  if (!height_) height_ = text->localPosition.y;
  const float y = *height_, beyond = text->Parent()->Area().size.x;
  text->localPosition = vec3(beyond, y, 0);
  for (;; count_ = (count_ + 1) % lines_.size()) {
    count_ %= lines_.size();  // the list can have become shorter
    line->text = lines_[count_];
    const float width = line->WantedSize().x;
    Animate(&movement, text->localPosition.y, y, slideIn, Ease::OutQuart);
    co_await Animate(&movement, text->localPosition.x, 0, slideIn, Ease::OutQuart);
    co_await Seconds(wait);
    if (width > beyond) {  // its end comes at the pace of a reader
      co_await Animate(&movement, text->localPosition.x, beyond - width, (width - beyond) / speed, Ease::Linear);
      co_await Seconds(wait / 2);
    } else if (lines_.size() == 1) {
      co_return;
    }
    co_await Animate(&movement, text->localPosition.x, -width, width / speed / 4, Ease::InCubic);
    text->localPosition = vec3(0, y - 30, 0);
  }
}
}  // namespace Live
