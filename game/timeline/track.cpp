#include "game/timeline/track.h"

#include "engine/field_ref.h"
#include "engine/log.h"

namespace Pavorine {
bool PVTrack::Play(const Moment& moment, bool isNewRound) {
  const int before = std::exchange(rested_, RestingKey(moment));
  const bool isLeftToOthers =
      isNewRound ? rested_ == isBeforeFirstKey && !LeadsIn() : rested_ == before && rested_ != moves;
  if (!isLeftToOthers) PreviewFrame(moment);
  return rested_ == isBeforeFirstKey && before != isBeforeFirstKey;
}

void PVTrack::CopyTo(PVTrack& track) const {
  if (CopyFields(*this, track)) track.UpdateCache();
  else LogError("Timeline: {0} cannot be copied to {1}", ClassName(*this), ClassName(track));
}
bool PVTrack::HasSamePropertyAs(const PVTrack& other) const {
  return target == other.target && GetTrackType() == other.GetTrackType();
}
bool PVTrack::HasComponent(GameObject& object, std::string_view className, bool adds) {
  const auto isMeant = [&](const Ref<Component>& component) { return ClassName(*component) == className; };
  return std::ranges::any_of(object.GetAll<Component>(), isMeant) || (adds && AddComponent(object, className));
}

int PVTrack::GetKeyIndexForFrame(int frame) const {
  for (size_t i = 0; i < CountKeys(); ++i)
    if (KeyAt(i).frame == frame) return int(i);
  return -1;
}
const PVKey* PVTrack::GetKeyContainingFrame(int frame) const {
  for (size_t i = CountKeys(); i-- > 0;)
    if (KeyAt(i).frame <= frame || i == 0) return &KeyAt(i);
  LogError("Timeline: No key found for frame {0}", frame);
  return nullptr;
}
int PVTrack::GetKeyFrameAfterFrame(int frame, bool wholeTake) const {
  for (size_t i = 0; i < CountKeys(); ++i)
    if (KeyAt(i).frame > frame) return KeyAt(i).frame;
  return wholeTake && CountKeys() ? KeyAt(0).frame : -1;
}
int PVTrack::GetKeyFrameBeforeFrame(int frame, bool wholeTake) const {
  for (size_t i = CountKeys(); i-- > 0;)
    if (KeyAt(i).frame < frame) return KeyAt(i).frame;
  return wholeTake && CountKeys() ? KeyAt(CountKeys() - 1).frame : -1;
}
std::vector<int> PVTrack::GetKeyFramesInBetween(int startFrame, int endFrame) const {
  std::vector<int> frames;
  if (!HasKeyOnFrame(startFrame) || !HasKeyOnFrame(endFrame)) return frames;
  for (size_t i = 0; i < CountKeys(); ++i)
    if (const int frame = KeyAt(i).frame; frame > startFrame && frame < endFrame) frames.push_back(frame);
  return frames;
}
std::vector<float> PVTrack::GetKeyFrameRatiosInBetween(int startFrame, int endFrame) const {
  std::vector<float> ratios;
  for (const int frame : GetKeyFramesInBetween(startFrame, endFrame))
    ratios.push_back(float(frame - startFrame) / float(endFrame - startFrame));
  return ratios;
}
int PVTrack::GetNumberOfFrames(size_t index, int frameRate) const {
  return index + 1 < CountKeys() ? KeyAt(index + 1).frame - KeyAt(index).frame : FramesOfLastKey(frameRate);
}
int PVTrack::GetLastFrame(int frameRate) const {
  const size_t last = CountKeys() - 1;
  return CountKeys() ? KeyAt(last).frame + GetNumberOfFrames(last, frameRate) : 0;
}

std::string PVTrack::GetValueString(size_t index, bool isBrief) const {
  const std::string text = TextOf(KeyAt(index));
  return isBrief || !CanTween() || index + 1 >= CountKeys() ? text : text + " -> " + TextOf(KeyAt(index + 1));
}

PVTrack::Keys PVTrack::RemoveKeys(int fromFrame, int toFrame) {
  Keys removed;
  for (size_t i = 0; i < CountKeys();)
    if (const int frame = KeyAt(i).frame; frame >= fromFrame && frame <= toFrame) removed.push_back(RemoveKey(i));
    else ++i;
  if (!removed.empty()) UpdateCache();
  return removed;
}
PVTrack::Keys PVTrack::RemoveDuplicateKeys() {
  Keys removed;
  UpdateCache();
  for (size_t i = 1; i < CountKeys();)
    if (KeyAt(i).frame == KeyAt(i - 1).frame) removed.push_back(RemoveKey(i));
    else ++i;
  if (!removed.empty()) UpdateCache();
  return removed;
}
int PVTrack::OffsetKeysFromBy(int fromFrame, int by) {
  int moved = 0;
  for (size_t i = 0; i < CountKeys(); ++i)
    if (PVKey& key = KeyAt(i); key.frame >= fromFrame || fromFrame < 1) key.frame += by, ++moved;
  if (moved) UpdateCache();
  return moved;
}
int PVTrack::ShiftOutOfBoundsKeys() {
  if (!CountKeys()) return 0;
  UpdateCache();
  const int by = 1 - KeyAt(0).frame;
  if (by > 0) OffsetKeysFromBy(0, by);
  return std::max(by, 0);
}
}  // namespace Pavorine
