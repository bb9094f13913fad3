#include "game/ui/widgets/sdf_text.h"

#include "game/resources/loading/resource_manager.h"

namespace VX {
REGISTER(VX_SdfText)

std::optional<VX_FontAssetContainer> VX_FontAsset::Resource() const {
  const Ref<TextFile> file = VX_ResObject::Resource<TextFile>();
  VX_FontAssetContainer read;
  if (!file || !FromJson(file->text, read, file->name)) return {};
  return read;
}

void VX_SdfText::Awake() {
  Base::Awake();
  LoadAsset();
}
void VX_SdfText::LoadAsset() {
  if (_VXFontAsset.Valid()) LoadAsset(nullptr);
}
void VX_SdfText::LoadAsset(std::function<void()> endAction) {
  const auto use = [me = Ref<VX_SdfText>(this), endAction](Ref<TextFile>) {
    if (!me) return;
    me->UseFont();
    if (endAction) endAction();
  };
  VX_ResourceManager::Instance()->LoadAsset<TextFile>(_VXFontAsset, Object(), use);
}
void VX_SdfText::LoadAsset(const std::string& AssetKey, const std::string& AssetName, const std::string& SubAssetName,
                           std::function<void()> endAction) {
  _VXFontAsset = VX_FontAsset(AssetKey, AssetName, SubAssetName);
  LoadAsset(std::move(endAction));
}
void VX_SdfText::SetMaterial(int materialIndex) {
  _materialPresetIndex = materialIndex;
  UseFont();
}
void VX_SdfText::UseFont() {
  const std::optional<VX_FontAssetContainer> container = _VXFontAsset.Resource();
  if (!container) return;
  font = container->fontAsset;
  const bool isPreset = _materialPresetIndex > 0 && size_t(_materialPresetIndex) <= container->materials.size();
  preset = isPreset ? container->materials[size_t(_materialPresetIndex) - 1] : Id();
}
}  // namespace VX
