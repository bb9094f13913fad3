#include "game/screens/photograph.h"

#include <algorithm>

#include "game/app/flow/game_system.h"
#include "game/app/startup/device/tap_effect_manager.h"
#include "game/data/master/master_text.h"
#include "game/framework/device/photo_storage.h"

namespace Live {
using namespace engine;

namespace {
// Everything comes back when the object ends, also when the player leaves the screen meanwhile.
class Away {
 public:
  explicit Away(const std::vector<Ref<GameObject>>& parts) {
    std::ranges::copy_if(parts, std::back_inserter(parts_), &GameObject::IsActive);
    for (const Ref<GameObject>& part : parts_) part->SetActive(false);
    TapEffectManager::Instance()->SetTapEffectEnable(false);
  }
  ~Away() {
    for (const Ref<GameObject>& part : parts_)
      if (part) part->SetActive(true);
    if (TapEffectManager::Exist()) TapEffectManager::Instance()->SetTapEffectEnable(true);
  }
  Away(const Away&) = delete;

 private:
  std::vector<Ref<GameObject>> parts_;
};
}  // namespace

Task TakePhotograph(std::vector<Ref<GameObject>> hidden,
                    std::function<void(const std::string& words, bool isSaved)> told, bool isUpright) {
  using VX::Common::PhotoStorage;
  const Ref<NotificationBar> notices = GameSystem::Instance()->NotificationBar();
  notices->ResetData();
  Answer<PhotoStorage::Result> result;
  {
    const Away away(hidden);
    co_await NextFrame();  // they are gone then
    PhotoStorage::Instance()->Save(&result, result, 5, isUpright);
    co_await result;
  }
  const bool isSaved = result.Result() == PhotoStorage::Result::Success;
  const std::string words = TextOf(isSaved ? "WRD80001188" : "WRD80001189");
  if (told) told(words, isSaved);
  else notices->Notify({words});
}
}  // namespace Live
