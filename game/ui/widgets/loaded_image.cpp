#include "game/ui/widgets/loaded_image.h"

#include <cmath>

#include "game/resources/loading/resource_manager.h"

namespace VX {
VX_CommonLoadingSetting& LoadedImage::CommonLoadingSetting() {
  static VX_CommonLoadingSetting setting{BuiltIn<Material>("Material/Loading/LoadingMaterial")};
  return setting;
}

static void Tell(const std::vector<LoadedImage::EndAction>& endActions, bool isThere) {
  for (const LoadedImage::EndAction& endAction : endActions)
    if (endAction) endAction(isThere);
}

void LoadedImage::Load(EndAction endAction, const std::function<void(Ref<Thing> user)>& ask) {
  const std::vector<EndAction> overtaken = std::exchange(endActions_, {std::move(endAction)});
  coming_ = Own<Thing>(new AssetUser(Object()));
  place_ = Lines;
  wasPlaceSeen_ = false;
  arrival_.Complete();
  if (MyLoadingEffectEnable) {
    sprite = nullptr;
    shown_ = {};
  }
  Rebuild();
  ask(coming_);
  Tell(overtaken, false);
}
void LoadedImage::Join(EndAction endAction) {
  if (IsImageLoading()) endActions_.push_back(std::move(endAction));
  else if (endAction) endAction(true);
}

void LoadedImage::Show(Ref<Sprite> picture, bool isThere) {
  sprite = picture;
  shown_ = std::exchange(coming_, {});
  place_ = !isThere ? Rest : picture ? Lines : Nothing;
  Rebuild();
  if (sprite && wasPlaceSeen_) {
    arrived_ = 0;
    const auto appear = [this](float share) {
      arrived_ = share;
      Rebuild();
    };
    arrival_ = Animate(this, 0, 1, 0.24f, appear, Ease::OutCubic);
  }
  Tell(std::exchange(endActions_, {}), isThere);
}
void LoadedImage::ShowOther(Ref<Sprite> picture) {
  const std::vector<EndAction> overtaken = std::exchange(endActions_, {});
  coming_ = {};
  wasPlaceSeen_ = false;
  arrival_.Complete();
  Show(picture, true);
  Tell(overtaken, false);
}

void LoadedImage::BeforeDrawing() {
  constexpr double wave = 3.2;  // seconds
  const Ref<Material> material = CommonLoadingSetting().LoadingMaterial;
  if (!sprite && place_ == Lines && material) material->Set("_Wave", float(std::fmod(Now.time, wave) / wave));
}
void LoadedImage::Build(Shape& shape) {
  const bool hasPicture = sprite || texture || standIn;
  // The placeholder stays until the picture is opaque, so that nothing behind them shows through.
  if (!hasPicture) AddPlace(shape, 1);
  else if (arrived_ < 1) AddPlace(shape, std::min(1.0f, 3 * (1 - arrived_)));
  if (!hasPicture) return;
  const float alpha = color.a;
  color.a *= arrived_;
  Image::Build(shape);
  color.a = alpha;
}
void LoadedImage::AddPlace(Shape& shape, float alpha) {
  const Ref<Material> material = CommonLoadingSetting().LoadingMaterial;
  const Rect area = Object()->Area();
  if (!MyLoadingEffectEnable || !material || place_ == Nothing) return;
  wasPlaceSeen_ = true;
  Color faded = color;
  faded.a *= alpha;
  shape.Use(nullptr, false, material);
  const Rect whole{{0, 0}, {1, 1}};
  if (radius > 0) shape.AddRound(area, whole, faded, radius);
  else shape.AddRect(area, whole, faded);
  for (Shape::Corner& corner : shape.corners) corner.field = {place_ == Rest ? -area.size.x : area.size.x, area.size.y};
}
}  // namespace VX
