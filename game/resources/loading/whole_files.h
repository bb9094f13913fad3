// Loads a whole file as a text, as bytes or as a texture. Most files are bundles, which the resource manager opens.
//
//   WholeFiles::LoadTextAsset(VX_ResObject("texts/credits"), this, [this](auto text) { Show(text.value_or("")); });
#pragma once

#include <optional>

#include "game/resources/loading/resource_manager.h"

namespace VX::WholeFiles {
using Callback = std::function<void(std::optional<std::string> contents)>;  // none after a failure

// What is built in is found first. Downloaded bytes come from an archive, and texts are stored as they are.
void LoadTextAsset(const VX_ResObject& handle, Ref<Thing> dependant, Callback callback, int weight = 0);
void LoadBytesAsset(const VX_ResObject& handle, Ref<Thing> dependant, Callback callback, int weight = 0);
// The downloaded file as it is stored.
void LoadTextAssetExternal(const std::string& assetKey, Ref<Thing> owner, Callback callback, int weight = 0);
void LoadBytesAssetExternal(const std::string& assetKey, Ref<Thing> owner, Callback callback, int weight = 0);

void LoadRawTextureAsset(const VX_ResObject& handle, Ref<Thing> dependant, std::function<void(Ref<Texture>)> callback,
                         int weight = 0);
}  // namespace VX::WholeFiles
