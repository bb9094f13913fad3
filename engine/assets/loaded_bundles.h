// All open bundles. A worker reads a bundle together with the ones that it refers to. Then the main thread creates the
// assets, spread over several frames. Finish does everything at once.
#pragma once

#include <filesystem>
#include <optional>

#include "engine/core/at_work.h"
#include "engine/core/core.h"
#include "engine/io/packed_file.h"

namespace engine {
struct BundleRequest {
  std::shared_ptr<Bundle> bundle;  // none when it cannot be read
  Ref<Thing> owner;
  std::function<void(Ref<Bundle>)> done;
  bool isAnswered = false;
};
struct BundleFile {
  std::string path;
  Bundle::Decode decode;
  std::shared_ptr<PackedFile> file;  // released when all assets are created
  bool isUnpacked = false;
  std::vector<std::string> kinds;      // same indices as Bundle::things_
  std::vector<AssetKind::Make> makes;  // same indices; empty for assets that are already created
  std::vector<Own<Thing>> assets;      // everything except for templates
  std::vector<std::shared_ptr<Bundle>> needs;
  bool isReady = false, isSound = false;
  std::optional<AtWork> atWork;  // set until isReady
  std::vector<std::weak_ptr<BundleRequest>> waiting;
  std::filesystem::file_time_type writtenAt;
  std::shared_ptr<PackedFile> changed;  // a newer version of the file, which was written while the program runs
};

class LoadedBundles {
 public:
  static std::shared_ptr<Bundle> Take(const std::string& path, Bundle::Decode decode = nullptr);  // it may be open
  static Ref<Bundle> FindBuiltIn(std::string_view name);  // keeps it open for a while, see loaded_bundles.cpp
  static void Finish(Bundle& bundle);                     // creates all of its assets now
  // Creates the asset if it does not exist yet. Without a name, it is the first one of this type.
  static Thing* Find(Bundle& bundle, std::string_view name, const Type& type);
  static Thing* Find(std::string_view path, const Type& type);  // in the bundle that is being created first
  static void Deliver();                                        // in each frame
  static void LeaveUnseenPictures(double patience = 5);         // seconds
  static BundleFile& FileOf(const Bundle& bundle) { return *bundle.file_; }
  static Bundle* MakeEmpty() { return new Bundle; }

  static std::vector<Ref<Bundle>>& all;
  static Bundle* making;  // the bundle whose assets are being created

 private:
  static void Unpack(Bundle& bundle);
  static bool IsRead(const Bundle& bundle, std::vector<const Bundle*>& seen);  // with all that it refers to
  static void Make(Bundle& bundle, size_t index);                              // an asset
  static void Keep(Bundle& bundle, size_t index, Thing* made);                 // as that asset
  static void SetReady(Bundle& bundle);
  static void Answer(Bundle& bundle);  // calls those who have opened it
  static void Watch();                 // see watch.cpp
  static void TakeUp(Bundle& bundle, const std::shared_ptr<PackedFile>& changed);
};

// During its lifetime, references like "@name" are searched in this bundle first.
class MakingFrom {
 public:
  explicit MakingFrom(Bundle& bundle) : before_(std::exchange(LoadedBundles::making, &bundle)) {}
  ~MakingFrom() { LoadedBundles::making = before_; }

 private:
  Bundle* const before_;
};

void DeliverAssets();                      // in each frame: loaded bundles and scenes
std::vector<std::string> BuiltInScenes();  // the names of all scenes that come with the program
void DeliverScenes();
void ReloadScenes(const Bundle& changed);  // reloads the scenes that use this bundle
}  // namespace engine
