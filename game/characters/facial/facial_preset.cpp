#include "game/characters/facial/facial_preset.h"

#include "engine/assets.h"

namespace Live {
FacialPresetFile FacialPresetFile::Load(int characterId) {
  const std::string name = Format("concerts/faces/facial{0:000}", characterId);
  const Ref<TextFile> file = BuiltIn<TextFile>(name);
  if (!file && characterId != 1) return Load(1);  // whose head and mouth she has, too
  FacialPresetFile all;
  if (!file || !FromJson(file->text, all, name)) all = {};
  all.FacialPreset.resize(count);
  return all;
}
}  // namespace Live
