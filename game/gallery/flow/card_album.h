// Ten thousand cards, to be sorted and to be seen by person.
#pragma once

#include "game/gallery/flow/said.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Gallery {
using namespace engine;

struct CardInfo {
  int id = 0, person = 0, rarity = 0, attribute = 0;  // from 1 on; even rarities are evolved
  int highestLevel = 0;
  Said title, name, line;   // whose it is, and what she says on it
  std::vector<int> values;  // singing, dance, expression, strength, spirit
  FIELDS(CardInfo, id, person, rarity, attribute, highestLevel, title, name, line, values)

  std::string Picture(const std::string& kind) const;  // its asset key: "g", "sql" ...
};
Ref<Sprite> AttributeSign(int attribute);

struct OwnedCard {
  int info = 0;  // which one it is
  int number = 0, level = 1;
};

class AlbumCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(AlbumCell, VX_ScrollViewCellBase, picture, frame, attribute, plus, level)

 public:
  void Show(const CardInfo& card, int itsLevel);

 private:
  Ref<VX::VX_ImageCustom> picture;
  Ref<Image> frame, attribute;
  Ref<GameObject> plus;
  Ref<Text> level;
};

class CardAlbum : public VX::VX_ScrollViewBase<AlbumCell, OwnedCard> {
  FIELDS_OF(CardAlbum, VX_ScrollViewBase, infos, number, persons, sort, sortNames, order, arrow, count)

 public:
  const CardInfo& InfoOf(const OwnedCard& card) const { return infos[size_t(card.info)]; }
  void Start() override;
  int MaxSubCellCount() const override;  // as many as fit
  void LateUpdate() override;

 private:
  void SetTheContents(AlbumCell& cell, int index, const OwnedCard& card) override;
  std::vector<OwnedCard> SortData(std::vector<OwnedCard> cards) override;
  void Rearrange();
  void Spread();

  std::vector<CardInfo> infos;
  int number = 0;                    // of cards
  std::vector<Ref<Toggle>> persons;  // the first one is for all
  Ref<Button> sort, order;
  std::vector<Ref<GameObject>> sortNames;
  Ref<GameObject> arrow;
  Ref<Text> count;
};
}  // namespace Gallery
