#include "engine/assets/loaded_bundles.h"
#include "engine/render/textures/texture.h"

namespace engine {
Bundle::Bundle() : file_(new BundleFile) {}
Bundle::~Bundle() {
  std::erase(LoadedBundles::all, this);
  for (const auto& [name, thing] : things_)
    if (const auto object = thing.As<GameObject>()) object->Destroy();
  file_->assets.clear();
}
BundleUse Bundle::Open(std::string path, Ref<Thing> owner, std::function<void(Ref<Bundle>)> done, Decode decode) {
  BundleUse use;
  use.request_.reset(new BundleRequest{LoadedBundles::Take(path, std::move(decode)), owner, std::move(done)});
  LoadedBundles::FileOf(*use.request_->bundle).waiting.push_back(use.request_);
  return use;
}
void Bundle::Read(std::string path, Ref<Thing> owner, std::function<void(Ref<Bundle>)> done) {
  const auto use = std::make_shared<BundleUse>();  // which the callback keeps until it has run
  *use = Open(std::move(path), owner, [use, done = std::move(done)](Ref<Bundle> bundle) { done(bundle); });
}
bool BundleUse::IsOver() const { return !request_ || request_->isAnswered; }
BundleUse::operator Ref<Bundle>() const { return request_ && IsOver() ? request_->bundle.get() : nullptr; }
size_t Bundle::Size() const {
  size_t size = 0;
  for (const auto& [name, thing] : things_)
    if (const auto asset = thing.As<Asset>()) size += asset->Size();
  return size;
}

void DeliverAssets() {
  TextureOnGpu::UploadSome();
  LoadedBundles::Deliver();
  DeliverScenes();
}
}  // namespace engine
