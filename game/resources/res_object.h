// A handle: the name of an asset, and the asset itself once it is loaded. Documents write it as a field:
//
//   "picture": {"assetKey": "background/background_00000001", "assetName": "background_00000001"}
#pragma once

#include <memory>

#include "engine/assets.h"
#include "game/framework/words.h"

namespace VX {
// A copy names the same asset but does not share the loaded one.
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

  bool Valid() const;  // whether all names that this class needs are set
  virtual bool IsSubAssetRequired() const { return false; }

  // The asset of the last load; none before a load, or when the asset is not a T.
  template <class T> Ref<T> Resource() const { return loaded_->empty() ? nullptr : loaded_->front().template As<T>(); }
  const std::vector<Ref<Thing>>& Resources() const { return *loaded_; }
  void SetResource(Ref<Thing> resource) { *loaded_ = {resource}; }

 private:
  friend class VX_ResourceManager;
  // Requests share this list with the handle and write into it even when the handle has moved or ended.
  std::shared_ptr<std::vector<Ref<Thing>>> loaded_ = std::make_shared<std::vector<Ref<Thing>>>();
};
}  // namespace VX
