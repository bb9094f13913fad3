// Objects that stand for values, like the signs of the difficulties: the one of the present value is shown, the others
// are hidden. A document lists them:
//
//   "badges": {"switchObjs": [{"type": "Rare", "gameObject": "Star"}, {"type": "Event", "gameObject": "Flag"}]}
#pragma once

#include "engine/button.h"
#include "engine/image.h"
#include "game/api/records/data/kinds.h"
#include "game/data/config/game_enums.h"
#include "game/data/player/play_targets.h"

namespace Live {
using namespace engine;

template <class T> struct SwitchObject {
  struct SwitchObj {
    T type{};
    Ref<GameObject> gameObject;
    FIELDS(SwitchObj, type, gameObject)
  };
  std::vector<SwitchObj> switchObjs;
  void Switch(T value) const {
    for (const SwitchObj& one : switchObjs) one.gameObject->SetActive(one.type == value);
  }
  FIELDS(SwitchObject, switchObjs)
};
using SwitchDifficultyObject = SwitchObject<DifficultyType>;
using SwitchRarityObject = SwitchObject<RarityType>;
using SwitchGachaAutoEffectObject = SwitchObject<GachaLotAutoEffect>;
using CategoryIconControl = SwitchObject<LivePlayTargetCategory>;

struct SwitchArrayObject {
  std::vector<Ref<GameObject>> switchObjs;
  void Switch(int index) const {  // another index hides all
    for (size_t i = 0; i < switchObjs.size(); ++i) switchObjs[i]->SetActive(int(i) == index);
  }
  FIELDS(SwitchArrayObject, switchObjs)
};

struct SwitchCardRarityObject {
  struct SwitchObj {
    RarityType type = RarityType::NONE;
    AttributeType attribute = AttributeType::NONE;
    Ref<GameObject> gameObject;
    FIELDS(SwitchObj, type, attribute, gameObject)
  };
  std::vector<SwitchObj> switchObjs;
  void Switch(RarityType rarity, AttributeType attribute) const {
    for (const SwitchObj& one : switchObjs) one.gameObject->SetActive(one.type == rarity && one.attribute == attribute);
  }
  FIELDS(SwitchCardRarityObject, switchObjs)
};

// It can also change the picture of one image, which is hidden when no row has the attribute.
struct SwitchAttributeObject {
  struct SwitchObj {
    AttributeType type = AttributeType::NONE;
    Ref<GameObject> gameObject;
    Ref<Sprite> swapSprite;
    FIELDS(SwitchObj, type, gameObject, swapSprite)
  };
  std::vector<SwitchObj> switchObjs;
  Ref<Image> swapImage;
  void Switch(AttributeType attribute) const {
    bool isFound = false;
    for (const SwitchObj& one : switchObjs) {
      if (one.gameObject) one.gameObject->SetActive(one.type == attribute);
      if (one.type != attribute) continue;
      isFound = true;
      if (swapImage) swapImage->sprite = one.swapSprite;
    }
    if (swapImage) swapImage->Object()->SetActive(isFound);
  }
  FIELDS(SwitchAttributeObject, switchObjs, swapImage)
};

// The ranks of a play target, and one image with the sign of the present one.
struct IconControl {
  struct Icon {
    LivePlayTargetRank rank = LivePlayTargetRank::NONE;
    Ref<GameObject> obj;
    Ref<Sprite> sprite;
    FIELDS(Icon, rank, obj, sprite)
  };
  std::vector<Icon> icons;
  Ref<Image> switchSprite;
  void Switch(LivePlayTargetRank rank) const { Show(rank, rank); }
  void Active(LivePlayTargetRank rank) const { Show(LivePlayTargetRank::NONE, rank); }  // with all that are below it
  FIELDS(IconControl, icons, switchSprite)

 private:
  void Show(LivePlayTargetRank from, LivePlayTargetRank to) const {
    for (const Icon& icon : icons) {
      if (icon.obj) icon.obj->SetActive(from <= icon.rank && icon.rank <= to);
      if (switchSprite && icon.rank == to) switchSprite->sprite = icon.sprite;
    }
  }
};

// Several objects for each difficulty.
struct SwitchingDifficultyObj {
  std::vector<Ref<GameObject>> easyObj, normalObj, hardObj, extraObj;
  void SetActive(DifficultyType difficulty, bool isActive) const {
    using enum DifficultyType;
    for (const auto& [type, objects] :
         {std::pair(Easy, &easyObj), {Normal, &normalObj}, {Hard, &hardObj}, {Expert, &extraObj}})
      if (type == difficulty)
        for (const Ref<GameObject>& object : *objects) object->SetActive(isActive);
  }
  void Activate(DifficultyType difficulty) const { SetActive(difficulty, true); }
  void DeactiveAll() const {
    using enum DifficultyType;
    for (const DifficultyType type : {Easy, Normal, Hard, Expert}) SetActive(type, false);
  }
  FIELDS(SwitchingDifficultyObj, easyObj, normalObj, hardObj, extraObj)
};

// The base of records that say what a toggle stands for.
struct TogglePairBase {
  Ref<Toggle> toggle;
  Event<bool>& onValueChanged() const { return toggle->Changed; }
  bool isOn() const { return toggle->IsOn(); }
  bool isActive() const { return toggle->Object()->IsActive(); }
};
}  // namespace Live
