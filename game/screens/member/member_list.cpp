#include "game/screens/member/member_list.h"

#include <algorithm>

#include "game/app/flow/game_manager.h"
#include "game/app/flow/widgets/choice_row.h"
#include "game/data/assets/image_utility.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/session.h"
#include "game/screens/idols.h"
#include "game/screens/member/member_data_holder.h"
#include "game/sound/sound_utility.h"

namespace Live {
REGISTER(CharacterSelectScrollCell)
REGISTER(CharacterSelectScrollView)
REGISTER(CharacterSelectScreen)

void CharacterSelectScrollCell::Show(const MasterCharacter& idol, bool walks) {
  const int id = idol.CharacterId, hearts = Idols::HeartsOf(id);
  name_->text = idol.Name();
  instrument_->Say(Idols::InstrumentOf(id));
  hearts_->text = std::to_string(hearts);
  ImageUtility::LoadAsset(figure_, ImageUtility::ImageType::sd_l, {id, (id - 1) % 3});
  int had = 0, all = 0;
  for (const MasterCard* const card : MasterDataDatabase::FetchAll<&MasterCard::CharacterId>(id)) {
    if (MasterCardUtility::AlreadyEvolve(card->CardRarity)) continue;
    ++all;
    had += PlayerDataUtility::IsCardCollect(card->CardId);
  }
  cards_->Say("WRD70050050", {Format("{0}／{1}", had, all)});
  const auto* const own = PlayerDataUtility::GetCharacterData(id);
  costumes_->Say("WRD70050049", {std::to_string(own ? own->CostumeIdList.size() : 0)});

  // The first steps are the longest, and nobody ever arrives.
  const float way = 250 + 560 * float(hearts) / (float(hearts) + 120);
  line_->color = Idols::LineOf(id);
  walk_.Stop();
  growth_.Stop();
  float& place = walker_->localPosition.x;
  float& length = line_->Object()->size.x;
  const float left = -walker_->Parent()->size.x / 2, before = -line_->Object()->localPosition.x;
  if (walks) place = left, length = before;
  walk_ = Animate(this, place, left + way, walks ? 0.6f : 0, Ease::OutCubic);
  growth_ = Animate(this, length, way + before, walks ? 0.6f : 0, Ease::OutCubic);
}

namespace {
struct ListedTeam : Choice<int> {};  // 0: all
struct ClosestFirst : Choice<bool> {};
}  // namespace

void CharacterSelectScreen::Start() {
  ListenTo<ListedTeam>(*team_, this, [this] { Show(); });
  sort_->SetOn(Chosen<ClosestFirst>({false, true}));
  sort_->Clicked.Add(this, [this] {
    Choose<ClosestFirst>(sort_->IsOn());
    Show();
  });
  idols_->NormalTapAction.Add(this, [this](const Ref<CharacterSelectScrollCell>& cell) {
    const auto* const idol = idols_->GetDataByCell(cell);
    if (!idol) return;
    SoundUtility::PlaySe(SEConst::Decision);
    Session<ShownIdol>().id = (*idol)->CharacterId;
    GameManager::Instance()->ChangeScene("ProfileScene");
  });
  Show();
}
void CharacterSelectScreen::Show() {
  const Ref<MemberDataHolder> members = MemberDataHolder::Instance();
  members->UpdateData();
  std::vector<const MasterCharacter*> shown = members->allHasCharacterDataList;
  const size_t all = shown.size();
  const int team = team_->currentData();
  std::erase_if(shown, [=](const MasterCharacter* idol) { return team && idol->TeamId != team; });
  if (sort_->IsOn())
    std::ranges::stable_sort(shown, std::greater(),
                             [](const MasterCharacter* idol) { return Idols::HeartsOf(idol->CharacterId); });
  count_->Say("WRD70060019", {Format("{0}／{1}", shown.size(), all)});
  empty_->SetActive(shown.empty());
  idols_->walks = true;
  idols_->Activate(std::move(shown));
  idols_->walks = false;
}
}  // namespace Live
