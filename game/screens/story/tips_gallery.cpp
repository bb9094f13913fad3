// The words that the five have explained in the stories. A word that the player has not read yet is a question mark.
#include <algorithm>

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/api/api_call_manager.h"
#include "game/api/records/tips.h"
#include "game/app/flow/category_singleton.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/tips.h"
#include "game/data/settings/local_data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/screens/idols.h"
#include "game/ui/look.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
// The saved flags.
static constexpr const char *kUnlocked = "TipsBrowseTypeAndCharacterId", *kUnlockedWord = "TipsBrowseType",
                            *kOpened = "TipsBrowseTypeIsOpen";
static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }

// What the player has looked at last. It is forgotten when he leaves this area of the game.
class TipsgallerySceneUtility : public CategorySingleton<TipsgallerySceneUtility> {
 public:
  enum class TabType { All, Acquired, Unacquired };
  TabType SelectTabType = TabType::All;
  int selectTipsType = 0, selectCharacterId = 0;  // the word, and who explains it

 protected:
  SceneMenuType sceneMenuType() const override { return SceneMenuType::Other; }
};

class TipsWordCell : public Component {
  FIELDS_OF(TipsWordCell, Component, word, names, isNew, isComplete, lines)

 public:
  Ref<Toggle> word;
  std::vector<Ref<Text>> names;  // of the chosen word, and of any other
  Ref<GameObject> isNew, isComplete;
  std::vector<Ref<GameObject>> lines;  // in the five colors, of which one is shown
};
REGISTER(TipsWordCell)

class TipsGallery : public Component, public VX::IOnActiveBegin {
  FIELDS_OF(TipsGallery, Component, content_, cell_, speakers_, speaker_, all_, acquired_, unacquired_, newCounts_,
            complete_, collected_, title_, explained_, explanation_, name_, namePlate_, people_)

 public:
  using TabType = TipsgallerySceneUtility::TabType;

  void Awake() override {
    const Ref<Toggle> tabs[] = {all_, acquired_, unacquired_};
    tabs[int(Seen().SelectTabType)]->SetOn(true);
    for (int tab = 0; tab < 3; ++tab)
      tabs[tab]->Changed.Add(this, [=, this](bool isOn) {
        if (isOn) Show(TabType(tab));
      });
  }
  Task OnActiveBegin() override {
    const Ref<ApiCallManager> api = ApiCallManager::Instance();
    co_await api->TipsStatus([this](const Api::ResponseTipsStatus& answer) {
      complete_->text = std::to_string(answer.PlayerCompleteTipsCount);
      collected_->text = Format("{0}/{1}", answer.PlayerTipsCount, MasterDataDatabase::FetchAll<MasterTips>().size());
    });
    co_await api->TipsList([](const Api::ResponseTipsList& answer) {
      const std::vector<int> read = answer.PlayerTipsIdList.value_or(std::vector<int>());
      LocalDataManager::Instance()->SaveWith([&] {
        for (const MasterTips& tip : MasterDataDatabase::FetchAll<MasterTips>()) {
          if (std::ranges::find(read, tip.TipsId) == read.end()) continue;
          Flags().FlagOn(kUnlockedWord, {tip.TipsType});
          Flags().FlagOn(kUnlocked, {tip.TipsType, tip.CharacterId});
        }
      });
    });
    Show(Seen().SelectTabType);
  }

 private:
  static TipsgallerySceneUtility& Seen() { return *TipsgallerySceneUtility::Instance(); }
  // The first explanation of each word.
  static std::vector<const MasterTips*> WordsOf(TabType tab) {
    std::vector<const MasterTips*> words;
    for (const MasterTips& tip : MasterDataDatabase::FetchAll<MasterTips>()) {
      if (!words.empty() && words.back()->TipsType == tip.TipsType) continue;
      if (tab == TabType::All || Flags().IsFlag(kUnlockedWord, {tip.TipsType}) == (tab == TabType::Acquired))
        words.push_back(&tip);
    }
    return words;
  }
  static bool IsNew(const MasterTips* word) {
    return Flags().IsFlag(kUnlockedWord, {word->TipsType}) && !Flags().IsFlag(kOpened, {word->TipsType, 1});
  }
  static int CountRead(int type) {
    int count = 0;
    for (const MasterTips* tip : MasterDataDatabase::FetchAll<&MasterTips::TipsType>(type))
      count += Flags().IsFlag(kUnlocked, {type, tip->CharacterId});
    return count;
  }

  void Show(TabType tab) {
    for (const Ref<GameObject>& old : content_->Children()) old->Destroy();
    constexpr float places[] = {40, 104, 64, 88, 40, 120, 72, 48}, step = 84;  // high and low like a tune
    const std::vector<const MasterTips*> words = WordsOf(tab);
    Seen().SelectTabType = tab;
    const auto seen = std::ranges::find(words, Seen().selectTipsType, &MasterTips::TipsType);
    const auto first = seen == words.end() ? 0 : size_t(seen - words.begin());
    for (size_t i = 0; i < words.size(); ++i) {
      const MasterTips* word = words[i];
      const int read = CountRead(word->TipsType);
      const Ref<TipsWordCell> cell = Copy(cell_, content_);
      cell->Object()->SetActive(true);
      for (const Ref<Text>& name : cell->names) name->text = read ? word->TipsWord() : "？？？";
      cell->word->Object()->size.x = cell->names.front()->WantedSize().x + 60;
      cell->word->Object()->localPosition.x = places[i % std::size(places)];
      cell->Object()->localPosition.y = -step * float(i);
      cell->isNew->SetActive(IsNew(word));
      cell->isComplete->SetActive(read >= word->TipsWordCount);
      for (size_t line = 0; line < cell->lines.size(); ++line) cell->lines[line]->SetActive(line == i % 5);
      const Ref<GameObject> line = cell->lines[0]->Parent();
      cell->word->Changed.Add(this, [=, this, isNew = cell->isNew, length = line->size.x](bool isOn) {
        constexpr float toPage = 220;
        Animate(line, line->size.x, length + (isOn ? toPage : 0), 0.28f, Ease::OutCubic);
        if (!isOn) return;
        if (IsNew(word)) Flags().FlagOn(kOpened, {word->TipsType, 1});
        isNew->SetActive(false);
        CountNewWords();
        Open(word->TipsType);
      });
      if (i == first) cell->word->SetOn(true);
    }
    constexpr float below = 120;  // so much of the list lies below the edge of usual windows
    content_->size.y = step * float(words.size()) + below;
    content_->GetAbove<ScrollArea>()->ScrollTo({0, 1 - float(first) / float(std::max<size_t>(words.size(), 2) - 1)});
    CountNewWords();
  }
  void CountNewWords() {
    for (int one = 0; one < 3; ++one) {
      const auto all = WordsOf(TabType(one));
      const auto count = std::ranges::count_if(all, IsNew);
      newCounts_[size_t(one)]->text = std::to_string(count);
      newCounts_[size_t(one)]->Object()->Parent()->SetActive(count > 0);
    }
  }
  void Open(int type) {
    const auto tips = MasterDataDatabase::FetchAll<&MasterTips::TipsType>(type);
    const int who = std::exchange(Seen().selectTipsType, type) == type ? Seen().selectCharacterId : 0;
    const auto seen = std::ranges::find(tips, who, &MasterTips::CharacterId);
    const MasterTips* const first = seen == tips.end() ? tips.front() : *seen;
    for (const Ref<GameObject>& old : speakers_->Children())
      if (old != speaker_->Object()) old->Destroy();
    int place = 0;
    for (const MasterTips* tip : tips) {
      const Ref<Toggle> speaker = Copy(speaker_, speakers_);
      speaker->Object()->SetActive(true);
      speaker->Object()->localPosition.x += 92 * float(place++);
      speaker->Object()->GetBelow("Face")->Get<Image>()->sprite =
          BuiltIn<Sprite>(Format("pictures/portraits/round_{0}_1", tip->CharacterId));
      speaker->Changed.Add(this, [=, this](bool isOn) {
        if (isOn) Explain(*tip);
      });
      if (tip == first) speaker->SetOn(true);
    }
    const int read = CountRead(type);
    title_->text = read ? tips.front()->TipsWord() : "？？？";
    explained_->text = Format("{0}/{1}", read, tips.front()->TipsWordCount);
    const Ref<GameObject> word = title_->Object(), count = explained_->Object();
    const float width = std::min(title_->WantedSize().x, word->size.x);
    count->localPosition.x = word->localPosition.x + width - (word->size.x - count->size.x) / 2 + 20;
  }
  void Explain(const MasterTips& tip) {
    Seen().selectCharacterId = tip.CharacterId;
    const bool isRead = Flags().IsFlag(kUnlocked, {tip.TipsType, tip.CharacterId});
    explanation_->text = isRead ? tip.TipsText() : TextOf("WRD80001266");
    name_->text = Idols::NameOf(tip.CharacterId);
    name_->color = Look::NameOn(tip.CharacterId);
    namePlate_->color = Idols::LineOf(tip.CharacterId);
    for (size_t i = 0; i < people_.size(); ++i) people_[i]->SetActive(int(i) + 1 == tip.CharacterId);
  }

  Ref<GameObject> content_;  // of the list
  Ref<TipsWordCell> cell_;
  Ref<GameObject> speakers_;
  Ref<Toggle> speaker_;
  Ref<Toggle> all_, acquired_, unacquired_;
  std::vector<Ref<Text>> newCounts_;  // of the three tabs
  Ref<Text> complete_, collected_, title_, explained_, explanation_, name_;
  Ref<Plate> namePlate_;
  std::vector<Ref<GameObject>> people_;
};
REGISTER(TipsGallery)
}  // namespace Live
