#include "game/characters/mouth.h"

namespace Live {
void Mouth::Attach(GameObject& body) {
  body_ = &body;
  for (const Ref<GameObject>& part : body.GetBelow("Head")->Children())
    if (part->name.starts_with("F_")) lips_.push_back(part);
}

const Mouth::Shape& Mouth::ShapeOf(const std::string& name) {
  const auto [known, isNew] = shapes_.try_emplace(name);
  Shape& shape = known->second;
  if (!isNew) return shape;
  for (const Ref<GameObject>& lip : lips_) shape.push_back(lip->localPosition);
  if (const Ref<Clip> clip = BuiltIn<Clip>("figures/motions/lips/" + name))
    for (const Clip::Track& track : clip->tracks) {
      const Ref<GameObject> moved = track.field == "position" ? body_->Child(track.path) : nullptr;
      for (size_t i = 0; moved && i < lips_.size(); ++i)
        if (lips_[i] == moved) shape[i] = {track.values[0], track.values[1], track.values[2]};
    }
  return shape;
}

void Mouth::Apply(const LipSync& key) {
  const Shape& next = ShapeOf(key.LipSyncType);
  from_ = to_ ? to_ : &next;
  to_ = &next;
  start_ = key.ElapsedTime;
  duration_ = key.DifferenceTime;
}

void Mouth::Update(double seconds) {
  if (!to_) return;
  const float share = float(seconds - start_) / duration_;
  for (size_t i = 0; i < lips_.size(); ++i) lips_[i]->localPosition = Lerp((*from_)[i], (*to_)[i], share);
}
}  // namespace Live
