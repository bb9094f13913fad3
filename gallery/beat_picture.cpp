// Shows bar and beat of a song as numbers, as a runner and as a ring, and measures how far taps are from the beat.
#include <cmath>

#include "engine/engine.h"
#include "engine/frame.h"
#include "engine/text.h"
#include "gallery/song_beat.h"
#include "game/data/texts/message_manager.h"

using namespace engine;

namespace {
class BeatPicture : public Component {
  FIELDS_OF(BeatPicture, Component, beat_, ring_, runner_, bar_, tap_, average_)

 public:
  void Update() override {
    const Gallery::Beats& beats = beat_->GetBeats();
    const double place = beats.PlaceOf(Now.music), whole = std::floor(place);
    const int perBar = beats.beats_per_bar, beat = std::max(0, int(whole));
    bar_->text = Format("{0}<size=34>　{1}/{2}</size>", beat / perBar + 1, beat % perBar + 1, perBar);
    const float way = float(place - whole);
    ring_->Object()->localScale = vec3(Lerp(2.4f, 1.0f, way));
    ring_->color.a = Clamp01(way / 0.15f);
    // The runner passes a post on each beat. After the last one it leaves to the right and comes back from the left.
    const float inBar = float(place - std::floor(place / perBar) * perBar);
    const float width = runner_->Parent()->Area().size.x;
    runner_->localPosition.x = ((inBar + 0.5f) / float(perBar) - 0.5f) * width;
    if (runner_->localPosition.x > width / 2) runner_->localPosition.x -= width;
    for (const Touch& touch : Touches())
      if (touch.phase == Touch::Began) Measure(Now.music - touch.before);
  }

 private:
  void Measure(double moment) {
    const Gallery::Beats& beats = beat_->GetBeats();
    const double off = 1000 * (moment - beats.At(std::max(0, int(std::lround(beats.PlaceOf(moment))))));
    if (moment <= 0 || moment > beats.last_beat + 0.2) return;
    taps_.push_back(off);
    if (taps_.size() > 32) taps_.erase(taps_.begin());
    double sum = 0, squares = 0;
    for (const double tap : taps_) sum += tap;
    const double mean = sum / double(taps_.size());
    for (const double tap : taps_) squares += (tap - mean) * (tap - mean);
    tap_->text = Describe(off);
    average_->text =
        Format("{0}<br>± {1:F1} ms<br>{2}", Describe(mean), std::sqrt(squares / double(taps_.size())), taps_.size());
  }
  static std::string Describe(double off) {
    const auto message = Live::MessageManager::Instance()->GetRawMessage(off < 0 ? "Gallery.Early" : "Gallery.Late");
    return Format(message, std::fabs(off));
  }

  Ref<Gallery::SongBeat> beat_;
  Ref<Image> ring_;
  Ref<GameObject> runner_;
  Ref<Text> bar_, tap_, average_;
  std::vector<double> taps_;  // milliseconds after the beat, of the last 32 taps
};
REGISTER(BeatPicture)
}  // namespace
