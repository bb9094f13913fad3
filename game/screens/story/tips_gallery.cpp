// The words that the five have explained in the stories. A word that the player has not read yet is a question mark.
#include <algorithm>

#include "engine/canvas.h"
#include "engine/tween.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/data/master/master_data_database.h"
#include "game/screens/idols.h"
#include "game/screens/story/tips_gallery_scene_utility.h"
#include "game/ui/look.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
using Utility = TipsGallerySceneUtility;
using TabType = Utility::TabType;
namespace {
struct OpenExplanation : Choice<int> {};  // its TipsId, which also tells the word
// The ids of a word's explanations, where the word is given by its TipsType.
std::vector<int> IdsOf(int word) {
  std::vector<int> ids;
  for (const MasterTips* tip : Utility::ExplanationsOf(word)) ids.push_back(tip->TipsId);
  return ids;
}
}  // namespace

// One row of the list. TipsGallery copies it for each word and fills it in Show.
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
    // The toggles stand in the order of TabType, as do newCounts_ and the titles of the utility.
    tabs_ = {{all_, acquired_, unacquired_}, TabType::All};
    tabs_.Show();
    tabs_.Listen(this, [this] { Show(); });
  }
  Task OnActiveBegin() override {
    // Load must end before Show, which reads the titles and the read flags that it fills in.
    const Ref<Utility> words = Utility::Instance();
    co_await words->Load();
    complete_->text = std::to_string(words->PlayerCompleteTipsCount);
    collected_->text = Format("{0}/{1}", words->PlayerTipsCount, MasterDataDatabase::FetchAll<MasterTips>().size());
    Show();
  }

 private:
  static Utility& Seen() { return *Utility::Instance(); }

  // Builds the whole list anew, after loading and on each change of the tab. All children of
  // content_ are destroyed, so the template cell_ has to live outside it.
  void Show() {
    for (const Ref<GameObject>& old : content_->Children()) old->Destroy();
    constexpr float places[] = {40, 104, 64, 88, 40, 120, 72, 48}, step = 84;  // high and low like a tune
    tabs_.Show();
    const Utility::Tips words = Seen().Titles();
    empty_->SetActive(words.empty());
    page_->SetActive(!words.empty());
    // The choice is offered the explanations of this tab's words only. The word that owns the
    // chosen one is turned on below.
    std::vector<int> explanations;
    for (const MasterTips* word : words)
      for (const int tip : IdsOf(word->TipsType)) explanations.push_back(tip);
    const int open = Chosen<OpenExplanation>(explanations);
    size_t first = 0;
    for (size_t i = 0; i < words.size(); ++i) {
      const MasterTips* word = words[i];
      const int read = Utility::CountRead(word->TipsType);
      const Ref<TipsWordCell> cell = Copy(cell_, content_);
      cell->Object()->SetActive(true);
      for (const Ref<Text>& name : cell->names) name->text = read ? word->TipsWord() : "？？？";
      // Measured after the text is set, since the width follows the word or its question marks.
      cell->word->Object()->size.x = cell->names.front()->WantedSize().x + 60;
      // The eight places repeat: word 9 stands at 104 again, like word 1, and 9 * 84 = 756 below
      // the top.
      cell->word->Object()->localPosition.x = places[i % std::size(places)];
      cell->Object()->localPosition.y = -step * float(i);
      cell->isNew->SetActive(Utility::IsNew(word->TipsType));
      cell->isComplete->SetActive(Utility::IsComplete(word->TipsType));
      for (size_t line = 0; line < cell->lines.size(); ++line) cell->lines[line]->SetActive(line == i % 5);
      // The length is taken once, before it is ever animated. Each change aims at this length or
      // at 220 more, so turning a word on and off does not make its line grow.
      const Ref<GameObject> line = cell->lines[0]->Parent();
      cell->word->Changed.Add(this, [=, this, isNew = cell->isNew, length = line->size.x](bool isOn) {
        constexpr float toPage = 220;
        Animate(line, line->size.x, length + (isOn ? toPage : 0), 0.28f, Ease::OutCubic);
        if (!isOn) return;
        // The word is marked as opened before the count, which would otherwise still include it.
        Utility::Open(word->TipsType);
        isNew->SetActive(false);
        CountNewWords();
        Open(word->TipsType);
      });
      const std::vector<int> own = IdsOf(word->TipsType);
      // A touch stores an explanation and not the word, because the choice is kept as a TipsId.
      cell->word->Clicked.Add(this, [=] { Choose<OpenExplanation>(Chosen<OpenExplanation>(own)); });
      if (!std::ranges::count(own, open)) continue;
      first = i;
      // Comes after the listeners are attached, as the Changed listener is what fills the page.
      cell->word->SetOn(true);
    }
    constexpr float below = 120;  // so much of the list lies below the edge of usual windows
    content_->size.y = step * float(words.size()) + below;
    // The first word gives 1 and the last 0: row 5 of 11 gives 1 - 5 / 10 = 0.5. Counting at least
    // two words avoids a division by 0 when there is one or none.
    content_->GetAbove<ScrollArea>()->ScrollTo({0, 1 - float(first) / float(std::max<size_t>(words.size(), 2) - 1)});
    CountNewWords();
  }
  void CountNewWords() {
    for (int one = 0; one < 3; ++one) {
      const int count = Seen().CountNew(TabType(one));
      newCounts_[size_t(one)]->text = std::to_string(count);
      // The parent is switched, so the mark around the number goes away with it at 0.
      newCounts_[size_t(one)]->Object()->Parent()->SetActive(count > 0);
    }
  }
  // Fills the page of a word with one toggle for each of its explanations, and turns on the chosen
  // one, whose listener calls Explain.
  void Open(int type) {
    const Utility::Tips tips = Utility::ExplanationsOf(type);
    const int open = Chosen<OpenExplanation>(IdsOf(type));
    // The template lies among its copies and must stay, or there would be nothing left to copy.
    for (const Ref<GameObject>& old : speakers_->Children())
      if (old != speaker_->Object()) old->Destroy();
    int place = 0;
    for (const MasterTips* tip : tips) {
      const Ref<Toggle> speaker = Copy(speaker_, speakers_);
      speaker->Object()->SetActive(true);
      // Counted from the template's own place: the third speaker stands 2 * 92 = 184 to its right.
      speaker->Object()->localPosition.x += 92 * float(place++);
      speaker->Object()->GetBelow("Face")->Get<Image>()->sprite =
          BuiltIn<Sprite>(Format("pictures/portraits/round_{0}_1", tip->CharacterId));
      speaker->Changed.Add(this, [=, this](bool isOn) {
        if (isOn) Explain(*tip);
      });
      speaker->Clicked.Add(this, [=] { Choose<OpenExplanation>(tip->TipsId); });
      if (tip->TipsId == open) speaker->SetOn(true);
    }
    const int read = Utility::CountRead(type);
    // front() needs at least one explanation. The type comes from a title, which is itself a row
    // of this type, so there is one.
    title_->text = read ? tips.front()->TipsWord() : "？？？";
    explained_->text = Format("{0}/{1}", read, tips.front()->TipsWordCount);
    const Ref<GameObject> word = title_->Object(), count = explained_->Object();
    // A word wider than its box counts only as wide as the box.
    const float width = std::min(title_->WantedSize().x, word->size.x);
    // Positions are centers, and the word begins at the left edge of its box. With a box of 400, a
    // word of 150 and a count of 100, the word ends at x - 50 and the count is centered at x + 20.
    // It begins at x - 30, which leaves the gap of 20.
    count->localPosition.x = word->localPosition.x + width - (word->size.x - count->size.x) / 2 + 20;
  }
  void Explain(const MasterTips& tip) {
    // TextOf puts another text in place of an unread explanation, but the speaker's name, colors
    // and figure are shown either way.
    explanation_->text = Utility::TextOf(tip);
    name_->text = Idols::NameOf(tip.CharacterId);
    name_->color = Look::NameOn(tip.CharacterId);
    namePlate_->color = Idols::LineOf(tip.CharacterId);
    // The figures stand in the order of CharacterId, which begins at 1.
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
  ChoiceRow<WordsTab> tabs_;
};
REGISTER(TipsGallery)
}  // namespace Live
