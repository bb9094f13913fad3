#include "game/app/flow/figures/packed_sprite_image.h"

#include <algorithm>
#include <array>

#include "engine/assets.h"

namespace Live {
REGISTER(PackedSpriteData)
REGISTER(PackedSpriteImage)

void PackedSpriteImage::LoadExImage(const Ref<PackedSpriteData>& sprites) {
  data_ = sprites;
  body_ = face_ = nullptr;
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

void PackedSpriteImage::DisplayImage(std::string_view name) {
  if (const Ref<Sprite> sprite = FindSprite(name)) body_ = sprite;
}
void PackedSpriteImage::HideImage(std::string_view name) {
  const Ref<Sprite> sprite = FindSprite(name);
  if (!sprite) return;
  for (Ref<Sprite>* shown : {&body_, &face_})
    if (*shown == sprite) *shown = nullptr;
}
void PackedSpriteImage::SetPosition(std::string_view positionName, std::string_view name) {
  const Position* const position = FindPosition(positionName);
  const Ref<Sprite> sprite = FindSprite(name);
  if (!position || !sprite || name == position->spriteName) return;
  face_ = sprite;
  faceAt_ = position->position;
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
  object->localPosition = vec3((position->position - on->pixels.size / 2.0f) * scale, 0);
  return positionObjects_.emplace_back(object);
}

// The body is cut around the face, and only the piece in the middle has both.
void PackedSpriteImage::Build(Shape& shape) {
  if (!body_ || !body_->texture) return;
  static const Own<Material>& layered = *new Own(Material::Make("layered"));
  const vec2 size = body_->pixels.size, textureSize(body_->texture->Width(), body_->texture->Height());
  const float scale = Scale();
  const bool hasFace = face_ && face_->texture == body_->texture;
  const vec2 low = hasFace ? glm::clamp(faceAt_, vec2(0), size) : vec2(0);
  const vec2 high = hasFace ? glm::clamp(faceAt_ + face_->pixels.size, low, size) : low;
  shape.Use(body_->texture, false, layered);
  const std::array x{0.0f, low.x, high.x, size.x}, y{0.0f, low.y, high.y, size.y};
  for (size_t row = 0; row < 3; ++row)
    for (size_t column = 0; column < 3; ++column) {
      const vec2 from(x[column], y[row]), part = vec2(x[column + 1], y[row + 1]) - from;
      if (part.x <= 0 || part.y <= 0) continue;
      const size_t first = shape.corners.size();
      shape.AddRect({(from - size / 2.0f) * scale, part * scale},
                    {(body_->pixels.min + from) / textureSize, part / textureSize}, color);
      const bool isFace = hasFace && row == 1 && column == 1;
      for (size_t i = first; i < shape.corners.size(); ++i) {
        Shape::Corner& corner = shape.corners[i];
        const vec2 onBody = corner.uv * textureSize - body_->pixels.min;
        corner.field = isFace ? (face_->pixels.min + onBody - faceAt_) / textureSize : vec2(-1);
      }
    }
}
}  // namespace Live
