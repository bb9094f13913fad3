#include "game/stage/effects/confetti_effect.h"

#include <algorithm>
#include <random>

#include <glm/geometric.hpp>

#include "game/ui/look.h"

namespace Live {
REGISTER(ConfettiEffect)

static constexpr double kEndless = 1e6;
static constexpr size_t kRounds = 3;  // in the air at the same time, each with a material of its own

void ConfettiEffect::Awake() {
  MeshRenderer::Awake();
  materials.assign(kRounds, BuiltIn<Material>("stages/confetti"));
  life_ = std::max(life_, 0.5f);
  if (colors_.empty()) colors_.assign(std::begin(Look::lines), std::end(Look::lines));
  CutPaper();
  isVisible = false;
  for (size_t i = 0; i < kRounds; ++i) {
    Material& material = OwnMaterial(int(i));
    material.Set("_Area", vec4(area_, 0));
    material.Set("_Life", life_);
    material.Set("_Fall", fall_);
    material.Set("_Speed", vec4(speed_, spread_ / 57.29578f, 0, 0));
    material.Set("_Size", vec4(size_, length_, float(shape_)));
  }
}

void ConfettiEffect::CutPaper() {
  paper_ = Own(new Mesh);
  for (size_t bone = 0; bone < std::max<size_t>(bones.size(), 1); ++bone) AddPieces(uint8_t(bone));
  paper_->triangles.resize(kRounds, paper_->triangles[0]);
  paper_->bindPoses.assign(bones.size(), mat4(1));
  paper_->Changed();
  paper_->bounds.size = area_ + vec3(20 + 2 * (speed_ + 1));
  mesh = paper_;
}
Bounds ConfettiEffect::WorldBounds() const { return {Object()->Position(), paper_->bounds.size}; }

// A vertex has its corner, six random numbers, and its place among all pieces, from 0 to 1.
void ConfettiEffect::AddPieces(uint8_t bone) {
  std::minstd_rand random(7);
  const auto any = [&] { return float(random()) / float(std::minstd_rand::max()); };
  const int count = Clamp(pieces_, 1, 5000), joints = length_ > 0 ? 10 : 1;
  const size_t corners = paper_->positions.size() + size_t(count) * 2 * size_t(joints + 1);
  paper_->positions.reserve(corners);
  paper_->colors.reserve(corners);
  for (const int i : {0, 1}) paper_->uv[i].reserve(corners);
  paper_->triangles[0].reserve(corners * 3);
  for (int i = 0; i < count; ++i) {
    const Color color = colors_[size_t(i) % colors_.size()];
    const vec4 first(any(), any(), any(), any()), second(any(), any(), float(i) / float(count), 0);
    const auto at = uint32_t(paper_->positions.size());
    for (int joint = 0; joint <= joints; ++joint)
      for (const float side : {-1.0f, 1.0f}) {
        paper_->positions.emplace_back(side, float(joint) / float(joints), 0);
        paper_->colors.push_back(color);
        paper_->uv[0].push_back(first);
        paper_->uv[1].push_back(second);
        if (!bones.empty()) paper_->weights.push_back({{bone}, {1}});
      }
    for (uint32_t joint = at; joint < at + 2 * uint32_t(joints); joint += 2)
      for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) paper_->triangles[0].push_back(joint + corner);
  }
}

void ConfettiEffect::Play(double since) {
  const bool isRaining = !rounds_.empty() && speed_ <= 0 && since >= rounds_[0].from && since < rounds_[0].until;
  if (isRaining) return;
  rounds_.insert(rounds_.begin(), {since, kEndless});
  if (rounds_.size() > kRounds) rounds_.pop_back();
}
void ConfettiEffect::Stop(double since) {
  if (!rounds_.empty()) rounds_[0].until = std::min(rounds_[0].until, since);
}

void ConfettiEffect::OnUpdate(double seconds) {
  int shown = 0;
  materials.resize(kRounds, materials[0]);
  for (const auto [from, until] : rounds_) {
    if (isHidden || seconds < from || seconds >= (speed_ > 0 ? from : until) + life_) continue;
    Material& material = OwnMaterial(shown++);
    material.Set("_Now", float(seconds - from));
    material.Set("_Until", float(until - from));
    material.Set("_Rate", rate);
  }
  isVisible = shown > 0;
  materials.resize(size_t(std::max(shown, 1)));
}
}  // namespace Live
