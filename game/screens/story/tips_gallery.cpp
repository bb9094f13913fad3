// The words that the five have explained in the stories. A word that the player has not read yet is a question mark.
#include <algorithm>

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/data/master/master_data_database.h"
#include "game/screens/idols.h"
#include "game/screens/story/tips_gallery_scene_utility.h"
#include "game/ui/look.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
using Utility = TipsgallerySceneUtility;
using TabType = Utility::TabType;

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
  FIELDS_OF(TipsGallery, Component, content_, cell_, empty_, page_, speakers_, speaker_, all_, acquired_, unacquired_,
            newCounts_, complete_, collected_, title_, explained_, explanation_, name_, namePlate_, people_)

 public:
  void Awake() override {
    const Ref<Toggle> tabs[] = {all_, acquired_, unacquired_};
    tabs[int(Seen().SelectTabType)]->SetOn(true);
    for (int tab = 0; tab < 3; ++tab)
      tabs[tab]->Changed.Add(this, [=, this](bool isOn) {
        if (isOn) Show(TabType(tab));
      });
  }
  Task OnActiveBegin() override {
    const Ref<Utility> words = Utility::Instance();
    co_await words->Load();
    complete_->text = std::to_string(words->PlayerCompleteTipsCount);
    collected_->text = Format("{0}/{1}", words->PlayerTipsCount, MasterDataDatabase::FetchAll<MasterTips>().size());
    Show(Seen().SelectTabType);
  }

 private:
  static Utility& Seen() { return *Utility::Instance(); }

  void Show(TabType tab) {
    for (const Ref<GameObject>& old : content_->Children()) old->Destroy();
    constexpr float places[] = {40, 104, 64, 88, 40, 120, 72, 48}, step = 84;  // high and low like a tune
    Seen().SelectTabType = tab;
    const Utility::Tips words = Seen().Titles();
    empty_->SetActive(words.empty());
    page_->SetActive(!words.empty());
    const auto seen = std::ranges::find(words, Seen().selectTipsType, &MasterTips::TipsType);
    const auto first = seen == words.end() ? 0 : size_t(seen - words.begin());
    for (size_t i = 0; i < words.size(); ++i) {
      const MasterTips* word = words[i];
      const int read = Utility::CountRead(word->TipsType);
      const Ref<TipsWordCell> cell = Copy(cell_, content_);
      cell->Object()->SetActive(true);
      for (const Ref<Text>& name : cell->names) name->text = read ? word->TipsWord() : "？？？";
      cell->word->Object()->size.x = cell->names.front()->WantedSize().x + 60;
      cell->word->Object()->localPosition.x = places[i % std::size(places)];
      cell->Object()->localPosition.y = -step * float(i);
      cell->isNew->SetActive(Utility::IsNew(word->TipsType));
      cell->isComplete->SetActive(Utility::IsComplete(word->TipsType));
      for (size_t line = 0; line < cell->lines.size(); ++line) cell->lines[line]->SetActive(line == i % 5);
      const Ref<GameObject> line = cell->lines[0]->Parent();
      cell->word->Changed.Add(this, [=, this, isNew = cell->isNew, length = line->size.x](bool isOn) {
        constexpr float toPage = 220;
        Animate(line, line->size.x, length + (isOn ? toPage : 0), 0.28f, Ease::OutCubic);
        if (!isOn) return;
        Utility::Open(word->TipsType);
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
      const int count = Seen().CountNew(TabType(one));
      newCounts_[size_t(one)]->text = std::to_string(count);
      newCounts_[size_t(one)]->Object()->Parent()->SetActive(count > 0);
    }
  }
  void Open(int type) {
    const Utility::Tips tips = Utility::ExplanationsOf(type);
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
    const int read = Utility::CountRead(type);
    title_->text = read ? tips.front()->TipsWord() : "？？？";
    explained_->text = Format("{0}/{1}", read, tips.front()->TipsWordCount);
    const Ref<GameObject> word = title_->Object(), count = explained_->Object();
    const float width = std::min(title_->WantedSize().x, word->size.x);
    count->localPosition.x = word->localPosition.x + width - (word->size.x - count->size.x) / 2 + 20;
  }
  void Explain(const MasterTips& tip) {
    Seen().selectCharacterId = tip.CharacterId;
    explanation_->text = Utility::TextOf(tip);
    name_->text = Idols::NameOf(tip.CharacterId);
    name_->color = Look::NameOn(tip.CharacterId);
    namePlate_->color = Idols::LineOf(tip.CharacterId);
    for (size_t i = 0; i < people_.size(); ++i) people_[i]->SetActive(int(i) + 1 == tip.CharacterId);
  }

  Ref<GameObject> content_;  // of the list
  Ref<TipsWordCell> cell_;
  Ref<GameObject> empty_;
  Ref<GameObject> page_;  // about the chosen word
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
