/*
 * Moves the lips of a head from shape to shape along the keys of a song. Find has to run first: it
 * gathers the lips and reads the keys, and ShapeOf loads each named shape once. Step then blends
 * the two shapes around the moment.
 */
#include "game/gallery/mouth.h"

namespace Gallery {
const Mouth::Shape* Mouth::ShapeOf(GameObject& body, const std::string& name) {
  for (const auto& [known, shape] : shapes_)
    if (known == name) return shape.get();
  Shape shape;
  // Starts from where the lips are now, so those that the clip does not move, or all if there is
  // no clip, keep their place.
  for (const Ref<GameObject>& lip : lips_) shape.push_back(lip->localPosition);
  if (const Ref<Clip> clip = BuiltIn<Clip>("figures/motions/lips/" + name))
    for (const Clip::Track& track : clip->tracks) {
      const Ref<GameObject> moved = track.field == "position" ? body.Child(track.path) : nullptr;
      for (size_t i = 0; moved && i < lips_.size(); ++i)
        if (lips_[i] == moved) shape[i] = {track.values[0], track.values[1], track.values[2]};
    }
  // Each shape is allocated by itself, so the pointers in keys_ stay valid while shapes_ grows.
  return shapes_.emplace_back(name, new Shape(std::move(shape))).second.get();
}

void Mouth::Find(GameObject& body, int place) {
  for (const Ref<GameObject>& part : body.GetBelow("Head")->Children())
    if (part->name.starts_with("F_")) lips_.push_back(part);
  for (const SongKey& key : ReadSongKeys(Format("concerts/common/lipsync/lipsync_dance001_{0}", place)))
    if (key.lipSyncKey) keys_.push_back({key.Time(), ShapeOf(body, key.lipSyncKey->LipSyncType)});
}

void Mouth::Step(double moment) {
  if (keys_.empty()) return;
  // next_ is the first key after the moment; when time runs back, the search begins anew.
  if (next_ > 0 && keys_[next_ - 1].time > moment) next_ = 0;
  while (next_ < keys_.size() && keys_[next_].time <= moment) ++next_;
  // Before the first key and after the last, both are the same key, so length is 0 and its shape
  // is taken whole. Between keys at 1.0 and 1.2, the moment 1.05 gives a share of 0.25.
  const Key &from = keys_[next_ ? next_ - 1 : 0], &to = keys_[std::min(next_, keys_.size() - 1)];
  const double length = to.time - from.time;
  const float share = length > 0 ? float((moment - from.time) / length) : 1;
  for (size_t i = 0; i < lips_.size(); ++i) lips_[i]->localPosition = Lerp((*from.shape)[i], (*to.shape)[i], share);
}
}  // namespace Gallery
