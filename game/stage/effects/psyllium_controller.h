// The light sticks of the audience, which swing with the song. All of them are one mesh, a triangle each. A small
// texture tells its shader how the people in each area swing at present, so a frame costs the same for any number of
// them.
//
//   PsylliumController::SetAreaAnimation(PsylliumController::All, "Sway", 12.5);
//   PsylliumController::SetAreaColor(PsylliumController::Floor1F, PsylliumController::ColorMode::Simple, 0.85f, mint);
#pragma once

#include <optional>
#include <random>

#include "engine/renderer.h"
#include "game/stage/effects/psyllium_animation.h"

namespace Live {
using namespace engine;

// An audience area of a stage. Its object is a square of one metre, scaled to the size of the area.
struct PsylliumArea {
  std::string object;
  int flag = 0;                                   // its AreaFlag
  float widthSpan = 1, depthSpan = 1;             // metres between people, and between rows
  float widthRandom = 0.1f, depthRandom = 0.05f;  // how far they may stand from their place
  FIELDS(PsylliumArea, object, flag, widthSpan, depthSpan, widthRandom, depthRandom)

  std::vector<vec3> GetAreaPoints(const GameObject& square, std::minstd_rand* random) const;
};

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

  // These do nothing when there is no audience. `since` is the second of the song in which the movement begins.
  static void SetAreaAnimation(int areaFlag, std::string_view name, double since);
  static void SetAreaColor(int areaFlag, ColorMode mode, float rate, const Color& color);
  static void SetDispFlag(bool isVisible);
  static Ref<PsylliumController> Instance() { return instance_; }

  std::vector<Color> defaultColors;  // everybody has one of them; none: the colors of the five lines
  void Fill(const GameObject& stage, const std::vector<PsylliumArea>& areas);
  float beatsPerMinute = 120;     // of the song
  void Begin();                   // a song; everybody has a color of his own and swings from side to side
  void OnUpdate(double seconds);  // the stage calls it in every frame, with the second of the song

 private:
  struct AreaInfo {
    int flag = 0;
    int animation = 0;
    double since = 0;
    float colorRate = 0;
    Color color{1};
  };
  void AddStick(const vec3& hand, size_t area, std::minstd_rand& random);
  static inline Ref<PsylliumController> instance_;
  std::optional<PsylliumAnimation> animations_;
  std::vector<AreaInfo> areaInfos_;
  std::vector<uint64_t> info_;  // the pixels of the texture, each of four halves
  Own<Texture> infoTexture_;
  Own<Mesh> sticks_;
};
}  // namespace Live
