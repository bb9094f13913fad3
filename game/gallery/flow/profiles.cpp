/*
 * Lets profiles slide past as pages, with the choices and the field following the one in focus.
 * Start opens at the person kept in Flow, who counts from 1 while the pages count from 0.
 */
#include "game/gallery/flow/profiles.h"

#include "game/gallery/flow/flow.h"

namespace Gallery {
REGISTER(ProfilePage)
REGISTER(Profiles)

void ProfilePage::Show(const Profile& profile) {
  for (size_t i = 0; i < texts.size(); ++i) texts[i]->text = profile.texts[i].Now();
  letters->sprite = profile.letters;
  letters->color = profile.color;
  body->sprite = profile.body;
  body->Object()->localPosition = vec3(-profile.eyes, 0);  // her eyes are where those of the others are
  smile->sprite = profile.smile;
  smile->Object()->localPosition = {profile.face.x, profile.face.y, 0};
  smile->Object()->size = {profile.face.z, profile.face.w};
  // Two gauges in a row share a value: 0 and 1 both show the first, and 3 of 5 reaches 0.6.
  for (size_t i = 0; i < gauges.size(); ++i) gauges[i]->anchorMax.x = float(profile.gauges[i / 2]) / 5;
}

void Profiles::Start() {
  for (size_t i = 0; i < choices.size(); ++i) choices[i]->Clicked.Add(this, [this, i] { SlideTo(int(i)); });
  SetData(profiles, Flow::Instance()->person - 1);
}
void Profiles::OnFocused(int index) {
  const Profile& profile = *GetDataByIndexFitData(index);
  // The difference of addresses gives the place in the list, which holds only while profile refers
  // into that list and not to a copy.
  choices[size_t(&profile - UseDataList().data())]->SetOn(true);
  field->ChangeTo(profile.top, profile.bottom);
}
}  // namespace Gallery
