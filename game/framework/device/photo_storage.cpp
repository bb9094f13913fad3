/*
 * Takes a screenshot in two steps: the frame goes into a temporary folder, and a background job
 * moves the picture to the player's pictures only once saving has succeeded. Save files the
 * callback under a new key before it starts SaveTask, and SaveTask ends in Report, which looks the
 * key up again. A callback that was cancelled meanwhile is just not found there.
 */
#include "game/framework/device/photo_storage.h"

#include <chrono>
#include <filesystem>

#include "engine/camera.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/job.h"
#include "game/framework/utility/time_utility.h"

namespace VX::Common {
std::string PhotoStorage::SaveDir() { return Files::Saved(TmpDir); }
void PhotoStorage::DeleteSaveDir() { Files::Remove(SaveDir()); }

// Names are unique even within one millisecond.
std::string PhotoStorage::GenerateKey() {
  using namespace std::chrono;
  // Takes the clock or the last value plus one, whichever is larger: two calls in millisecond 5000
  // give 5000 and 5001, and a clock that is set back still gives rising numbers.
  last_ = std::max(last_ + 1, int64_t(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count()));
  return Format("img{0:yyyyMMddHHmmss}{1:000}", HXBase::Utility::TimeUtility::ToDateTime({last_ / 1000}), last_ % 1000);
}

std::string PhotoStorage::Save(Ref<Thing> owner, Callback callback, float timeoutSec, bool isUpright) {
  const std::string key = GenerateKey();
  if (callback) callbackDic_[key] = {owner, std::move(callback)};
  StartTask(SaveTask(key, timeoutSec, isUpright));
  return key;
}

Task PhotoStorage::SaveTask(std::string key, float timeoutSec, bool isUpright) {
  const std::string name = "/" + key + Suffix, path = SaveDir() + name;
  const double end = Now.time + timeoutSec;
  std::error_code error;  // of a missing folder the picture tells
  std::filesystem::create_directories(SaveDir(), error);
  Answer<bool> isSaved, isMoved;
  SaveScreen(path, &isSaved, isSaved, isUpright);
  // The time-out limits only the saving; the move below is awaited without one.
  co_await Until([&isSaved, end] { return isSaved.IsOver() || Now.time >= end; });
  bool isGood = isSaved.IsOver() && isSaved.Result();
  if (isGood) {
    // The folder of the player's pictures may be on another disk.
    const auto move = [path, to = Device::PictureFolder() + name] { return Files::Move(path, to); };
    InBackground(&isMoved, move, isMoved);
    isGood = co_await isMoved;
  }
  Report(key, isGood ? Result::Success : Result::Failure);
}

void PhotoStorage::Report(const std::string& key, Result result) {
  const auto found = callbackDic_.find(key);
  if (found == callbackDic_.end()) return;
  // The entry leaves the map before the call, so the callback can itself call Save or
  // CancelCallback.
  const Asked asked = std::move(found->second);
  callbackDic_.erase(found);
  if (asked.owner) asked.callback(result);
}
}  // namespace VX::Common
