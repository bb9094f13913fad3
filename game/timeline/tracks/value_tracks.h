// Tracks that set values: whether an object is active, fields of its components, and what its materials draw with.
#pragma once

#include "engine/field_ref.h"
#include "engine/renderer.h"
#include "game/timeline/track.h"

namespace Pavorine {
struct PVGOSetActiveKey : PVKey {
  bool setActive = true;
  FIELDS_OF(PVGOSetActiveKey, PVKey, setActive)
};
class PVGOSetActiveTrack : public KeyedTrack<PVGOSetActiveKey> {
  FIELDS_OF(PVGOSetActiveTrack, KeyedTrack<PVGOSetActiveKey>, startActive)

 public:
  bool startActive = true;  // before the first key
  std::string_view GetTrackType() const override { return "GOSetActive"; }
  bool CanTween() const override { return false; }
  void PreviewFrame(const Moment& moment) override;

 private:
  bool LeadsIn() const override { return true; }
};

struct PVPropertyKey : PVKey {
  double val = 0;         // of a number, a switch (0 is off) or an enumeration
  vec4 vect4{0};          // of a vector or a color
  std::string valString;  // of a text, or the name of a value of an enumeration
  Ref<Asset> valObj;      // of a reference: "@look/parts/panel"
  FIELDS_OF(PVPropertyKey, PVKey, val, vect4, valString, valObj)
};
class PVPropertyTrack : public KeyedTrack<PVPropertyKey> {
  FIELDS_OF(PVPropertyTrack, KeyedTrack<PVPropertyKey>, fieldName)

 public:
  std::string fieldName;  // "Group.alpha", "Group.enabled", or "scale" of the object itself
  std::string_view GetTrackType() const override { return fieldName.empty() ? "Not Set" : std::string_view(fieldName); }
  bool CanTween() const override;
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override;
  bool AutoKey(int frame, int frameRate) override;
  bool VerifyComponents(GameObject& object, bool adds) const override;

 private:
  std::string TextOf(const PVKey& key) const override;
  void SwitchIt() const;  // the field may be the switch of its component
  bool HasSameValue(const PVPropertyKey& a, const PVPropertyKey& b) const override {
    return a.val == b.val && a.vect4 == b.vect4;
  }
  FieldRef field_;
};

struct PVMaterialKey : PVKey {
  float val = 0;
  vec4 color{0};  // or a vector
  Ref<Texture> texture;
  vec2 texOfs{0}, texScale{1};
  FIELDS_OF(PVMaterialKey, PVKey, val, color, texture, texOfs, texScale)
};
class PVMaterialTrack : public KeyedTrack<PVMaterialKey> {
  FIELDS_OF(PVMaterialTrack, KeyedTrack<PVMaterialKey>, materialIndex, property, propertyType, materialOverride)

 public:
  enum class ValueType { None = -1, Color, Vector, Float, Range, TexEnv, TexOfs, TexScale };
  int materialIndex = -1;          // of the renderer; -1: the first one that it has
  Ref<Material> materialOverride;  // moved where the target has no renderer
  Id property;                     // of the shader: "_MainTex"
  ValueType propertyType = ValueType::None;
  std::string_view GetTrackType() const override {
    return property && propertyType != ValueType::None ? property.Text() : "Not Set";
  }
  bool CanTween() const override { return propertyType != ValueType::TexEnv; }
  bool HasTarget() const override { return target || materialOverride; }
  bool VerifyComponents(GameObject& object, bool adds) const override {
    return object.Get<Renderer>() || HasComponent(object, "MeshRenderer", adds);
  }
  void UpdateCache() override;
  void PreviewFrame(const Moment& moment) override;
  void PlaySwitch() override;  // shows the material as it was
  bool AutoKey(int frame, int frameRate) override;
  bool HasSamePropertyAs(const PVTrack& other) const override;

 private:
  bool HasSameValue(const PVMaterialKey& a, const PVMaterialKey& b) const override {
    return a.val == b.val && a.color == b.color && a.texOfs == b.texOfs && a.texScale == b.texScale;
  }
  std::string TextOf(const PVKey& key) const override;
  Material* Moved() const;
  PVMaterialKey Read() const;
  void Write(const PVMaterialKey& value);
  struct First;
  static std::vector<First>& Firsts();
  std::vector<First>::iterator FindFirst() const;
  Ref<Renderer> renderer_;
};
NAMES(PVMaterialTrack::ValueType, None, Color, Vector, Float, Range, TexEnv, TexOfs, TexScale)
}  // namespace Pavorine
