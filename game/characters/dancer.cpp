#include "game/characters/dancer.h"

#include <cmath>

#include "engine/camera.h"
#include "game/characters/music_motion.h"

namespace Live {
REGISTER(Dancer)

// The head model has a neck and a spine of its own. Its mesh moves to the bones of the body, and hair and lips to the
// head of the body.
static Ref<MeshRenderer> Attach(const Ref<GameObject>& model, const Ref<GameObject>& body) {
  const Ref<MeshRenderer> renderer = model->GetBelow<MeshRenderer>();
  for (Ref<GameObject>& bone : renderer->bones)
    if (const Ref<GameObject> same = body->GetBelow(bone->name)) bone = same;
  const Ref<GameObject> head = body->GetBelow("Head");
  for (const Ref<GameObject>& child : model->GetBelow("Head")->Children()) child->SetParent(head, Keep::Local);
  model->Child("Reference")->Destroy();
  return renderer;
}

void Dancer::Cast(int person, int costume) {
  const Ref<GameObject> head = BuiltIn<GameObject>(Format("figures/models/chr{0:000}_1_head", person));
  const Ref<GameObject> body = BuiltIn<GameObject>(Format("figures/models/cos{0:00000000}_normal", costume));
  if (!head || !body) return;
  person_ = person;
  head_ = head;
  body_ = body;
}

void Dancer::Awake() {
  const Ref<GameObject> body = Copy(body_, Object());
  const Ref<MeshRenderer> head = Attach(Copy(head_, Object()), body);
  const Ref<MusicMotion> motion = body->Add<MusicMotion>();
  motion->dance = "figures/motions/dance{0:000}_" + std::to_string(place_);
  motion->appeal = "concerts/motions/appeal{0:000}_" + std::to_string(place_);
  motion->slip = "figures/motions/live/miss_{0:00}";
  motion->gameOver = Format("figures/motions/live/fail001_{0:000}", place_);
  constexpr int front = 3, ownResults[] = {2, 4, 8, 9, 7};  // by person, for the one in front
  motion->result = place_ == front
                       ? Format("figures/motions/result/result_01main_{0:00}", ownResults[Clamp(person_, 1, 5) - 1])
                       : Format("figures/motions/result/result_{0:00}sub_", place_ + (place_ < front)) + "{0:00}";
  if (place_ == front) motion->act = "figures/motions/home/{0}";
  motion->idle = "figures/motions/home_idle";
  hips_ = body->GetBelow("Hips");
  hair_.Attach(*body, *body);
  mouth_.Attach(*body);
  face_.Attach(*body, head, person_);
  renderers_ = Object()->GetAllBelow<Renderer>(Search::All);
  for (const int i : {0, 1}) {
    feet_[i] = body->GetBelow(i ? "Right_Foot" : "Left_Foot");
    shadows_[i] = FloorMark::Make(Object(), 0.012f);
  }
}

std::vector<Ref<GameObject>> Dancer::AllHips(const GameObject& stage) {
  std::vector<Ref<GameObject>> all(6);
  for (const Ref<Dancer>& dancer : stage.GetAllBelow<Dancer>())
    all[size_t(Clamp(dancer->place_, 0, 5))] = dancer->hips_;
  return all;
}

void Dancer::FollowSong(Ref<InGame::StageMoment> song) {
  song_ = song;
  const GameObject& stage = *song->Object();
  std::vector<Ref<GameObject>> heads(5);
  for (const Ref<Dancer>& dancer : stage.GetAllBelow<Dancer>())
    heads[size_t(Clamp(dancer->place_, 1, 5) - 1)] = dancer->Object()->GetBelow("Head");
  face_.LookAround(std::move(heads), stage.GetBelow<Camera>()->Object());

  InGame::ScoreEngine& director = *song->Director();
  director.Opened.Add(this, [this](const Complex& opened) {
    for (const LipSync& key : opened.song.lipSyncs) mouth_.Load(key);
  });
  director.FacialDue.Add(this, [this](const Facial& key) {
    if (key.TargetPosition == place_) face_.Apply(key);
  });
  director.LipSyncDue.Add(this, [this](const LipSync& key) {
    if (key.TargetPosition == place_) mouth_.Apply(key);
  });
  director.PerformanceChanged.Add(this, &Dancer::ShowPerformance);
}

// A dancer who slips, or is sorry about a poor result, is alone. The others stay on the stage unseen, so that every
// lamp that follows one of them still lights her.
void Dancer::ShowPerformance(const InGame::Performance& now) {
  isSeen_ = !now.position || now.position == place_;
  for (const Ref<Renderer>& renderer : renderers_) renderer->isVisible = isSeen_;
}

// After the last sound the dancers hop three times, one a little after the other. After a game over nobody hops.
void Dancer::Cheer() {
  constexpr float hop = 0.4f, height = 0.12f, pi = 3.14159265f;
  const bool isOver = song_->IsResting() && song_->Seconds() > 0 && !song_->Director()->isGameOver;
  rested_ = isOver ? rested_ + Now.delta : 0;
  const float hops = Clamp(rested_ - 0.1f - 0.05f * float(place_), 0.0f, 3 * hop) / hop;
  Object()->localPosition.y = height * std::abs(std::sin(hops * pi));
}

// Without a song there are no keys for her eyes. Each of the five blinks in a rhythm of her own.
void Dancer::Blink() {
  const bool isBlinking = std::fmod(Now.time, 3.1 + 0.4 * person_) < 0.15;
  if (std::exchange(isBlinking_, isBlinking) == isBlinking) return;
  Facial key;
  key.facialType = FacialType::EyeAutoAnimation;
  key.ElapsedTime = Now.time;
  key.isCloseEye = isBlinking;
  key.blinkSpeedRate = 1;
  face_.Apply(key);
}

void Dancer::LateUpdate() {
  const bool wasNew = std::exchange(isNew_, false);
  const bool hasJumped = song_ ? song_->HasJumped() : wasNew;
  if (song_) Cheer();
  else Blink();
  hair_.Update(hasJumped);
  if (song_) mouth_.Update(song_->Seconds());
  face_.Update(song_ ? song_->Seconds() : Now.time, hasJumped);
  for (const int i : {0, 1}) {
    const vec3 foot = feet_[i]->Position();
    const float dark = isSeen_ ? 0.4f * Clamp01(1.3f - foot.y * 2.5f) : 0;
    shadows_[i]->Show(foot + feet_[i]->VectorToWorld({0, 0, 0.03f}), {0, 0, 1}, {0.16f, 0.18f}, {0, 0, 0, dark});
  }
}
}  // namespace Live
