#include "gallery/downloads.h"

#include "engine/button.h"
#include "engine/tween.h"
#include "game/resources/file_manager.h"

namespace Gallery {
REGISTER(Downloads)
static constexpr std::string_view smallCards = "card/card_sqm/card_sqm_", wholeCards = "card/card_h/card_h_";

void Downloads::Start() {
  state_->Object()->Get<Button>()->Clicked.Add(this, [this] {
    if (const auto retry = std::exchange(retry_, nullptr)) retry();
  });
  whole_->Object()->Get<Button>()->Clicked.Add(this, [this] { whole_->Object()->SetActive(false); });
  StartTask(Open());
}

Task Downloads::Open() {
  state_->text = "連線中…";
  Answer<bool> isThere;
  Connect(this, isThere);
  retry_ = [this] { StartTask(Open()); };
  state_->text = "找不到下載伺服器，點這裡再試一次";
  if (!co_await isThere) co_return;

  retry_ = nullptr;
  state_->text.clear();
  for (const Live::LIVE_ServerAssetData& file : Live::ServerFileManager::Instance()->GetAllDataList())
    if (file.key.starts_with(smallCards)) Add(file.key);
}

void Downloads::Add(const std::string& assetKey) {
  const Ref<GameObject> cell = Copy(cell_, cell_->Parent());
  cell->SetActive(true);
  cell->Get<Button>()->Clicked.Add(this, [this, number = assetKey.substr(smallCards.size())] { ShowWhole(number); });
  const Ref<Image> picture = cell->GetBelow("Picture")->Get<Image>();
  VX::VX_ResourceManager::Instance()->LoadAsset<VX::VX_SpriteContainer>(
      VX::VX_ResObject(assetKey), cell, [picture](Ref<VX::VX_SpriteContainer> pictures) {
        if (!pictures) return;
        picture->sprite = pictures->GetSprite({});
        Animate(picture, picture->color.a, 1, 0.2f);
      });
}
void Downloads::ShowWhole(const std::string& number) {
  wholeCard_.assetKey = std::string(wholeCards) + number;
  VX::VX_ResourceManager::Instance()->LoadRawTextureSpriteContainer(wholeCard_, Object(),
                                                                    [this](Ref<VX::VX_SpriteContainer> pictures) {
                                                                      if (!pictures) return;
                                                                      whole_->sprite = pictures->GetSprite({});
                                                                      whole_->Object()->SetActive(true);
                                                                      whole_->color.a = 0;
                                                                      Animate(whole_, whole_->color.a, 1, 0.2f);
                                                                    });
}

void Downloads::ShowDownload(int64_t received, int64_t total) {
  if (retry_) return;
  state_->text = total ? Format("下載中　{0} / {1} KB", received >> 10, total >> 10) : "";
}
bool Downloads::ShowError(const std::string& error, bool isStorageFull, std::function<void()> retry) {
  state_->text = isStorageFull ? "空間不足，點這裡再試一次" : Format("下載失敗（{0}），點這裡再試一次", error);
  retry_ = std::move(retry);
  return true;
}
}  // namespace Gallery
