#include "game/screens/presents/present_screen.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/flow/popups/item_received_popup.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/common.h"
#include "game/data/player/item_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/remain_time_builder.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/presents/present_filter_popup.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(PresentCell)
REGISTER(PresentList)
REGISTER(PresentTabButton)
REGISTER(PresentScreen)
REGISTER(PresentHistory)

// ---- the rows

void PresentCell::Show(const Api::PlayerPresent& present) {
  const ItemDataSimple item(ItemType(present.ItemType), present.ItemId, present.ItemCount);
  ImageUtility::LoadAsset(picture_, ImageUtility::ImageType::item_m, {present.ItemType, present.ItemId});
  name_->text = ItemUtility::ToOneItemText(item);
  count_->text = item.itemCount > 1 ? Format("×{0:N0}", item.itemCount) : "";
  reason_->text = PresentReason(present);
  if (wasReceived_) {
    const Date received{present.PresentTime, DataManager::CurrentTimeSpan};
    time_->text = Format("{0:yyyy-MM-dd HH:mm:ss}", received);
    return;
  }
  constexpr int64_t week = 7 * 24 * 3600;
  const bool isUrgent = present.ExpireTime && present.ExpireTime - DataManager::Instance()->CurrentTimeNum() < week;
  time_->text = RemainTimeBuilder::CreateRemainTime(present.ExpireTime);
  time_->color = FindColor(isUrgent ? "poppy-deep" : "second");
  plate_->color = FindColor(isUrgent ? "poppy-inset" : "inset");
}

void PresentList::SetTheContents(PresentCell& cell, int index, const Api::PlayerPresent& present) {
  cell.Show(present);
  cell.line->SetActive(index > 0);
  cell.receive->Clicked.Remove(this);
  cell.receive->Clicked.Add(this, [this, id = present.PresentId] { Taken(id); });
}

// ---- the box

// She is glad about what there is, and says nothing otherwise.
static void Greet(const Ref<NavigateCharacterManager>& navigator, bool hasPresents) {
  constexpr int presentVoice = 16;
  if (const MasterCard* const card = PlayerDataUtility::GetFavoriteUnitMainCardMaster())
    navigator->Change(card->CharacterId, hasPresents ? presentVoice : 0, 0);
}

void PresentScreen::Start() {
  rows_->Taken.Add(this, [this](int id) { StartTask(Take({id})); });
  page_->Clicked.Add(this, [this] { StartTask(Take(Page())); });
  for (const Ref<PresentTabButton>& tab : tabs_)
    tab->Object()->Get<Toggle>()->Changed.Add(this, [this, tab](bool isOn) {
      if (!isOn) return;
      PresentFilter other = chosen_;
      other.tab = tab->tab;
      Choose(other);
    });
  order_->Clicked.Add(this, [this] {
    PresentFilter other = chosen_;
    other.isNewestFirst = !other.isNewestFirst;
    Choose(other);
  });
  filter_->Clicked.Add(this, [this] {
    VX::VX_UI_PopupManager::CreateOncePopup<PresentFilterPopup>("dialogs/present-filter")->Open(this);
  });
  MessageManager::Instance()->Changed.Add(this, &PresentScreen::Show);
  waiting_->SetActive(true);
  page_->isUsable = false;
  StartTask([this]() -> Task {
    Greet(navigator_, false);
    co_await Load();
    if (!box_.empty()) Greet(navigator_, true);
  });
}
void PresentScreen::Choose(const PresentFilter& filter) {
  chosen_ = filter;
  Show();
  rows_->MoveScrollTop();
}

Task PresentScreen::Load() {
  co_await ApiCallManager::Instance()->PresentList([this](const Api::ResponsePresentList& answer) {
    box_ = answer.PresentList.value_or(std::vector<Api::PlayerPresent>());
  });
  waiting_->SetActive(false);
  Show();
}
void PresentScreen::Show() {
  for (const Ref<PresentTabButton>& tab : tabs_)
    tab->count->text = Format("{0}", PresentFilter{.tab = tab->tab}.Choose(box_).size());
  std::vector<Api::PlayerPresent> shown = chosen_.Choose(box_);
  const bool isEmpty = shown.empty() && !waiting_->IsActive();
  empty_->SetActive(isEmpty);
  for (const Ref<GameObject>& part : {bow_, ribbon_}) part->SetActive(!isEmpty);
  page_->isUsable = !shown.empty();
  page_->Object()->GetBelow<Text>()->text = TextOf(chosen_.isNewestFirst ? "WRD80002080" : "WRD80002079");
  choices_->SetCount(chosen_.Choices());
  rows_->Activate(std::move(shown), rows_->GetScrollPosition(), true);
}
std::vector<int> PresentScreen::Page() const {
  const int most = MasterCommonUtility::GetNumber(MasterCommonKeyType::present_multiple_receive);
  std::vector<int> ids;
  for (const Api::PlayerPresent& present : rows_->DataSortList())
    if (int(ids.size()) < most) ids.push_back(present.PresentId);
  return ids;
}

static constexpr int noRoom = 1, expired = 2;  // why the server has refused a present

Task PresentScreen::Take(std::vector<int> ids) {
  if (isBusy_ || ids.empty()) co_return;
  const Raised busy(isBusy_);
  received_.clear();
  refusals_.clear();
  lacksCardRoom_ = false;
  co_await ApiCallManager::Instance()->PresentReceiveAll(ids, [this](const Api::ResponsePresentReceiveAll& answer) {
    if (!answer.PresentReceivedList) return;
    for (const auto& [id, outcome] : *answer.PresentReceivedList) {
      const auto present = std::ranges::find(box_, id, &Api::PlayerPresent::PresentId);
      if (present == box_.end()) continue;
      if (!outcome) received_.push_back(*present);
      else refusals_.insert(outcome);
      lacksCardRoom_ |= outcome == noRoom && present->ItemType == int(ItemType::Card);
    }
  });
  co_await SlideOut();
  for (const Api::PlayerPresent& taken : received_)
    std::erase_if(box_, [&](const Api::PlayerPresent& one) { return one.PresentId == taken.PresentId; });
  Show();
  co_await TellReceived();
  co_await TellRefused();
  co_await Load();
}
// What was taken leaves along the ribbon.
Task PresentScreen::SlideOut() {
  constexpr float seconds = 0.24f;
  bool isSeen = false;
  for (const Ref<PresentCell>& cell : rows_->CellList()) {
    const Api::PlayerPresent* const present = rows_->GetDataByCell(cell);
    if (!present || !std::ranges::count(received_, present->PresentId, &Api::PlayerPresent::PresentId)) continue;
    Animate(cell->Object(), cell->Object()->localPosition.x, cell->Object()->localPosition.x + 960, seconds,
            Ease::InCubic);
    isSeen = true;
  }
  if (isSeen) co_await Seconds(seconds);
}
Task PresentScreen::TellReceived() {
  if (received_.empty()) co_return;
  Answer<> closed;
  VX::VX_UI_PopupManager::CreateOncePopup<ItemReceivedPopup>("dialogs/received")
      ->Open(ItemReceiveMode::Present, ItemUtility::ConvertItemDataList(received_), closed);
  co_await closed;
}
Task PresentScreen::TellRefused() {
  if (refusals_.empty()) co_return;
  std::string text;
  if (refusals_ != std::set{expired}) text = TextOf("WRD3121004E");
  if (refusals_.contains(expired)) text += (text.empty() ? "" : "\n") + TextOf("Presents.Expired");
  const char* const title = refusals_ == std::set{expired} ? "WRD80002057" : "WRD3121004E_TITLE";
  Answer<bool> answered;
  const std::function<void(bool)> answer = answered;
  using Color = CommonPopup::ButtonColor;
  std::vector<CommonPopup::ButtonData> buttons{{TextOf("WRD80001112"), Color::Red, [answer] { answer(false); }}};
  if (lacksCardRoom_) {
    buttons[0].color = Color::Blue;
    buttons.insert(buttons.begin(), {TextOf("WRD70080003"), Color::Red, [answer] { answer(true); }});
  }
  CommonPopup::Create()->Open(CommonPopup::Size::Normal, CommonPopup::HeaderIcon::None, TextOf(title), text, buttons);
  if (!co_await answered) co_return;
  const auto cardBox = VX::VX_UI_PopupManager::CreateOncePopup<LIVE_PopupBase>("dialogs/card-box");
  cardBox->Open();
  co_await Until([cardBox] { return !cardBox; });
}

// ---- the history

void PresentHistory::Start() {
  Greet(navigator_, false);
  StartTask([this]() -> Task {
    co_await ApiCallManager::Instance()->PresentLog([this](const Api::ResponsePresentLog& answer) {
      std::vector<Api::PlayerPresent> rows;
      if (answer.PresentList)
        for (const Api::PlayerPresentLog& log : *answer.PresentList) rows.push_back(ReceivedPresent(log));
      rows_->Activate(std::move(rows));
    });
    waiting_->SetActive(false);
    empty_->SetActive(rows_->DataSortList().empty());
  });
}
}  // namespace Live
