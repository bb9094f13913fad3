// A live without a stage, for slow devices: a picture, the five of the unit as small figures that move as they like
// while the music plays, and the card of an idol whose skill begins. On the slowest devices nothing moves.
#pragma once

#include "game/data/config/game_const.h"
#include "game/live/notes/music_game_manager.h"
#include "game/live/screens/spot_lights.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
class InGame2DSystem : public Widget {
  FIELDS_OF(InGame2DSystem, Widget, background_, lamps_, members_, card_)

 public:
  void Follow(const MusicGameManager& game, Event<int>& skillShown);  // the event tells the id of a card
  Task Load(InGameLiveParameter live, GameConst::DanceModeSpec spec);

  void LateUpdate() override;
  bool Accepts(const Touch&) override { return false; }
  void Build(Shape& shape) override;

 private:
  enum class AnimationType { StandBy, JumpSmall, JumpLarge, Rotate };
  struct Character {
    Ref<GameObject> object;
    Ref<VX::VX_ImageCustom> pictures[2];  // the second one sings
    AnimationType type = AnimationType::StandBy;
    double since = 0, next = 0;  // times of the song: its movement began, and another one may begin
    bool isSinging = false, hasChanged = false;
  };
  struct Card {
    int id = 0;
    Ref<VX::VX_ImageCustom> picture;
  };
  void Move(Character& character, double now);
  void StartSkillCutIn(int cardId);

  Ref<const MusicGameManager> game_;
  Ref<VX::VX_ImageCustom> background_;
  Ref<SpotLights> lamps_;
  std::vector<Ref<GameObject>> members_;
  Ref<GameObject> card_;
  std::vector<Character> characters_;
  std::vector<Card> cards_;
  GameConst::DanceModeSpec spec_ = GameConst::DanceModeSpec::High2D;
  double cutInSince_ = -1e9;
  float front_ = 0, back_ = 0;  // how far the lines below the card have come, and have gone
};
}  // namespace Live::InGame
