#include "game/resources/res_object.h"

namespace VX {
VX_ResObject& VX_ResObject::operator=(const VX_ResObject& other) {
  assetKey = other.assetKey;
  assetName = other.assetName;
  subAssetName = other.subAssetName;
  return *this;
}
bool VX_ResObject::Valid() const {
  return !assetKey.empty() && !assetName.empty() && (!IsSubAssetRequired() || !subAssetName.empty());
}
}  // namespace VX
