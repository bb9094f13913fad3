// All open bundles. One is read by a worker, with those that it refers to; then its things are made, in as many frames
// as that takes. Who cannot wait has it finished at once.
#pragma once

#include <filesystem>
#include <optional>

#include "engine/assets/packed_file.h"
#include "engine/core/core.h"

namespace engine {
struct BundleFile {
  std::string path;
  Bundle::Decode decode;
  std::shared_ptr<PackedFile> file;  // until all is made of it
  bool isUnpacked = false;
  std::vector<std::string> kinds;      // beside the things
  std::vector<AssetKind::Make> makes;  // beside them too; none for what is made
  std::vector<Own<Thing>> assets;      // the things that are no templates
  std::vector<Ref<Bundle>> needs;
  int users = 0;
  bool isReady = false, isSound = false;
  std::optional<AtWork> atWork;  // until it is ready
  std::vector<std::pair<Ref<Thing>, std::function<void(Ref<Bundle>)>>> asking;
  std::filesystem::file_time_type writtenAt;
  std::shared_ptr<PackedFile> changed;  // the same file, written anew while the program runs
};

class Shelf {
 public:
  static Ref<Bundle> Take(const std::string& path, Bundle::Decode decode = nullptr);
  static void Leave(Bundle& bundle);
  static Ref<Bundle> FindBuiltIn(std::string_view name);
  static void Finish(Bundle& bundle);
  static Thing* Find(Bundle& bundle, std::string_view name, const Type& type);
  static Thing* Find(std::string_view path, const Type& type);  // as kind.h says
  static void Deliver();
  static BundleFile& FileOf(const Bundle& bundle) { return *bundle.file_; }
  static Bundle* MakeEmpty() { return new Bundle; }
  static float Progress(const Bundle& bundle);

  static std::vector<Ref<Bundle>>& all;
  static Bundle* making;  // whose things are just being made

 private:
  static void LeaveUnseenPictures();
  static void Unpack(Bundle& bundle);
  static bool IsRead(const Bundle& bundle, std::vector<const Bundle*>& seen);
  static void Make(Bundle& bundle, size_t index);
  static void SetReady(Bundle& bundle);
  static void Answer(Bundle& bundle);
  static void Keep(Bundle& bundle, size_t index, Thing* made);
  static void Watch();
  static void TakeUp(Bundle& bundle, PackedFile& changed);
};

// While it lives, "@..." means the things of this bundle first.
class MakingFrom {
 public:
  explicit MakingFrom(Bundle& bundle) : before_(std::exchange(Shelf::making, &bundle)) {}
  ~MakingFrom() { Shelf::making = before_; }

 private:
  Bundle* const before_;
};

void DeliverScenes();
void ReloadScenes(const Bundle& changed);  // those that come from it or refer to it
}  // namespace engine
