// The unit of a music video: who stands where, and what she wears. Two idols who are tapped change places; the button
// below each of them shows her next costume.
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/data/session/live_choices.h"
#include "game/screens/music/song_popups.h"

namespace Live {
class VideoUnitScreen : public InstantBehaviour<VideoUnitScreen> {
  FIELDS_OF(VideoUnitScreen, Component, song_, background_, members_)

 public:
  struct Member {
    Ref<Button> button;
    Ref<VX::VX_ImageCustom> picture;
    Ref<GameObject> light;  // below the idol who is chosen to change places
    Ref<Button> change;
    Ref<Text> costume;
    FIELDS(Member, button, picture, light, change, costume)
  };
  void Awake() override;

 private:
  void Show();
  void Tap(size_t member);
  void ChangeCostume(size_t member);
  void Take(std::vector<VideoIdol> idols);

  Ref<SongHead> song_;
  Ref<VX::VX_ImageCustom> background_;
  std::vector<Member> members_;  // from left to right
  std::optional<size_t> chosen_;
};
}  // namespace Live
