#include "engine/assets/shelf.h"

namespace engine {
Bundle::Bundle() : file_(new BundleFile) {}
Bundle::~Bundle() {
  for (const auto& [name, thing] : things_)
    if (const auto object = thing.As<GameObject>()) object->Destroy();
  file_->assets.clear();
  for (const Ref<Bundle>& need : file_->needs) Shelf::Leave(*need);
}
void Bundle::Open(std::string path, Ref<Thing> asking, std::function<void(Ref<Bundle>)> done) {
  Shelf::FileOf(*Shelf::Take(path)).asking.emplace_back(asking, std::move(done));
}
void Bundle::Close() { Shelf::Leave(*this); }
size_t Bundle::Size() const {
  size_t size = 0;
  for (const auto& [name, thing] : things_)
    if (const auto asset = thing.As<Asset>()) size += asset->Size();
  return size;
}

void DeliverAssets() {
  Shelf::Deliver();
  DeliverScenes();
}
}  // namespace engine
