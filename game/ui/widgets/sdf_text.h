// A text whose font and styles come with a downloaded file:
//
//   {"fontAsset": "Bold", "materials": ["Outlined", "Shadowed"]}
//
// Both names are defined in content/fonts.json. The text is shown in its default font until the file is loaded.
#pragma once

#include "engine/text.h"
#include "game/resources/res_object.h"

namespace VX {
struct VX_FontAssetContainer {
  Id fontAsset;
  std::vector<Id> materials;  // styles
  FIELDS(VX_FontAssetContainer, fontAsset, materials)
};

class VX_FontAsset : public VX_ResObject {
  FIELDS_OF(VX_FontAsset, VX_ResObject)

 public:
  using VX_ResObject::VX_ResObject;
  std::optional<VX_FontAssetContainer> Resource() const;  // nothing until it is loaded
};

class VX_SdfText : public Text {
  FIELDS_OF(VX_SdfText, Text, _VXFontAsset, _materialPresetIndex)

 public:
  VX_FontAsset _VXFontAsset;
  int _materialPresetIndex = 0;  // 0: the plain font; from 1 on: a style of the file

  virtual void LoadAsset();                                 // does nothing without a handle
  virtual void LoadAsset(std::function<void()> endAction);  // the callback also runs after a failure
  void LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                 std::function<void()> endAction);
  void Awake() override;
  void SetMaterial(int materialIndex);

 protected:
  void UseFont();  // applies the current preset
};
}  // namespace VX
