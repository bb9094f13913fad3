// The name of an asset, which also holds it once it is loaded. Documents write it as a field:
//
//   "picture": {"assetKey": "background/background_00000001", "assetName": "background_00000001"}
#pragma once

#include <memory>

#include "engine/assets.h"
#include "game/framework/words.h"

namespace VX {
// What it has loaded stays its own: a copy names the same asset and starts empty.
class VX_ResObject {
  FIELDS(VX_ResObject, assetKey, assetName, subAssetName)

 public:
  VX_ResObject() = default;
  explicit VX_ResObject(std::string assetKey, std::string assetName = {}, std::string subAssetName = {})
      : assetKey(std::move(assetKey)), assetName(std::move(assetName)), subAssetName(std::move(subAssetName)) {}
  VX_ResObject(const VX_ResObject& other) : VX_ResObject(other.assetKey, other.assetName, other.subAssetName) {}
  VX_ResObject& operator=(const VX_ResObject& other);
  virtual ~VX_ResObject() = default;

  std::string assetKey;      // the file on the resource server, or the path of what comes with the program
  std::string assetName;     // in that file; empty: its first of the kind that is asked for
  std::string subAssetName;  // in that asset: a sprite of an atlas

  bool Valid() const;  // names all that its kind needs
  virtual bool isSubAssetRequire() const { return false; }

  // What the last load of this handle brought; none before, and when it is no T.
  template <class T> Ref<T> Resource() const { return loaded_->empty() ? nullptr : loaded_->front().template As<T>(); }
  const std::vector<Ref<Thing>>& Resources() const { return *loaded_; }
  void SetResource(Ref<Thing> resource) { *loaded_ = {resource}; }

 private:
  friend class VX_ResourceManager;
  // Requests know a handle by this, and write into it also when the handle has moved or gone.
  std::shared_ptr<std::vector<Ref<Thing>>> loaded_ = std::make_shared<std::vector<Ref<Thing>>>();
};
}  // namespace VX
