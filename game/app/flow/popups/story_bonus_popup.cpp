#include "game/app/flow/popups/story_bonus_popup.h"

#include <algorithm>

#include "engine/maths.h"
#include "engine/tween.h"
#include "game/data/assets/item_picture.h"
#include "game/data/player/item_data.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(CommonStoryBonusPopup)

void CommonStoryBonusPopup::Open(const ItemDataSimple& item, const std::string& title, const std::string& reason) {
  title_->text = title;
  reason_->text = reason;
  ShowItem(itemImage_, item);
  // The gift arrives on the lines that the template draws, and its number counts up.
  constexpr float drawn = 0.6f;
  const Ref<GameObject> gift = itemImage_->Object()->Parent();
  gift->localScale = vec3(0);
  Animate(gift, gift->localScale, vec3(1), 0.24f, Ease::OutBack).After(drawn);
  Animate(
      this, 0, float(item.itemCount), 0.6f,
      [this, shown = item](float count) mutable {
        shown.itemCount = std::max(1, Round(count));
        itemText_->text = ItemUtility::ToMatchedItemText(shown);
      },
      Ease::OutCubic)
      .After(drawn);
  Open();
  StartTask([]() -> Task {
    co_await Seconds(drawn);
    SoundUtility::PlaySe(SEConst::MissionClear);
  });
}
}  // namespace Live
