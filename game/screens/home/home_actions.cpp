// What machines do with the home screen.
#include "engine/machine.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/popups/common_popup.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/data/master/tables/items.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/home/home.h"
#include "game/sound/sound_system.h"

namespace Live {
static Ref<DataManager> Session() { return DataManager::Instance(); }
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }

ACTION(ShowHomeNews, OwnerObject home) { home.Get<Home>()->ShowNews(); }

STAYING_ACTION(LIVE_HomeActions_AccessAPI, Out<int> MissionClearCount, Out<int> MissionNewCount, Out<int> NewsCount,
               Out<int> PresentCount, EventName completeEvent) {
  StartTask(ApiCallManager::Instance()->HomeAccess([=, this](const auto&) mutable {
    const Api::HomeBadge& counts = Session()->PlayerData.HomeBadge;
    MissionClearCount = counts.MissionClearCount;
    MissionNewCount = counts.MissionNewCount;
    NewsCount = counts.NewsCount;
    PresentCount = counts.PresentCount;
    Send(completeEvent);
  }));
}
ACTION(LIVE_HomeActions_BadgeUpdate) {
  Machine::Broadcast("LIVE/UpdateBadge");
  CommonFooterManager::Instance()->CommonFooter()->Refresh();
}
ACTION(LIVE_HomeActions_CheckEventNow, bool& isEventNow, int& eventId, EventEnum::EventType& eventType) {
  const EventData event = EventUtility::FindCurrentEventData();
  isEventNow = event.EventId != 0;
  eventId = event.EventId;
  eventType = event.EventType();
}
ACTION(LIVE_HomeActions_GetHomeCharacterId, std::vector<int>& cardIdArray) {
  cardIdArray.clear();
  for (const int cardNo : PlayerDataUtility::GetMainCardNo(Session()->PlayerData.PlayerInfo.FavoriteUnitNo))
    if (const int cardId = PlayerDataUtility::FindPlayerCardId(cardNo)) cardIdArray.push_back(cardId);
}
ACTION(LIVE_HomeActions_SetHomeBackground, int& bgId) {
  const MasterCard* card = PlayerDataUtility::GetFavoriteUnitMainCardMaster();
  if (card) bgId = card->CardRarity < int(RarityType::R) ? 1 : 15;
}
// The first time after the login the idol greets by the time of day, later with her card's first line.
ACTION(LIVE_HomeActions_PlayLoginVoice, std::string& voiceMessage) {
  const MasterCard* card = PlayerDataUtility::GetFavoriteUnitMainCardMaster();
  if (!card) return;
  const Ref<LiveSoundManager> sounds = SoundSystem::Manager();
  if (std::exchange(Session()->PlayerData.isLoginVoice, true)) {
    voiceMessage = LiveSoundManager::GetCardVoiceMessage(card->VoiceId, LiveSoundManager::CardVoiceType::Home1);
    return sounds->PlayCardVoice(card->VoiceId, LiveSoundManager::CardVoiceType::Home1, {.isSaved = true});
  }
  const int type = int(OccasionOf(Session()->CurrentTime().ToCalendar().hour));
  voiceMessage = LiveSoundManager::GetSystemVoiceMessage(card->CharacterId, type, 0);
  sounds->PlaySystemCharacterVoice(card->CharacterId, type, 0, {.isSaved = true});
}

// ---- popup news: each is shown once on a device

ACTION(LIVE_HomeActions_GetHomePopupInfo, std::string& title, std::string& body) {
  std::deque<Api::HomePopupNews>& waiting = Session()->HomePopupNewsList;
  if (waiting.empty()) return;
  title = waiting.front().Title;
  body = waiting.front().Body;
  Flags().FlagOn("PopupNewsIdList", {waiting.front().PopupId});
  waiting.pop_front();
}
static Task ShowPopupNews(std::function<void()> finished) {
  while (!Session()->HomePopupNewsList.empty()) {
    const Api::HomePopupNews news = Session()->HomePopupNewsList.front();
    Session()->HomePopupNewsList.pop_front();
    Flags().FlagOn("PopupNewsIdList", {news.PopupId});
    Answer<> closed;
    CommonPopup::Create()->Open(CommonPopup::Size::Large, CommonPopup::HeaderIcon::None, news.Title, news.Body,
                                {{MessageManager::Instance()->GetRawMessage("WRD80001112"),
                                  CommonPopup::ButtonColor::Red, std::function<void()>(closed)}});
    co_await closed;
  }
  finished();
}
STAYING_ACTION(LIVE_HomeActions_OpenHomePopup) {
  StartTask(ShowPopupNews([this] { Finish(); }));
}

// ---- small things on the screen

ACTION(LIVE_HomeActions_SetClock, float& minuteHand, float& hourHand) {  // degrees
  const auto now = Session()->CurrentTime().ToCalendar();
  minuteHand = float(now.minute) * 6;
  hourHand = float(now.hour > 12 ? now.hour - 12 : now.hour) * 30 + float(now.minute) / 2;
}
ACTION(LIVE_HomeActions_SetTickerAction, OwnerObject obj) { obj.Get<HomeTickerAnimation>()->StartTickerAnimation(); }
ACTION(LIVE_HomeActions_GetHome2D3D, bool& is3D) { is3D = Flags().IsFlag("Home2D3D", {1}); }
ACTION(LIVE_HomeActions_SetHome2D3D, bool is3D) {
  if (is3D) Flags().FlagOn("Home2D3D", {1});
  else Flags().FlagOff("Home2D3D", {1});
}
}  // namespace Live
