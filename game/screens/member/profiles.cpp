#include "game/screens/member/profiles.h"

#include "game/screens/visitor.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(ProfilePage)
REGISTER(Profiles)

void ProfilePage::Show(const Profile& profile) {
  for (size_t i = 0; i < texts.size(); ++i) texts[i]->Say(profile.texts[i]);
  letters->sprite = profile.letters;
  letters->color = profile.color;
  body->sprite = profile.body;
  body->Object()->localPosition = vec3(-profile.eyes, 0);  // her eyes are where those of the others are
  smile->sprite = profile.smile;
  smile->Object()->localPosition = {profile.face.x, profile.face.y, 0};
  smile->Object()->size = {profile.face.z, profile.face.w};
  for (size_t i = 0; i < gauges.size(); ++i) gauges[i]->anchorMax.x = float(profile.gauges[i / 2]) / 5;
}

void Profiles::Start() {
  for (size_t i = 0; i < choices.size(); ++i) choices[i]->Clicked.Add(this, [this, i] { SlideTo(int(i)); });
  Slid.Add(this, [this](VX::SlideMove, int index) {
    if (!ChoiceOf(index)->IsOn()) Live::SoundUtility::PlaySe(Live::SEConst::Scroll);  // else her face was tapped
  });
  SetData(profiles, Visitor::Instance()->person - 1);
}
void Profiles::OnDestroy() {
  if (const auto sounds = Live::SoundSystem::Manager()) sounds->StopAllVoice();
}

const Ref<Toggle>& Profiles::ChoiceOf(int index) const {
  return choices[size_t(GetDataByIndexFitData(index) - UseDataList().data())];
}
void Profiles::OnFocused(int index) {
  const Profile& profile = *GetDataByIndexFitData(index);
  ChoiceOf(index)->SetOn(true);
  const int person = int(&profile - UseDataList().data()) + 1;
  if (const auto* const card = Live::MasterDataDatabase::FetchOne<&Live::MasterCard::CharacterId>(person))
    LetSpeak(this, *card, Live::LiveSoundManager::CardVoiceType::Profile);
  field->ChangeTo(profile.top, profile.bottom);
}
}  // namespace Live
