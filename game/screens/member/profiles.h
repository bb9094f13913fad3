// The profiles of the five idols. Each one is a page, and the player can swipe between them.
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "engine/text.h"
#include "game/ui/effects/tint.h"
#include "game/ui/lists/slide_view.h"

namespace Live {
using namespace engine;

struct Profile {
  std::vector<MessageId> texts;  // in the order of ProfilePage::texts_
  Color color, top, bottom;
  Ref<Sprite> letters, body, smile;
  vec2 eyes{0};             // the position of her eyes on the picture, relative to its middle
  vec4 face{0};             // the position and size of her portrait
  std::vector<int> gauges;  // values from 1 to 5
  FIELDS(Profile, texts, color, top, bottom, letters, body, smile, eyes, face, gauges)
};

class ProfilePage : public VX::VX_SlideViewContentsBase {
  FIELDS_OF(ProfilePage, VX_SlideViewContentsBase, texts_, letters_, body_, smile_, gauges_)

 public:
  void Show(const Profile& profile);

 private:
  std::vector<Ref<Text>> texts_;
  Ref<Image> letters_, body_, smile_;
  std::vector<Ref<GameObject>> gauges_;  // two objects for each gauge: its bar and the end of the bar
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
  std::vector<Ref<Toggle>> choices_;  // the portraits that select a page
  Ref<Ui::Tint> field_;
};
}  // namespace Live
