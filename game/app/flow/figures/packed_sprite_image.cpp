#include "game/app/flow/figures/packed_sprite_image.h"

#include <algorithm>

#include "engine/assets.h"

namespace Live {
REGISTER(PackedSpriteData)
REGISTER(PackedSpriteImage)

void PackedSpriteImage::LoadExImage(const Ref<PackedSpriteData>& sprites) {
  data_ = sprites;
  body_ = nullptr;
  placed_.clear();
  for (const Ref<GameObject>& object : std::exchange(positionObjects_, {}))
    if (object) object->Destroy();
}
const PackedSpriteData::SpritePositionData* PackedSpriteImage::FindPosition(std::string_view name) const {
  if (!data_) return nullptr;
  const auto found = std::ranges::find(data_->positionList, name, &Position::name);
  return found == data_->positionList.end() ? nullptr : &*found;
}
Ref<Sprite> PackedSpriteImage::FindSprite(std::string_view name) const {
  if (!data_) return nullptr;
  const auto found = std::ranges::find(data_->sprites, name, &PackedSpriteData::NamedSprite::name);
  return found == data_->sprites.end() ? nullptr : found->sprite;
}

std::string_view PackedSpriteImage::NameAt(int index) const {
  return data_ && index >= 0 && size_t(index) < data_->sprites.size() ? data_->sprites[size_t(index)].name
                                                                      : std::string_view();
}

void PackedSpriteImage::DisplayImage(std::string_view name) {
  const Ref<Sprite> sprite = FindSprite(name);
  if (!sprite) return;
  if (!body_) body_ = sprite;
  const auto known = std::ranges::find(placed_, sprite, &Placed::sprite);
  if (sprite == body_) isBodyShown_ = true;
  else if (known != placed_.end()) known->isShown = true;
  else placed_.push_back({"", sprite});
  Rebuild();
}
void PackedSpriteImage::HideImage(std::string_view name) {
  const Ref<Sprite> sprite = FindSprite(name);
  if (!sprite) return;
  if (sprite == body_) isBodyShown_ = false;
  for (Placed& one : placed_) one.isShown &= one.sprite != sprite;
  Rebuild();
}
void PackedSpriteImage::SetPosition(std::string_view positionName, std::string_view name) {
  const Position* const position = FindPosition(positionName);
  const Ref<Sprite> sprite = FindSprite(name);
  if (!position || !sprite || name == position->spriteName) return;
  std::erase_if(placed_, [&](const Placed& one) { return one.sprite == sprite; });
  for (Placed& one : placed_) one.isShown &= one.position != positionName;
  placed_.push_back({std::string(positionName), sprite});
  Rebuild();
}
std::optional<vec2> PackedSpriteImage::PlaceOf(const Ref<Sprite>& sprite, size_t most) const {
  if (sprite == body_) return isBodyShown_ ? std::optional(vec2(0)) : std::nullopt;
  const auto placed = std::ranges::find(placed_, sprite, &Placed::sprite);
  if (placed == placed_.end() || !placed->isShown || !most) return {};
  const Position* const position = FindPosition(placed->position);
  if (!position) return glm::round((body_->pixels.size - sprite->pixels.size) / 2.0f);
  const std::optional<vec2> on = PlaceOf(FindSprite(position->spriteName), most - 1);
  return on ? std::optional(*on + position->position) : std::nullopt;
}
float PackedSpriteImage::Scale() const { return body_ && body_->scale > 0 ? sizeScale / body_->scale : sizeScale; }
Ref<GameObject> PackedSpriteImage::GetPosition(std::string_view positionName) {
  for (const Ref<GameObject>& object : positionObjects_)
    if (object && object->name == positionName) return object;
  const Position* const position = FindPosition(positionName);
  const Ref<Sprite> on = position ? FindSprite(position->spriteName) : nullptr;
  if (!on) return nullptr;
  const Ref<GameObject> object = GameObject::Make(position->name, Object());
  const float scale = on->scale > 0 ? sizeScale / on->scale : sizeScale;
  const vec2 size = (body_ ? body_ : on)->pixels.size;
  const vec2 from = PlaceOf(on, placed_.size()).value_or((size - on->pixels.size) / 2.0f);
  object->localPosition = vec3((from + position->position - size / 2.0f) * scale, 0);
  return positionObjects_.emplace_back(object);
}

// The body and the sprites that stand out beyond it are cut into pieces, each with at most one sprite on the body.
void PackedSpriteImage::Build(Shape& shape) {
  if (!body_ || !body_->texture) return;
  static const Own<Material>& layered = *new Own(Material::Make("layered"));
  const vec2 size = body_->pixels.size, textureSize(body_->texture->Width(), body_->texture->Height());
  const float scale = Scale();
  shape.Use(body_->texture, false, layered);
  std::vector<float> x{0, size.x}, y{0, size.y};
  std::vector<std::pair<Rect, vec2>> shown;  // where it stands, and where its pixels begin
  for (const Placed& one : placed_) {
    const std::optional<vec2> at = PlaceOf(one.sprite, placed_.size());
    if (!at || one.sprite->texture != body_->texture) continue;
    const vec2 high = *at + one.sprite->pixels.size;
    shown.push_back({{*at, one.sprite->pixels.size}, one.sprite->pixels.min});
    x.insert(x.end(), {at->x, high.x});
    y.insert(y.end(), {at->y, high.y});
  }
  std::ranges::sort(x);
  std::ranges::sort(y);
  for (size_t row = 0; row + 1 < y.size(); ++row)
    for (size_t column = 0; column + 1 < x.size(); ++column) {
      const vec2 from(x[column], y[row]), part = vec2(x[column + 1], y[row + 1]) - from;
      if (part.x <= 0 || part.y <= 0) continue;
      const vec2 middle = from + part / 2.0f;
      std::optional<vec2> on;  // from a place to the pixel of the sprite that lies there
      for (const auto& [area, pixels] : shown)
        if (area.Contains(middle)) on = pixels - area.min;
      const bool isBody = isBodyShown_ && Rect{vec2(0), size}.Contains(middle);
      if (!isBody && !on) continue;
      const vec2 begin = isBody ? body_->pixels.min : *on;
      const size_t first = shape.corners.size();
      shape.AddRect({(from - size / 2.0f) * scale, part * scale}, {(begin + from) / textureSize, part / textureSize},
                    color);
      for (size_t i = first; i < shape.corners.size(); ++i) {
        Shape::Corner& corner = shape.corners[i];
        const vec2 place = corner.uv * textureSize - begin;
        corner.field = isBody && on ? (*on + place) / textureSize : vec2(-1);
      }
    }
}
}  // namespace Live
