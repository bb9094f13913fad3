#include "game/live/screens/hud/skill_icons.h"

#include <algorithm>

#include "engine/assets.h"
#include "engine/tween.h"

namespace Live::InGame {
REGISTER(SkillIcons)

namespace {
constexpr const char* kSigns[] = {"combo", "combo_D", "damage_D", "defense", "defense_D",
                                  "HP",    "scoreup", "timing",   "timing_D"};  // indexed by SkillIconType
Ref<Sprite> SignOf(size_t type) { return BuiltIn<Sprite>(Format("things/sprites/ico_skill_{0}", kSigns[type])); }
}  // namespace

Ref<Sprite> SkillIcons::SignOf(const UnitSkill& skill) {
  const SkillIconType type = SkillManager::IconOf(skill);
  return type == SkillIconType::None ? nullptr : InGame::SignOf(size_t(type));
}

void SkillIcons::Awake() {
  for (size_t i = 0; i < icons_.size(); ++i) {
    icons_[i].image = i ? Copy(icon_, Object()) : icon_;
    icons_[i].image->sprite = InGame::SignOf(i);
    icons_[i].image->Object()->SetActive(false);
  }
}

void SkillIcons::Follow(MusicGameManager& game) {
  game.skillManager.Started.Add(this, &SkillIcons::AddIcon);
  game.skillManager.Ended.Add(this, &SkillIcons::RemoveIcon);
}

void SkillIcons::AddIcon(const UnitSkill& skill) {
  const SkillIconType type = SkillManager::IconOf(skill);
  if (type == SkillIconType::None || skill.category == SkillCategory::Heal) return;  // healing has no duration
  Icon& icon = icons_[size_t(type)];
  if (icon.users++) return;
  icon.number = ++last_;
  if (icon.size > 0) return;  // the icon is still fading out
  icon.image->Object()->localPosition.x = 0;
  icon.image->Object()->SetActive(true);
}

void SkillIcons::RemoveIcon(const UnitSkill& skill) {
  const SkillIconType type = SkillManager::IconOf(skill);
  if (type != SkillIconType::None && skill.category != SkillCategory::Heal) --icons_[size_t(type)].users;
}

void SkillIcons::LateUpdate() {
  constexpr float pitch = 54;
  for (Icon& icon : icons_) {
    const Ref<GameObject> object = icon.image->Object();
    if (!object->IsActive()) continue;
    icon.size = Clamp01(icon.size + (icon.users ? 0.1f : -0.14f));
    object->localScale = vec3(icon.users ? EaseAt(Ease::OutBack, icon.size) : icon.size);
    if (icon.size <= 0) object->SetActive(false);
    if (!icon.users) continue;
    const auto newer =
        std::ranges::count_if(icons_, [&](const Icon& other) { return other.users && other.number > icon.number; });
    const float target = pitch * float(newer), gap = target - object->localPosition.x;
    object->localPosition.x = std::abs(gap) < 0.1f ? target : object->localPosition.x + gap * 0.2f;
  }
}
}  // namespace Live::InGame
