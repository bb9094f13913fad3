// The camera of a live. The clip of the song moves this object, and has the field of view in the z of its scale. At the
// cuts it tells who is far away, whose height counts and whose head has to stay in the picture. When a dancer slips,
// the camera films her from nearby instead.
#pragma once

#include <array>
#include <span>

#include "engine/animator.h"
#include "engine/camera.h"
#include "game/characters/character_manager.h"
#include "game/frame_order.h"
#include "game/live/notes/picture/seen_faces.h"
#include "game/live/stage_moment.h"
#include "game/stage/focus_cameras.h"

namespace Live {
class DanceCameraManager : public Component, public InGame::IFollowsSong {
  FIELDS_OF(DanceCameraManager, Component, dance, appeal, camera_)

 public:
  static constexpr int frameOrder = FrameOrder::musicMotion, lateOrder = FrameOrder::songCamera;
  std::string dance, appeal;  // clips, by the number of the song: "concerts/cameras/dance{0:000}"
  const Ref<Camera>& StageCamera() const { return camera_; }
  SeenFaces Faces() const;  // as this camera shows them
  Task Prepare(std::shared_ptr<const Complex> song) override;
  void Begin(const InGame::Performance& now) override;
  void Obey(const StageEvent& event) override;
  void Awake() override;
  void Update() override;
  void LateUpdate() override;

  // A cut, as 20 numbers from 0 to 1 with commas between them. The first five show characters with fewer triangles (in
  // the slots 3, 5, 1, 2, 4), the next five count the heights of the slots from 1 on. Then come heads that stay in the
  // picture, and dancers who are left out, because only a part of them would be seen. Without its numbers a group stays
  // as it is, and nobody is left out.
  void Change(std::string_view cut);

  // For developers.
  static inline bool isCutChangeEnabled = true;   // false: cuts only move the camera
  void JumpCut(int cutIndex);                     // shows this shot now, and those after it, until the song jumps
  void PrintPlayTime() const;                     // into the log
  FocusPoint focusPoint = FocusPoint::WholeBody;  // how near a dancer who slips is filmed
  static std::string EnableFlagString(std::span<const bool> isFlags);  // "1,3," for the first and the third

 private:
  void DofChange();
  void CutTo(const Clip& clip, float time);
  float SkipShortRest(const Clip& clip, float time) const;
  float FilmNearby(size_t slot, double since);
  float FilmDance();
  void ChooseLayers(bool isDance, bool isAppeal);

  Ref<Camera> camera_;
  quat rotation_{};  // of the camera, from the document
  Ref<ClipPlayer> player_;
  Ref<CharacterManager> characters_;
  std::vector<Ref<GameObject>> hips_, heads_;  // by slots, from 1
  const Clip::Call* cut_ = nullptr;            // the last one; only compared
  float height_ = 0;                           // for tall or small dancers
  float ahead_ = 0;                            // seconds by which JumpCut has left the song
  std::array<bool, 5> keepsHead_{}, isOutOfFocus_{}, isLeftOut_{};
  std::array<int, 5> layers_{};  // of the dancers
  std::vector<vec3> seenHeads_;
  struct PendingDof {
    int farKind = 0, target = 0;
    float farStart = 5;
    bool isNear = false;
  } dof_;
};
}  // namespace Live
