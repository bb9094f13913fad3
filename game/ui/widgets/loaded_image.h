// An image whose picture comes later. Until then its place shows five quiet lines, with a rest on them when the picture
// cannot be had; then it may be asked for again. Of several pictures asked for in a row the last one stays, and
// only what is shown or on its way is kept in memory.
#pragma once

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/framework/words.h"

namespace VX {
struct VX_CommonLoadingSetting {
  Ref<Material> LoadingMaterial;  // draws the places of pictures that are not there; none: they stay empty
};

class LoadedImage : public Image {
  FIELDS_OF(LoadedImage, Image, MyLoadingEffectEnable)

 public:
  static VX_CommonLoadingSetting& CommonLoadingSetting();  // of all images

  bool MyLoadingEffectEnable = true;  // false: the old picture stays until the new one is there
  bool IsImageLoading() const { return bool(coming_); }

  // Called once, with whether the picture is there; false also when another one was asked for meanwhile.
  using EndAction = std::function<void(bool isThere)>;

  void BeforeDrawing() override;
  void Build(Shape& shape) override;

 protected:
  // `ask` loads in the name of `user`, which lives as long as that picture is wanted, and calls Show.
  void Load(EndAction endAction, const std::function<void(Ref<Thing> user)>& ask);
  void Show(Ref<Sprite> picture, bool isThere);  // ends the load
  void ShowOther(Ref<Sprite> picture);           // one that somebody else keeps; none: nothing
  void Join(EndAction endAction);                // of the load that is on its way, or has succeeded

 private:
  void AddPlace(Shape& shape, float alpha);
  Own<Thing> shown_, coming_;  // as long as they live, their pictures do
  std::vector<EndAction> endActions_;
  enum { Lines, Rest, Nothing } place_ = Lines;  // what is there without a picture
  bool wasPlaceSeen_ = false;
  float arrived_ = 1;  // how much of the picture has appeared
  Tween arrival_;
};
}  // namespace VX
