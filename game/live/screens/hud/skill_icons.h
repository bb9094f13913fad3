// The icons of the active skills, newest first. Skills of one kind share an icon.
#pragma once

#include <array>

#include "engine/image.h"
#include "game/live/notes/music_game_manager.h"

namespace Live::InGame {
class SkillIcons : public Component {
  FIELDS_OF(SkillIcons, Component, icon_)

 public:
  static Ref<Sprite> SignOf(const UnitSkill& skill);  // may be empty

  void Follow(MusicGameManager& game);

  void Awake() override;
  void LateUpdate() override;

 private:
  void AddIcon(const UnitSkill& skill);
  void RemoveIcon(const UnitSkill& skill);

  Ref<Image> icon_;  // the template of all icons
  struct Icon {
    Ref<Image> image;
    int users = 0;   // active skills of this kind
    int number = 0;  // order of appearance
    float size = 0;
  };
  std::array<Icon, 9> icons_;  // indexed by SkillIconType
  int last_ = 0;               // number of the newest icon
};
}  // namespace Live::InGame
