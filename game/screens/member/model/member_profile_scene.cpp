/*
 * Shows one person at a time, either as a profile board beside a live model or as a preview. The
 * shown id lives in Session<ShownIdol>; the favourite toggle and swipes read it there, and Choose
 * writes it. Choose also starts the model load, whose callback sets isReady_, and OnActiveBegin
 * waits for that flag before it opens the first view.
 */
#include "game/screens/member/model/member_profile_scene.h"

#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/member.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/screens/idols.h"
#include "game/screens/member/model/profile_3d_script_manager.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(MemberProfileScene)

void MemberProfileScene::Awake() {
  InstantBehaviour::Awake();
  for (size_t i = 0; i < choices_.size(); ++i)
    choices_[i]->Changed.Add(this, [this, i](bool isOn) {
      // Until the first model has loaded, toggles choose nobody; Start calls Choose itself.
      if (isOn && isReady_) Choose(int(i) + 1);
    });
  view_->Clicked.Add(this, [this] { ChangeView(View::Preview); });
  voice_->Clicked.Add(this, [this] { viewer_->Say(LiveSoundManager::CardVoiceType::Profile); });
  touch_->Tapped.Add(this, [this](vec2 place) { Object()->Get<Profile3DScriptManager>()->React(place); });
  touch_->Swiped.Add(this, [this](int by) {
    const int count = int(choices_.size());
    // Adding count keeps a backward step from going negative: with 5 choices, id 1 and by -1 give
    // (0 - 1 + 5) % 5 = 4, the last toggle.
    choices_[size_t(Session<ShownIdol>().id - 1 + by + count) % choices_.size()]->SetOn(true);
  });
  favourite_->Changed.Add(this, [this](bool isOn) {
    const int person = Session<ShownIdol>().id;
    // A toggle that already agrees with the player data, as after ShowFavourite, sends no request.
    if (isOn == (Player().MemberFun.CharacterId == person)) return;
    if (!isOn) return ShowFavourite();  // there is always one
    StartTask(ApiCallManager::Instance()->MemberFun(
        person, [this](const auto&) { ShowFavourite(); }, [this](const std::string&) { ShowFavourite(); }));
  });
}
void MemberProfileScene::Start() {
  // The stored id may be out of range; 0 becomes 1, so the index below stays valid.
  const int person = Clamp(Session<ShownIdol>().id, 1, int(choices_.size()));
  choices_[size_t(person - 1)]->SetOn(true);
  viewer_->Show(shot_, 0);
  preview_->Object()->SetActive(false);
  Choose(person);
}
Task MemberProfileScene::OnActiveBegin() {
  co_await Until([this] { return isReady_; });
  Init();
}
void MemberProfileScene::Init() { ChangeView(Session<FirstProfileView>().firstView); }

void MemberProfileScene::Choose(int person) {
  Session<ShownIdol>().id = person;
  board_->UpdateView(person);
  ShowFavourite();
  field_->ChangeTo(Idols::TintOf(person, "top"), Idols::TintOf(person, "bottom"));
  preview_->SetPerson(person);
  const auto fill = [this](const Color& color) {
    for (const Ref<Plate>& circle : circles_) Animate(circle, circle->color, color, 0.28f);
  };
  Color hers = Idols::LineOf(person);
  hers.a = 0.35f;
  fill(hers);
  const auto* const her = PlayerDataUtility::GetCharacterData(person);
  // Without character data the costume id is built from the person: 3 gives 300001.
  viewer_->Load(person, her ? her->WearCostumeId : person * 100000 + 1, [this, fill] {
    fill({1, 1, 1, 0.3f});
    // exchange returns the old flag, so the first load only marks the scene ready and later ones
    // speak.
    if (std::exchange(isReady_, true)) viewer_->Say(LiveSoundManager::CardVoiceType::Profile);
  });
}
void MemberProfileScene::ShowFavourite() {
  const bool isHers = Player().MemberFun.CharacterId == Session<ShownIdol>().id;
  if (favourite_->IsOn() != isHers) favourite_->SetOn(isHers);
}

void MemberProfileScene::ChangeView(View view) {
  // current_ starts as Profile, so opening with that view plays no sound and moves nothing.
  if (view == current_) return;
  current_ = view;
  SoundUtility::PlaySe(SEConst::Slide);
  parts_.Move(view == View::Profile);
  if (view == View::Preview) return preview_->Open();
  preview_->Close();
  viewer_->Show(shot_);
}

// The way back from the preview leads to the profile.
ACTION(LeavePreview, EventName closed) {
  const auto scene = MemberProfileScene::Instance();
  // closed is sent only when a preview was really left.
  if (!scene || scene->CurrentView() == MemberProfileScene::View::Profile) return;
  scene->ChangeView(MemberProfileScene::View::Profile);
  Send(closed);
}
}  // namespace Live
