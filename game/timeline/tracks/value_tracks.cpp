/*
 * Puts the values of a timeline's keys onto its target: the active state of an object, one field
 * of it or its components, or one property of a material. UpdateCache finds the field or the
 * renderer, and PreviewFrame then writes the value for a moment. AutoKey goes the other way and
 * adds a key where the current value differs from what the keys would show. Material tracks also
 * share one list of the values from before their changes, from which PlaySwitch restores them.
 */
#include "game/timeline/tracks/value_tracks.h"

#include <cmath>

#include "engine/format.h"
#include "engine/log.h"
#include "game/framework/utility/reflection_utility.h"

namespace Pavorine {
REGISTER(PVGOSetActiveTrack)
REGISTER(PVPropertyTrack)
REGISTER(PVMaterialTrack)

void PVGOSetActiveTrack::PreviewFrame(const Moment& moment) {
  const PVGOSetActiveKey* const key = KeyBefore(moment.frame);
  target->SetActive(key ? key->setActive : startActive);
}

// ---- the texts of values

static std::string FormatNumeric(double number) {
  const double size = std::abs(number);
  // Smaller numbers get more decimal places: 0.05 gets 3 and 0.002 gets 4. Zero and sizes below
  // 1e-5 end at 0, which selects the plain format.
  const int places = size >= 1 ? 2 : size >= 1e-2 ? 3 : size >= 1e-3 ? 4 : size >= 1e-4 ? 5 : size >= 1e-5 ? 6 : 0;
  return places ? Format("{0:N" + std::to_string(places) + "}", number) : Format("{0}", number);
}
using VX::Common::ReflectionUtility::ToString;

// ---- fields

static bool IsNumber(const Type& type) { return (type.kind == Type::Whole && !type.names) || type.kind == Type::Real; }

bool PVPropertyTrack::CanTween() const {
  return field_ && (IsNumber(*field_.type) || field_.type->kind == Type::Floats);
}
// A key without a name holds the enumeration as a number in val. A name that the type does not
// know gives no value.
static std::optional<int> EnumValue(const Type& type, const PVPropertyKey& key) {
  return key.valString.empty() ? int(key.val) : type.names().Find(key.valString);
}
void PVPropertyTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  if (!target) return;
  field_ = FindField(*target, fieldName);
  if (!field_) return LogError("Timeline: {0} has no field \"{1}\"", target->name, fieldName);
  // With field_ emptied, the other methods that test it do nothing for this track.
  if (field_.type->kind > Type::Floats && field_.type->kind != Type::Reference) {
    field_ = {};
    return LogError("Timeline: {0} is nothing that a key can hold", fieldName);
  }
  // Wrong names are reported here, because PreviewFrame passes over them silently.
  if (field_.type->names)
    for (const PVPropertyKey& key : keys)
      if (!EnumValue(*field_.type, key)) LogError("Timeline: {0} cannot be \"{1}\"", fieldName, key.valString);
}
void PVPropertyTrack::PreviewFrame(const Moment& moment) {
  if (!field_) return;
  const Type& type = *field_.type;
  const auto [from, to, share] = SpanAt(moment);
  if (&type == &typeOf<quat>) {
    // Without a second key, b equals a and the rotation stays at a. The quat constructor takes w
    // first, while vect4 keeps it last.
    const vec4 &a = from->vect4, &b = to ? to->vect4 : a;
    *static_cast<quat*>(field_.at) = Slerp(quat(a.w, a.x, a.y, a.z), quat(b.w, b.x, b.y, b.z), share);
  } else if (type.kind == Type::Floats) {
    const vec4 value = ValueAt(moment, &PVPropertyKey::vect4);
    // Only the size of the field is copied, so a field of three floats takes x, y and z and leaves
    // the memory behind it alone.
    std::memcpy(field_.at, &value, type.size);
  } else if (IsNumber(type)) {
    const double value = ValueAt(moment, &PVPropertyKey::val);
    // Blended numbers are rounded for whole fields, so 2.6 becomes 3 instead of being cut to 2.
    Value(type.kind == Type::Whole ? std::nearbyint(value) : value).ConvertTo(field_.at, type);
  } else if (type.kind == Type::Bool) {
    *static_cast<bool*>(field_.at) = from->val > 0;
    SwitchIt();
  } else if (type.kind == Type::Whole) {
    // IsNumber has taken the plain whole numbers, so this one has names. An unknown name leaves
    // the field as it is.
    if (const auto value = EnumValue(type, *from)) Value(*value).ConvertTo(field_.at, type);
  } else if (type.kind == Type::Text || type.kind == Type::Name) {
    Value(from->valString).ConvertTo(field_.at, type);
  } else if (type.kind == Type::Reference) {
    type.refer(field_.at, from->valObj.Get());
  }
}
// PreviewFrame and AutoKey write the field directly in memory. Passing the state through
// SetEnabled lets the component act on it if the field was its switch. An owner that is not a
// component is skipped.
void PVPropertyTrack::SwitchIt() const {
  if (const Ref<Component> component = field_.owner.As<Component>()) component->SetEnabled(component->IsEnabled());
}
bool PVPropertyTrack::VerifyComponents(GameObject& object, bool adds) const {
  const size_t dot = fieldName.find('.');
  // "Group.alpha" needs the component "Group", while "scale" has no dot and needs none.
  return dot == fieldName.npos || HasComponent(object, fieldName.substr(0, dot), adds);
}
std::string PVPropertyTrack::TextOf(const PVKey& key) const {
  const auto& its = static_cast<const PVPropertyKey&>(key);
  if (!field_) return {};
  const Type& type = *field_.type;
  if (type.kind == Type::Floats) return ToString(Value::Of(&its.vect4, type));
  if (type.kind == Type::Bool) return its.val > 0 ? "(true)" : "(false)";
  if (type.kind == Type::Reference) return "\"" + (its.valObj ? its.valObj->name : "none") + "\"";
  if (type.names) return type.names().Of(EnumValue(type, its).value_or(0));
  return IsNumber(type) ? FormatNumeric(its.val) : "\"" + its.valString + "\"";
}
bool PVPropertyTrack::AutoKey(int frame, int frameRate) {
  UpdateCache();
  if (!field_) return false;
  const Type& type = *field_.type;
  // Kept because PreviewFrame below overwrites the field.
  const Value now = Value::Of(field_.at, type);
  if (!keys.empty()) {  // shows the frame, and puts the value back
    PreviewFrame({float(frame), frameRate});
    // Compared after the write, so that rounding to the type of the field counts too. If the keys
    // already give 0.5 here and the field holds 0.5, no key is added.
    const bool isSame = Value::Of(field_.at, type) == now;
    now.ConvertTo(field_.at, type);
    // The preview may have switched the component, so its switch has to follow the restored value.
    SwitchIt();
    if (isSame) return false;
  }
  PVPropertyKey& key = AddKey(frame);
  // Each kind goes to the member that PreviewFrame reads for it. A bool becomes 1 or -1, since it
  // is read as val > 0, and an enumeration is kept by name.
  if (type.kind == Type::Floats) std::memcpy(&key.vect4, field_.at, type.size);
  else if (type.kind == Type::Text) key.valString = now.As<std::string>();
  else if (type.kind == Type::Name) key.valString = static_cast<const Id*>(field_.at)->Text();
  else if (type.kind == Type::Reference) key.valObj = now.As<Ref<Asset>>();
  else if (type.kind == Type::Bool) key.val = now.As<bool>() ? 1 : -1;
  else if (type.names) key.valString = type.names().Of(now.As<int>());
  else key.val = now.As<double>();
  return true;
}

// ---- materials

void PVMaterialTrack::UpdateCache() {
  KeyedTrack::UpdateCache();
  renderer_ = target ? target->Get<Renderer>() : nullptr;
  if (!renderer_ && !materialOverride) return LogWarning("Renderer not found for track: {0}", name);
  if (!renderer_) return;
  const std::vector<Ref<Material>>& all = renderer_->materials;
  // An index of -1 turns into a huge size_t and fails this test, as does one past the end, so the
  // search below runs.
  if (size_t(materialIndex) < all.size() && all[size_t(materialIndex)]) return;
  const auto first = std::ranges::find_if(all, [](const Ref<Material>& material) { return bool(material); });
  if (first != all.end()) {
    // The index is written back: with an empty first slot and a material in the second, -1 becomes
    // 1.
    materialIndex = int(first - all.begin());
  } else {
    // Makes Moved() fall back on materialOverride, which may be empty.
    renderer_ = nullptr;
    LogWarning("Material not found for track: {0}", name);
  }
}
// Can be null, so callers check it before Read or Write, which dereference it.
Material* PVMaterialTrack::Moved() const {
  return renderer_ ? &renderer_->OwnMaterial(materialIndex) : materialOverride.Get();
}
std::string PVMaterialTrack::TextOf(const PVKey& key) const {
  const auto& its = static_cast<const PVMaterialKey&>(key);
  switch (propertyType) {
    case ValueType::Color:
    case ValueType::Vector: return ToString(its.color);
    case ValueType::Float:
    case ValueType::Range: return FormatNumeric(its.val);
    case ValueType::TexEnv: return its.texture ? its.texture->name : "None";
    case ValueType::TexOfs: return ToString(its.texOfs);
    case ValueType::TexScale: return ToString(its.texScale);
    case ValueType::None: break;
  }
  return {};
}
PVMaterialKey PVMaterialTrack::Read() const {
  const Material& material = *Moved();
  PVMaterialKey value;
  // These comparisons rely on the order of ValueType, so a new type must be placed with care. None
  // is -1 and takes the first branch.
  if (propertyType <= ValueType::Vector) value.color = material.GetVector(property);
  else if (propertyType <= ValueType::Range) value.val = material.GetFloat(property);
  else value.texture = material.GetTexture(property);
  const vec4 tiling = material.GetTiling(property);
  // Tiling holds the scale in x and y and the offset in z and w: (2, 1, 0.5, 0) is scale (2, 1)
  // and offset (0.5, 0).
  value.texScale = vec2(tiling);
  value.texOfs = vec2(tiling.z, tiling.w);
  return value;
}
void PVMaterialTrack::Write(const PVMaterialKey& value) {
  Material& material = *Moved();
  // SetTiling takes scale and offset together, so the half that is not being changed is passed
  // back as it was.
  const vec4 tiling = material.GetTiling(property);
  switch (propertyType) {
    case ValueType::Color:
    case ValueType::Vector: return material.Set(property, value.color);
    case ValueType::Float:
    case ValueType::Range: return material.Set(property, value.val);
    case ValueType::TexEnv: return material.Set(property, value.texture);
    case ValueType::TexOfs: return material.SetTiling(property, vec2(tiling), value.texOfs);
    case ValueType::TexScale: return material.SetTiling(property, value.texScale, vec2(tiling.z, tiling.w));
    case ValueType::None: return;
  }
}
// What a material had before a take changed it. All tracks share these, because a take that has ended leaves its last
// value to the next one.
struct PVMaterialTrack::First {
  Ref<Material> material;
  Id property;
  ValueType type;
  PVMaterialKey value;
};
std::vector<PVMaterialTrack::First>& PVMaterialTrack::Firsts() {
  // Never deleted, so no destructor releases these references while the program exits.
  static auto& all = *new std::vector<First>;
  return all;
}
// Material, property and type together identify an entry, so the offset and the scale of one
// texture are remembered apart.
std::vector<PVMaterialTrack::First>::iterator PVMaterialTrack::FindFirst() const {
  return std::ranges::find_if(Firsts(), [&, moved = Moved()](const First& one) {
    return one.material == moved && one.property == property && one.type == propertyType;
  });
}
void PVMaterialTrack::PreviewFrame(const Moment& moment) {
  if (!Moved()) return;
  // Must come before Write, or the changed value would be remembered. An existing entry is kept,
  // even if another track made it, because it holds the older value.
  if (FindFirst() == Firsts().end()) {
    // Drops entries whose material is gone, so that they do not pile up.
    std::erase_if(Firsts(), [](const First& one) { return !one.material; });
    Firsts().push_back({Moved(), property, propertyType, Read()});
  }
  PVMaterialKey now;
  now.val = ValueAt(moment, &PVMaterialKey::val);
  now.color = ValueAt(moment, &PVMaterialKey::color);
  now.texOfs = ValueAt(moment, &PVMaterialKey::texOfs);
  now.texScale = ValueAt(moment, &PVMaterialKey::texScale);
  // Textures cannot be blended, so the earlier key's texture holds. Write then uses only the
  // member that fits propertyType.
  now.texture = SpanAt(moment).from->texture;
  Write(now);
}
void PVMaterialTrack::PlaySwitch() {
  const auto first = FindFirst();
  if (!Moved() || first == Firsts().end()) return;
  Write(first->value);
  // Once the entry is gone, the next PreviewFrame remembers the value afresh.
  Firsts().erase(first);
}
bool PVMaterialTrack::AutoKey(int frame, int frameRate) {
  UpdateCache();
  if (!Moved() || !property) return false;
  PVMaterialKey now = Read();
  if (!keys.empty()) {  // shows the frame, and puts the value back
    // Asked before the preview, which appends an entry if there is none. That entry is then the
    // last one, and pop_back removes it, so that this trial leaves no trace.
    const bool isFirst = FindFirst() == Firsts().end();
    PreviewFrame({float(frame), frameRate});
    const PVMaterialKey shown = Read();
    Write(now);
    if (isFirst) Firsts().pop_back();
    // HasSameValue does not look at textures, so they are compared here.
    if (HasSameValue(now, shown) && now.texture == shown.texture) return false;
  }
  PVMaterialKey& key = AddKey(frame);
  // Takes over what AddKey set in the base part, which the assignment of the whole key would
  // otherwise overwrite.
  static_cast<PVKey&>(now) = key;
  key = now;
  return true;
}
bool PVMaterialTrack::HasSamePropertyAs(const PVTrack& other) const {
  const auto* const same = dynamic_cast<const PVMaterialTrack*>(&other);
  // The same property on two different materials does not count as the same.
  return same && PVTrack::HasSamePropertyAs(other) && Moved() == same->Moved();
}
}  // namespace Pavorine
