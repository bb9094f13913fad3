// A track that cuts between cameras, or leads from one to the next.
#pragma once

#include "engine/camera.h"
#include "game/timeline/track.h"

namespace Pavorine {
enum class Fade {
  CrossFade,
  VenetianBlinds,  // parameters: across (1) or not, number of blinds
  Doors,           // across, closing, where they meet
  IrisBox,         // growing, the middle (x and y)
  IrisRound,       // growing, size, the middle
  None,            // a cut
  IrisShape,       // growing, size, turns of 5 degrees, turns with the ease (1), the middle, the pivot
  ShapeWipe,       // degrees, size of the shape, padding, offset at the start, offset at the end
  LinearWipe,      // degrees, padding
  RadialWipe,      // counter-clockwise, degrees at the start, the middle
  WedgeWipe        // degrees at the start, the middle
};
NAMES(Fade, CrossFade, VenetianBlinds, Doors, IrisBox, IrisRound, None, IrisShape, ShapeWipe, LinearWipe, RadialWipe,
      WedgeWipe)

struct PVCameraSwitcherKey : PVKey {
  Ref<Camera> camera;      // none: the color
  std::string cameraPath;  // finds a camera that is not in the same document; see target.h
  Color color = kBlack;
  Fade cameraFadeType = Fade::CrossFade;    // on the way to the next key, with its ease
  std::vector<float> cameraFadeParameters;  // the first ones; the others keep their defaults
  Ref<Texture> irisShape;                   // its alpha is the shape
  bool still = false;                       // the picture that goes stands still
  FIELDS_OF(PVCameraSwitcherKey, PVKey, camera, cameraPath, color, cameraFadeType, cameraFadeParameters, irisShape,
            still)

  bool HasTarget() const { return camera || (cameraPath.empty() && !camera.HasEnded()); }  // a lost camera is no color
  bool ShowsTheSame(const PVCameraSwitcherKey& other) const {
    return camera == other.camera && (camera || color == other.color);
  }
  std::array<float, 8> Parameters() const;
  bool IsReversed() const;  // a growing iris opens to the next picture
};

class PVCameraSwitcherTrack : public KeyedTrack<PVCameraSwitcherKey> {
  FIELDS_OF(PVCameraSwitcherTrack, KeyedTrack<PVCameraSwitcherKey>)

 public:
  std::string_view GetTrackType() const override { return "Camera Switcher"; }
  void EachTarget(const SeeTarget& see) override;
  bool HasTarget() const override { return true; }
  void PreviewFrame(const Moment& moment) override;
  void Stop() override;  // a change that is under way ends

  // The change with a still picture at that frame. Its first camera is seen in front, and was filmed at its frame.
  struct CameraFadeTuple {
    int frame = 0;                 // 0: there is none
    Ref<Camera> camera1, camera2;  // none: a color
    bool isReversed = false;
  };
  CameraFadeTuple GetCameraFadeTupleForFrame(float frame) const;

 private:
  std::string TextOf(const PVKey& key) const override;
  void Show(const PVCameraSwitcherKey& key);
  void Film(const Ref<Camera>& camera);
  void Draw();
  void PoseStill();
  void PoseBack();
  Moment moment_;         // that is shown
  bool isPosed_ = false;  // for a still
  Ref<Camera> overlay_;   // draws after all cameras of the track
  Ref<Camera> filmed_;    // draws into `picture_`
  Ref<Texture> target_;   // where it has drawn before
  Own<Texture> picture_;
  Own<Material> fade_;
  ptrdiff_t next_ = -1;  // the key to which a change leads
  bool stands_ = false;  // the picture is complete and stays as it is
};
}  // namespace Pavorine
