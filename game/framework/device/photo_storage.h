// Saves screenshots among the player's pictures.
//
//   PhotoStorage::Instance()->Save(this, [this](PhotoStorage::Result result) { Tell(result); }, 5);
#pragma once

#include <functional>
#include <map>

#include "game/framework/singleton.h"

namespace VX::Common {
class PhotoStorage : public SingletonBehaviour<PhotoStorage> {
 public:
  enum class Result { Success = 0, Failure = 1 };
  using Callback = std::function<void(Result)>;
  static constexpr const char* Suffix = ".png";
  static constexpr const char* TmpDir = "tmpscreenshot";
  static std::string SaveDir();  // the folder for pictures that are not complete yet

  // Saves the present frame and returns the name of its file. The callback runs once, also after a time-out, unless
  // `owner` has ended. `isUpright`: see SaveScreen.
  std::string Save(Ref<Thing> owner, Callback callback, float timeoutSec, bool isUpright = false);
  std::string Save(float timeoutSec) { return Save(nullptr, nullptr, timeoutSec); }
  void CancelCallback(const std::string& key) { callbackDic_.erase(key); }

 protected:
  void OnInitialize() override { DeleteSaveDir(); }
  void OnFinalize() override { DeleteSaveDir(); }

 private:
  struct Asked {
    Ref<Thing> owner;
    Callback callback;
  };
  std::string GenerateKey();
  Task SaveTask(std::string key, float timeoutSec, bool isUpright);
  void Report(const std::string& key, Result result);
  static void DeleteSaveDir();

  std::map<std::string, Asked> callbackDic_;
  int64_t last_ = 0;  // milliseconds since 1970 in the newest name
};
}  // namespace VX::Common
