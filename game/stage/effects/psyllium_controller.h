// The light sticks of the audience, which swing with the song. All of them are one mesh.
//
//   PsylliumController::SetAreaAnimation(PsylliumController::All, "Sway148");
//   PsylliumController::SetAreaColor(PsylliumController::Floor1F, PsylliumController::ColorMode::Simple, 0.85f, mint);
#pragma once

#include "engine/renderer.h"

namespace Live {
using namespace engine;

class PsylliumController : public MeshRenderer {
  FIELDS_OF(PsylliumController, MeshRenderer)

 public:
  enum AreaFlag {  // left, middle and right of both floors
    Floor1F_L = 1,
    Floor1F_C = 2,
    Floor1F_R = 4,
    Floor1F = 7,
    Floor2F_L = 16,
    Floor2F_C = 32,
    Floor2F_R = 64,
    Floor2F = 112,
    All = 0x7fffffff
  };
  enum class ColorMode { Default, Simple };  // everybody's own color, or one color for all

  // These do nothing when there is no audience.
  static void SetAreaAnimation(int areaFlag, const std::string& name);
  static void SetAreaColor(int areaFlag, ColorMode mode, float rate, const Color& color);
  static void SetDispFlag(bool isVisible);
  static Ref<PsylliumController> Instance() { return instance_; }

  float Bpm = 120;
  void Fill(const GameObject& stage);  // creates the sticks in all audience areas of the stage
  void OnUpdate(double seconds);       // the stage calls it in every frame, with the second of the song

 private:
  static constexpr int kAreas = 6;
  void AddArea(const GameObject& area, int number);
  static inline Ref<PsylliumController> instance_;
  Own<Mesh> sticks_;
};
}  // namespace Live
