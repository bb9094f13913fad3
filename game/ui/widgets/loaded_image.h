// The base of images whose pictures are loaded. Until then a placeholder is drawn: five lines, and a rest sign on them
// if loading has failed. After a failure the picture can be requested again. When several pictures are requested, only
// the last one is shown. The visible picture and the one that is being loaded are kept in memory.
#pragma once

#include "engine/image.h"
#include "engine/tween.h"
#include "game/framework/words.h"

namespace VX {
struct VX_CommonLoadingSetting {
  Ref<Material> LoadingMaterial;  // draws the placeholders; none: images stay empty until they are loaded
};

class LoadedImage : public Image {
  FIELDS_OF(LoadedImage, Image, MyLoadingEffectEnable)

 public:
  static VX_CommonLoadingSetting& CommonLoadingSetting();  // shared by all images

  bool MyLoadingEffectEnable = true;  // false: the old picture stays visible until the new one is loaded
  bool IsImageLoading() const { return bool(coming_); }

  // Called once. `isThere` is false if loading has failed, or if another picture was requested in the meantime.
  using EndAction = std::function<void(bool isThere)>;

  void BeforeDrawing() override;
  void Build(Shape& shape) override;

 protected:
  // `ask` requests the picture with `user` as its owner, which exists as long as it is needed, and then calls Show.
  void Load(EndAction endAction, const std::function<void(Ref<Thing> user)>& ask);
  void Show(Ref<Sprite> picture, bool isThere);  // ends the load
  void ShowOther(Ref<Sprite> picture);           // shows one that somebody else keeps; an empty Ref clears the image
  void Join(EndAction endAction);  // adds a callback to the running load, or calls it if the picture is loaded

 private:
  void AddPlace(Shape& shape, float alpha);
  Own<Thing> shown_, coming_;  // the owners of the visible picture and of the one that is being loaded
  std::vector<EndAction> endActions_;
  enum { Lines, Rest, Nothing } place_ = Lines;  // the current placeholder
  bool wasPlaceSeen_ = false;
  float arrived_ = 1;  // alpha of the new picture
  Tween arrival_;
};
}  // namespace VX
