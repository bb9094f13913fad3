#include "game/screens/member/profiles.h"

#include "game/data/master/queries/cards.h"
#include "game/screens/visitor.h"
#include "game/sound/sound_system.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(ProfilePage)
REGISTER(Profiles)

void ProfilePage::Show(const Profile& profile) {
  for (size_t i = 0; i < texts_.size(); ++i) texts_[i]->Say(profile.texts[i]);
  letters_->sprite = profile.letters;
  letters_->color = profile.color;
  body_->sprite = profile.body;
  body_->Object()->localPosition = vec3(-profile.eyes, 0);  // her eyes are where those of the others are
  smile_->sprite = profile.smile;
  smile_->Object()->localPosition = {profile.face.x, profile.face.y, 0};
  smile_->Object()->size = {profile.face.z, profile.face.w};
  for (size_t i = 0; i < gauges_.size(); ++i) gauges_[i]->anchorMax.x = float(profile.gauges[i / 2]) / 5;
}

void Profiles::Start() {
  for (size_t i = 0; i < choices_.size(); ++i) choices_[i]->Clicked.Add(this, [this, i] { SlideTo(int(i)); });
  Slid.Add(this, [this](VX::SlideMove, int index) {
    if (!ChoiceOf(index)->IsOn()) SoundUtility::PlaySe(SEConst::Scroll);  // else her face was tapped
  });
  SetData(profiles_, Visitor::Instance()->person - 1);
}
void Profiles::OnDestroy() {
  if (const auto sounds = SoundSystem::Manager()) sounds->StopAllVoice();
}

const Ref<Toggle>& Profiles::ChoiceOf(int index) const {
  return choices_[size_t(GetDataByIndexFitData(index) - UseDataList().data())];
}
void Profiles::OnFocused(int index) {
  const Profile& profile = *GetDataByIndexFitData(index);
  ChoiceOf(index)->SetOn(true);
  const int person = int(&profile - UseDataList().data()) + 1;
  if (const auto* const card = MasterDataDatabase::FetchOne<&MasterCard::CharacterId>(person))
    LetSpeak(this, *card, LiveSoundManager::CardVoiceType::Profile);
  field_->ChangeTo(profile.top, profile.bottom);
}
}  // namespace Live
