// A film: pictures that fade into each other while they slowly come nearer or move away, with music. Pictures and music
// that cannot be loaded are left out.
//
//   film_->Ended.Add(this, &MyScreen::GoOn);
//   film_->Play();
#pragma once

#include "game/framework/words.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class Slides : public Component {
  FIELDS_OF(Slides, Component, pictures, music, images_)

 public:
  struct Picture {
    int cardId = 0;
    float seconds = 5;
    FIELDS(Picture, cardId, seconds)
  };
  std::vector<Picture> pictures;
  std::string music;  // a cue
  Event<> Ended;      // once for each Play, unless the film is stopped

  void Play();
  void Stop();
  float Position() const;  // in seconds
  float Length() const;

 private:
  Task Show();
  void Load(size_t index, VX::VX_ImageCustom::EndAction loaded = nullptr);
  const Ref<VX::VX_ImageCustom>& ImageOf(size_t index) const { return images_[index % images_.size()]; }

  std::vector<Ref<VX::VX_ImageCustom>> images_;  // two that take turns
  TaskHandle playing_;
  float before_ = 0;  // seconds of the pictures before the current one
  double since_ = 0;  // when the current one has appeared; 0 while it is loaded
};
}  // namespace Live
