// Tracks that move and turn objects.
#pragma once

#include "engine/rotation.h"
#include "game/timeline/path.h"
#include "game/timeline/track.h"

namespace Pavorine {
struct PVTranslationKey : PVKey {
  vec3 position{0};          // relative to the parent
  bool isConstSpeed = true;  // on a curve; false: with the same time between each two keys
  FIELDS_OF(PVTranslationKey, PVKey, position, isConstSpeed)
};
// Keys with a Curve form one path up to the first that has none, or the last one. The first of them sets its ease.
class PVTranslationTrack : public KeyedTrack<PVTranslationKey> {
  FIELDS_OF(PVTranslationTrack, KeyedTrack<PVTranslationKey>, pixelSnap, pixelPerUnit)

 public:
  bool pixelSnap = false;  // keeps to a grid
  float pixelPerUnit = 0;  // its cells in one unit
  std::string_view GetTrackType() const override { return "Position"; }
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override { target->localPosition = PositionAt(moment); }
  bool AutoKey(int frame, int frameRate) override;
  void Remember() override { before_ = target->localPosition; }
  std::optional<TimelineFacade::JSONInit> GetJSONInit() const override;
  vec3 PositionAt(const Moment& moment) const;

 private:
  struct Section {
    size_t first, last;  // keys
    PVPathPreview path;
  };
  std::vector<Section> sections_;
  std::optional<vec3> before_;
};

struct PVRotationKey : PVKey {
  vec3 rotation{0};  // degrees, about z, then x, then y
  FIELDS_OF(PVRotationKey, PVKey, rotation)
};
// Turns the shorter way.
class PVRotationTrack : public KeyedTrack<PVRotationKey> {
  FIELDS_OF(PVRotationTrack, KeyedTrack<PVRotationKey>)

 public:
  std::string_view GetTrackType() const override { return "Rotation Quaternion"; }
  bool IsOrientation() const override { return true; }
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override { target->SetLocalRotation(RotationAt(moment)); }
  bool AutoKey(int frame, int frameRate) override;
  void Remember() override { before_ = target->LocalRotation(); }
  std::optional<TimelineFacade::JSONInit> GetJSONInit() const override;
  quat RotationAt(const Moment& moment) const;

 private:
  std::optional<quat> before_;
  std::vector<quat> rotations_;  // of the keys
};
// Turns by the angles that the keys say, also more than once round, and can leave the other axes alone.
class PVRotationEulerTrack : public KeyedTrack<PVRotationKey> {
  FIELDS_OF(PVRotationEulerTrack, KeyedTrack<PVRotationKey>, axis)

 public:
  enum class Axis { X = 1, Y = 2, Z = 4, All = 7 };
  Axis axis = Axis::All;
  std::string_view GetTrackType() const override { return "Rotation Axis"; }
  void PreviewFrame(const Moment& moment) override;
  bool AutoKey(int frame, int frameRate) override;
  void Remember() override { before_ = target->LocalAngles(); }
  std::optional<TimelineFacade::JSONInit> GetJSONInit() const override;
  vec3 RotationAt(const Moment& moment) const { return ValueAt(moment, &PVRotationKey::rotation); }

 private:
  std::optional<vec3> before_;
};
NAMES(PVRotationEulerTrack::Axis, X, Y, Z, All)

struct PVOrientationKey : PVKey {
  Ref<GameObject> target;  // what the object looks at
  std::string targetPath;  // the same in a take that timelines share
  FIELDS_OF(PVOrientationKey, PVKey, target, targetPath)
};
// Keeps looking at other objects, wherever they move, and turns from one to the next.
class PVOrientationTrack : public KeyedTrack<PVOrientationKey> {
  FIELDS_OF(PVOrientationTrack, KeyedTrack<PVOrientationKey>)

 public:
  std::string_view GetTrackType() const override { return "Orientation"; }
  int Order() const override { return 1; }
  bool IsOrientation() const override { return true; }
  std::optional<TimelineFacade::JSONInit> GetJSONInit() const override;
  void EachTarget(const SeeTarget& see) override;
  void PreviewFrame(const Moment& moment) override;
  Ref<GameObject> GetTargetForFrame(float frame) const;  // what the object looks at then, or turns away from

 private:
  int RestingKey(const Moment&) const override { return moves; }
};
}  // namespace Pavorine
