// The news of the server: headlines, and the text of the chosen one. They come up by themselves at the first login
// of a day, and lead on then.
#include "game/api/records/home.h"
#include "game/app/startup/title/news.h"

#include <algorithm>
#include <cstdlib>

#include "engine/canvas.h"
#include "engine/machine.h"
#include "engine/tween.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/app/startup/wake_up_transition_manager.h"
#include "game/data/services/live_web_view.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/player_data.h"
#include "game/data/session/screen_data.h"
#include "game/data/settings/local_data_manager.h"

namespace Live {
static constexpr const char* kReadNews = "ReadNews";  // a flag for each id
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }
bool News::IsRead(int id) { return Flags().IsFlag(kReadNews, {id}); }
void News::SetRead(int id) {
  if (IsRead(id)) return;
  // Whoever gives up a report on a dead line makes it the next time.
  ApiCallManager::Instance()->Tell({Api::RequestHomeCheck{id}, [=](auto&) {
                                      int& count = Player().HomeBadge.NewsCount;  // which the menu shows
                                      if (count && !IsRead(id)) --count;
                                      Flags().FlagOn(kReadNews, {id});
                                    }});
}

class NewsHeadline : public Component {
  FIELDS_OF(NewsHeadline, Component, date, title, isNew, lines)

 public:
  Ref<Text> date, title;
  Ref<GameObject> isNew;
  std::vector<Ref<GameObject>> lines;  // in the five colors, of which one is shown
};
REGISTER(NewsHeadline)

class NewsScreen : public Component {
  FIELDS_OF(NewsScreen, Component, tabs_, page_, headlines_, headline_, back_, next_)

 public:
  void Start() override {
    using namespace NetworkSetting;
    back_->SetActive(!Session<WakeUpTransitionManager::FirstNews>().isInformationOpenScene);
    next_->SetActive(Session<WakeUpTransitionManager::FirstNews>().isInformationOpenScene);
    constexpr std::string (*addresses[])() = {InformationAllUrl, InformationProblemUrl, InformationEventUrl};
    for (size_t i = 0; i < std::size(addresses); ++i)
      tabs_[i]->Changed.Add(this, [this, address = addresses[i]](bool isOn) {
        if (isOn) page_->OpenWebView(address());
      });
    page_->CheckMessages();
    page_->Shown.Add(this, &NewsScreen::ShowHeadlines);

    // A banner can mean one of them.
    FocusData& focus = Session<FocusData>();
    const int type = std::exchange(focus.FocusInformationType, 0);
    if (type >= 1 && type <= 3) tabs_[size_t(type) - 1]->SetOn(true);
    page_->OpenWebView(focus.FocusInformation.empty() ? addresses[0]() : InformationFocusUrl());
    focus.FocusInformation.clear();
  }

 private:
  // The page unfolds its texts. Here, one of them is always open, and the headlines stand beside it.
  void ShowHeadlines() {
    for (const Ref<GameObject>& old : headlines_->Children()) old->Destroy();
    const std::vector<Ref<GameObject>> blocks = page_->area->content->Children();
    const auto isText = [](const Ref<GameObject>& block) { return bool(block->Child("Inside")); };
    if (std::ranges::none_of(blocks, isText)) return;
    // A page that comes up by itself begins with an unread headline: for a new player with one that has no date, which
    // welcomes him. Home doesn't tell the same news again.
    const bool comesByItself = next_->IsActive(), isNewPlayer = !Player().PlayerInfo.Exp;
    Ref<Toggle> first;
    int best = 0;
    for (const Ref<GameObject>& block : blocks) {
      block->SetActive(false);
      if (!isText(block)) continue;
      const int id = std::atoi(block->name.c_str());
      const bool isNew = comesByItself && !News::IsRead(id);
      if (comesByItself) Flags().FlagOn("PopupNewsIdList", {id});
      const Ref<Toggle> headline = AddHeadline(block);
      const bool isWelcome = isNew && isNewPlayer && headline->Object()->Get<NewsHeadline>()->date->text.empty();
      const int value = isWelcome ? 2 : isNew ? 1 : 0;
      if (!first || value > best) first = headline, best = value;
    }
    first->SetOn(true);
  }
  Ref<Toggle> AddHeadline(const Ref<GameObject>& block) {
    const Ref<GameObject> head = block->Child("Head");
    const size_t count = headlines_->Children().size();
    const Ref<NewsHeadline> row = Copy(headline_, headlines_);
    row->Object()->SetActive(true);
    row->date->text = head->Child("Note")->Get<Text>()->text;
    row->title->text = head->Child("Text")->Get<Text>()->text;
    for (size_t i = 0; i < row->lines.size(); ++i) row->lines[i]->SetActive(i == count % row->lines.size());
    const int id = std::atoi(block->name.c_str());
    const Ref<GameObject> lines = row->lines.front()->Parent();
    if (row->date->text.empty()) {  // a single line, with the sign behind it
      constexpr float up = 13, gap = 8;
      const Ref<GameObject> title = row->title->Object(), sign = row->isNew;
      title->localPosition.y += up;
      const float begin = title->localPosition.x - title->size.x / 2;
      const float end = begin + std::min(row->title->WantedSize().x, title->size.x);
      sign->localPosition = title->localPosition;
      sign->localPosition.x = end + gap + sign->size.x / 2;
    }
    row->isNew->SetActive(!News::IsRead(id));
    head->SetActive(false);
    block->Child("Inside")->SetActive(true);
    block->Child("Inside")->Get<Layout>()->border = vec4(0);
    const Ref<Toggle> toggle = row->Object()->Get<Toggle>();
    toggle->Changed.Add(this, [=, this](bool isOn) {
      block->SetActive(isOn);
      constexpr float apart = 432, asFarAsThePage = 504;
      Animate(lines, lines->size.x, isOn ? asFarAsThePage : apart, 0.28f);
      if (!isOn) return;
      page_->area->ScrollTo({0, 1});
      row->isNew->SetActive(false);
      News::SetRead(id);
    });
    return toggle;
  }

  std::vector<Ref<Toggle>> tabs_;  // everything, problems, events
  Ref<LIVEWebView> page_;
  Ref<GameObject> headlines_;
  Ref<NewsHeadline> headline_;
  Ref<GameObject> back_, next_;  // one of them: there is no way back when the news came by themselves
};
REGISTER(NewsScreen)

ACTION(LeaveNews) {
  if (std::exchange(Session<WakeUpTransitionManager::FirstNews>().isInformationOpenScene, false))
    return WakeUpTransitionManager::WakeUp();
  if (!GameManager::Instance()->BackScene()) GameManager::Instance()->ChangeScene("HomeScene");
}
}  // namespace Live
