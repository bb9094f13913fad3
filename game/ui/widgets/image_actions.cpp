// Actions for images. An action that loads a picture waits for it only if `isLoadWait` is set.
#include "engine/machine.h"
#include "game/ui/widgets/image.h"
#include "game/ui/widgets/image_custom.h"

namespace VX {
namespace {
class ImageLoader : public Action {
  FIELDS_OF(ImageLoader, Action, failedEvent, isLoadWait)

 protected:
  EventName failedEvent;
  bool isLoadWait = false;

  // The callback is dropped when the state is left.
  LoadedImage::EndAction WhenLoaded() {
    return [me = Ref<ImageLoader>(this)](bool isThere) {
      if (!me || !me->isLoadWait) return;
      if (isThere) me->Finish();
      else me->Send(me->failedEvent);
    };
  }
  After Later() const { return isLoadWait ? Stays : Finished; }
};

class VX_ImageCustomLoader : public ImageLoader {
  FIELDS_OF(VX_ImageCustomLoader, ImageLoader, vxImageCustom, AssetKey, AssetName, SubAssetName, SpriteName)
  OwnerObject vxImageCustom;
  In<std::string> AssetKey, AssetName, SubAssetName, SpriteName;

  After OnEnter() override {
    const Ref<VX_ImageCustom> image = vxImageCustom.Get<VX_ImageCustom>();
    image->LoadAsset(*AssetKey, *AssetName, *SubAssetName, WhenLoaded());
    image->SetSpriteName(*SpriteName);
    return Later();
  }
};
REGISTER(VX_ImageCustomLoader)

class VX_ImageCustomRawLoader : public ImageLoader {
  FIELDS_OF(VX_ImageCustomRawLoader, ImageLoader, vxImageCustom, AssetKey)
  OwnerObject vxImageCustom;
  In<std::string> AssetKey;

  After OnEnter() override {
    vxImageCustom.Get<VX_ImageCustom>()->LoadRawTextureAsset(*AssetKey, WhenLoaded());
    return Later();
  }
};
REGISTER(VX_ImageCustomRawLoader)

class VXE_ImageLoader : public ImageLoader {
  FIELDS_OF(VXE_ImageLoader, ImageLoader, vxImage, AssetKey, AssetName, SubAssetName)
  In<Ref<GameObject>> vxImage;
  In<std::string> AssetKey, AssetName, SubAssetName;

  After OnEnter() override {
    (*vxImage)->Get<VX_Image>()->LoadAsset(*AssetKey, *AssetName, *SubAssetName, WhenLoaded());
    return Later();
  }
};
REGISTER(VXE_ImageLoader)

class VXE_ImageSetColor : public Action {
  FIELDS_OF(VXE_ImageSetColor, Action, tagetImage, color)
  In<Ref<GameObject>> tagetImage;
  In<Color> color;

  After OnEnter() override {
    (*tagetImage)->Get<Image>()->color = *color;
    return Finished;
  }
};
REGISTER(VXE_ImageSetColor)

class VXE_ImageGetColor : public Action {
  FIELDS_OF(VXE_ImageGetColor, Action, tagetImage, color)
  In<Ref<GameObject>> tagetImage;
  Out<Color> color;

  After OnEnter() override {
    color = (*tagetImage)->Get<Image>()->color;
    return Finished;
  }
};
REGISTER(VXE_ImageGetColor)
}  // namespace
}  // namespace VX
