#include "engine/assets/loaded_bundles.h"
#include "engine/frame.h"
#include "engine/render/textures/texture.h"

namespace engine {
Bundle::Bundle() : file_(new BundleFile) {}
Bundle::~Bundle() {
  for (const auto& [name, thing] : things_)
    if (const auto object = thing.As<GameObject>()) object->Destroy();
  file_->assets.clear();
  for (const Ref<Bundle>& need : file_->needs) LoadedBundles::Leave(*need);
}
void Bundle::Open(std::string path, Ref<Thing> owner, std::function<void(Ref<Bundle>)> done, Decode decode) {
  LoadedBundles::FileOf(*LoadedBundles::Take(path, std::move(decode))).waiting.emplace_back(owner, std::move(done));
}
void Bundle::Close() { LoadedBundles::Leave(*this); }
size_t Bundle::Size() const {
  size_t size = 0;
  for (const auto& [name, thing] : things_)
    if (const auto asset = thing.As<Asset>()) size += asset->Size();
  return size;
}

static int64_t spentIn = -1;  // the frame to which `spent` belongs
static double spent = 0;      // seconds that all users of LoadingTime have used
LoadingTime::LoadingTime() : since_(SteadyTime()) {
  if (std::exchange(spentIn, Now.frame) != Now.frame) spent = 0;
}
bool isFirstSceneAwaited = false;
bool LoadingTime::IsOver() {
  if (isFirstSceneAwaited) return false;
  const double now = SteadyTime(), work = now - std::exchange(since_, now);
  spent += work;
  own_ += work;
  longest_ = std::max(longest_, work);
  return spent + longest_ > 0.003 && own_ + longest_ > 0.001;
}

void DeliverAssets() {
  TextureOnGpu::UploadSome(isFirstSceneAwaited ? 1 : 0.008);
  LoadedBundles::Deliver();
  DeliverScenes();
}
}  // namespace engine
