#include "game/timeline/track.h"

#include "engine/log.h"
#include "game/timeline/target.h"

namespace Pavorine {
void PVTrack::FindTargets(const Ref<GameObject>& root) {
  if (target || targetPath.empty()) return;
  target = PVUtil::GetTarget(root, targetPath);
  if (!target) LogWarning("{0} is missing Target: {1}", root->name, targetPath);
}

void PVTrack::Play(const Moment& moment, bool isNewRound) {
  const int before = std::exchange(rested_, RestingKey(moment.frame));
  const bool isLeftToOthers =
      isNewRound ? rested_ == isBeforeFirstKey && !LeadsIn() : rested_ == before && rested_ != moves;
  if (!isLeftToOthers) PreviewFrame(moment);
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
std::vector<float> PVTrack::GetKeyFrameRatiosInBetween(int startFrame, int endFrame) const {
  std::vector<float> ratios;
  if (startFrame >= endFrame || !HasKeyOnFrame(startFrame) || !HasKeyOnFrame(endFrame)) return ratios;
  for (size_t i = 0; i < CountKeys(); ++i)
    if (const int frame = KeyAt(i).frame; frame > startFrame && frame < endFrame)
      ratios.push_back(float(frame - startFrame) / float(endFrame - startFrame));
  return ratios;
}
int PVTrack::GetLastFrame(int frameRate) const {
  return CountKeys() ? KeyAt(CountKeys() - 1).frame + FramesOfLastKey(frameRate) : 0;
}

int PVTrack::DeleteKeys(int fromFrame, int toFrame) {
  const size_t before = CountKeys();
  for (size_t i = before; i-- > 0;)
    if (const int frame = KeyAt(i).frame; frame >= fromFrame && frame <= toFrame) DeleteKey(i);
  if (CountKeys() != before) UpdateCache();
  return int(before - CountKeys());
}
int PVTrack::DeleteDuplicateKeys() {
  const size_t before = CountKeys();
  UpdateCache();
  for (size_t i = before; i-- > 1;)
    if (KeyAt(i).frame == KeyAt(i - 1).frame) DeleteKey(i);
  if (CountKeys() != before) UpdateCache();
  return int(before - CountKeys());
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
