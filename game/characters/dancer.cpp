#include "game/characters/dancer.h"

#include <cmath>

#include "game/characters/music_motion.h"
#include "game/live/in_game_core.h"
#include "game/live/score_engine.h"
#include "game/live/stage_moment.h"

namespace Live {
using InGame::ScoreEngine;
using InGame::StageMoment;
REGISTER(Dancer)

// The head comes with a neck and a spine of its own. It is hung onto those of the body, with hair and lips.
static Ref<MeshRenderer> PutOn(const Ref<GameObject>& model, const Ref<GameObject>& body) {
  const Ref<MeshRenderer> renderer = model->GetBelow<MeshRenderer>();
  for (Ref<GameObject>& bone : renderer->bones)
    if (const Ref<GameObject> same = body->GetBelow(bone->name)) bone = same;
  const Ref<GameObject> head = body->GetBelow("Head");
  for (const Ref<GameObject>& child : model->GetBelow("Head")->Children()) child->SetParent(head, Keep::Local);
  model->Child("Reference")->Destroy();
  return renderer;
}

void Dancer::Awake() {
  const Ref<GameObject> body = Copy(body_, Object());
  const Ref<MeshRenderer> head = PutOn(Copy(head_, Object()), body);
  const Ref<MusicMotion> motion = body->Add<MusicMotion>();
  motion->dance = "figures/motions/dance{0:000}_" + std::to_string(place_);
  motion->appeal = "concerts/motions/appeal{0:000}_" + std::to_string(place_);
  motion->slip = "figures/motions/slips/miss_{0:00}";
  hips_ = body->GetBelow("Hips");
  hair_.Find(*body);
  mouth_.Find(*body);
  face_.Find(*body, head, person_);
  ScoreEngine& director = *ScoreEngine::OfStage();
  director.Opened.Add(this, [this](const Live::Complex& song) {
    for (const Live::LipSync& key : song.song.lipSyncs) mouth_.Know(key);
  });
  director.FacialDue.Add(this, [this](const Live::Facial& key) {
    if (key.TargetPosition == place_) face_.Take(key);
  });
  director.LipSyncDue.Add(this, [this](const Live::LipSync& key) {
    if (key.TargetPosition == place_) mouth_.Take(key);
  });
  director.PerformanceChanged.Add(this, &Dancer::ShowFor);
  renderers_ = Object()->GetAllBelow<Renderer>(Search::All);
  for (const int i : {0, 1}) {
    feet_[i] = body->GetBelow(i ? "Right_Foot" : "Left_Foot");
    shadows_[i] = FloorMark::Make(Object(), 0.012f);
  }
}

std::vector<Ref<GameObject>> Dancer::AllHips() {
  std::vector<Ref<GameObject>> all(6);
  for (const Ref<Dancer>& dancer : World::FindAll<Dancer>()) all[size_t(Clamp(dancer->place_, 0, 5))] = dancer->hips_;
  return all;
}

void Dancer::Start() {
  std::vector<Ref<GameObject>> heads(5);
  for (const Ref<Dancer>& dancer : World::FindAll<Dancer>())
    heads[size_t(Clamp(dancer->place_, 1, 5) - 1)] = dancer->Object()->GetBelow("Head");
  face_.Know(std::move(heads));
}

// Who slips is seen alone. The others are where she is, so that all lamps that follow somebody find her.
void Dancer::ShowFor(const Live::InGame::Performance& now) {
  isSeen_ = now.kind != now.Miss || now.position == place_;
  for (const Ref<Renderer>& renderer : renderers_) renderer->isVisible = isSeen_;
}

// Three hops behind the last sound, one dancer a little after the other. Nobody hops when no life is left.
void Dancer::Cheer() {
  using Live::InGame::InGameCore;
  constexpr float hop = 0.4f, height = 0.12f, pi = 3.14159265f;
  const bool isOver = StageMoment::isResting && StageMoment::moment > 0 &&
                      !(InGameCore::Exist() && InGameCore::Instance()->musicGame.IsGameOver());
  rested_ = isOver ? rested_ + Now.delta : 0;
  const float hops = Clamp(rested_ - 0.1f - 0.05f * float(place_), 0.0f, 3 * hop) / hop;
  Object()->localPosition.y = height * std::abs(std::sin(hops * pi));
}

void Dancer::LateUpdate() {
  Cheer();
  hair_.Step(StageMoment::hasJumped);
  mouth_.Step(StageMoment::moment);
  face_.Step(StageMoment::moment, StageMoment::hasJumped);
  for (const int i : {0, 1}) {
    const vec3 foot = feet_[i]->Position();
    const float dark = isSeen_ ? 0.4f * Clamp01(1.3f - foot.y * 2.5f) : 0;
    shadows_[i]->Show(foot + feet_[i]->VectorToWorld({0, 0, 0.03f}), {0, 0, 1}, {0.16f, 0.18f}, {0, 0, 0, dark});
  }
}
}  // namespace Live
