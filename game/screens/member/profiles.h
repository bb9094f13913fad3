// The five, a page each.
#pragma once

#include "game/ui/lists/slide_view.h"
#include "game/ui/tint.h"

namespace Live {
using namespace engine;

struct Profile {
  std::vector<MessageId> texts;  // as they stand on the page
  Color color, top, bottom;
  Ref<Sprite> letters, body, smile;
  vec2 eyes{0};             // in units of the body, from its middle
  vec4 face{0};             // place and size
  std::vector<int> gauges;  // 1 to 5
  FIELDS(Profile, texts, color, top, bottom, letters, body, smile, eyes, face, gauges)
};

class ProfilePage : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(ProfilePage, VX_SlideViewContentsBase, texts_, letters_, body_, smile_, gauges_)

 public:
  void Show(const Profile& profile);

 private:
  std::vector<Ref<Text>> texts_;
  Ref<Image> letters_, body_, smile_;
  std::vector<Ref<GameObject>> gauges_;  // two for each: what is full, and its end
};

class Profiles : public VX::VX_SlideViewDataLayout<ProfilePage, Profile> {
  FIELDS_OF(Profiles, VX_SlideViewDataLayout, profiles_, choices_, field_)

 public:
  void Start() override;
  void OnDestroy() override;

 private:
  void SetUpContents(ProfilePage& page, const Profile& profile) override { page.Show(profile); }
  void OnFocused(int index) override;
  const Ref<Toggle>& ChoiceOf(int index) const;

  std::vector<Profile> profiles_;
  std::vector<Ref<Toggle>> choices_;  // one for each
  Ref<Ui::Tint> field_;
};
}  // namespace Live
