// A figure of several sprites: a body, and others at their places on it, like a face. It fades as one picture.
//
//   figure_->LoadExImage(sprites);
//   figure_->DisplayImage("chr_00000003_1_s");
//   figure_->SetPosition("chr_00000003_1_f", "chr_00000003_1_f_02");
#pragma once

#include "engine/material.h"
#include "engine/widget.h"
#include "game/framework/words.h"

namespace Live {
// All sprites of a figure. It stands on a template, which is downloaded with its pictures.
class PackedSpriteData : public Component {
  FIELDS_OF(PackedSpriteData, Component, sprites, positionList)

 public:
  struct NamedSprite {
    std::string name;
    Ref<Sprite> sprite;
    FIELDS(NamedSprite, name, sprite)
  };
  struct SpritePositionData {
    std::string name, spriteName;
    vec2 position{0};  // in pixels from the lower left corner of that sprite
    FIELDS(SpritePositionData, name, spriteName, position)
  };
  std::vector<NamedSprite> sprites;
  std::vector<SpritePositionData> positionList;
};

// The middle of its object is the middle of the figure, which has its own size.
class PackedSpriteImage : public Widget {
  FIELDS_OF(PackedSpriteImage, Widget, sizeScale, body_)

 public:
  float sizeScale = 1;

  void LoadExImage(const Ref<PackedSpriteData>& sprites);  // nothing is shown until DisplayImage
  Ref<PackedSpriteData> PackerExData() const { return data_; }
  // Adds a sprite: the first one is the body, and others lie on its middle. Each goes by its name or by its number in
  // the set. An unknown one changes nothing.
  void DisplayImage(std::string_view name);
  void DisplayImage(int index) { DisplayImage(NameAt(index)); }
  void HideImage(std::string_view name);
  void HideImage(int index) { HideImage(NameAt(index)); }
  // Replaces the sprite that was there. Each keeps its place while it is hidden. A place can belong to a sprite that
  // has got one itself, and moves and hides with it.
  void SetPosition(std::string_view positionName, std::string_view name);
  void SetPosition(std::string_view positionName, int index) { SetPosition(positionName, NameAt(index)); }
  // An object at that place, to which others can be added; none for an unknown place.
  Ref<GameObject> GetPosition(std::string_view positionName);

  bool Listens() const override { return false; }
  void Build(Shape& shape) override;

 private:
  using Position = PackedSpriteData::SpritePositionData;
  const Position* FindPosition(std::string_view name) const;
  Ref<Sprite> FindSprite(std::string_view name) const;
  std::string_view NameAt(int index) const;
  float Scale() const;  // units per pixel
  // The lower left corner of a sprite, in pixels from that of the body. None: it is hidden, or stands on one that is.
  // `most`: places that lead in a circle lead nowhere.
  std::optional<vec2> PlaceOf(const Ref<Sprite>& sprite, size_t most) const;

  Ref<PackedSpriteData> data_;
  Ref<Sprite> body_;
  bool isBodyShown_ = false;  // without it only the sprites on its middle are seen
  struct Placed {
    std::string position;  // empty: the middle
    Ref<Sprite> sprite;
    bool isShown = true;
  };
  std::vector<Placed> placed_;  // where two overlap, only the later one is seen on the body
  std::vector<Ref<GameObject>> positionObjects_;
};
}  // namespace Live
