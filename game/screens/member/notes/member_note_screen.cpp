#include "game/screens/member/notes/member_note_screen.h"

#include <algorithm>

#include "game/api/api_call_manager.h"
#include "game/api/api_manager.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/characters.h"
#include "game/data/session/server_clock.h"
#include "game/screens/idols.h"
#include "game/sound/sound_utility.h"
#include "game/ui/look.h"
#include "game/ui/popup/popup_manager.h"
#include "game/ui/then.h"

namespace Live {
REGISTER(MemberNoteScrollCell)
REGISTER(MemberNoteScrollView)
REGISTER(MemberNoteScreen)
REGISTER(MemberNotePopup)
using enum ImageUtility::ImageType;

// ---- a page on the line

void MemberNoteScrollCell::ChangeView(int index, const MemberNoteEntry& entry) {
  constexpr float down[] = {0, 48, 12, 60, 28};
  const int person = entry.character->CharacterId;
  ring_->color = plate_->color = Idols::LineOf(person);
  for (const Ref<Plate>& clip : clips_) clip->color = ring_->color;
  ImageUtility::LoadAsset(face_, chr_sqm, {person, 1});
  name_->text = entry.character->Name();
  name_->color = Look::NameOn(person);
  page_->SetActive(entry.note.has_value());
  if (!top_) top_ = page_->localPosition.y;
  page_->localPosition.y = *top_ - down[index % 5];
  if (!entry.note) return;
  const MasterMemberNote& note = *entry.note->Master;
  const bool isRead = entry.note->IsRead, isComic = MemberNoteType(note.MemberNoteType) == MemberNoteType::Comic;
  comic_->Object()->SetActive(isRead && isComic);
  blank_->SetActive(!isRead || !isComic);
  if (isRead && isComic) ImageUtility::LoadAsset(comic_, mn_comic_tmb, {note.MemberNoteId});
  sign_->text = isComic ? "？" : std::to_string(entry.number);
  if (isRead) title_->text = isComic ? note.ComicTitle() : note.SecretTitle();
  else title_->Say("WRD70050068");
  title_->color = isRead ? Color(Look::ink) : FindColor("second");
}
void MemberNoteScrollCell::Swing(int index) {
  swing_.Stop();
  page_->SetLocalAngles({0, 0, index % 2 ? 3.0f : -3.0f});
  swing_ = Turn(page_, vec3(0), 0.7f, Ease::OutElastic);
}

// ---- the screen

void MemberNoteScreen::Awake() {
  kinds_ = {memberNoteTypeTab_, MemberNoteType::Comic};
  kinds_.Listen(this, [this] { Show(); });
  kinds_.Show();
  scrollView_->NormalTapAction.Add(this, &MemberNoteScreen::OnPushThumbnail);
}
void MemberNoteScreen::Start() {
  const auto idols = MasterCharacterUtility::FetchDisplayableAll(ServerClock::CurrentTimeNum());
  teamSelecter_->FilterTeams(
      [&](const MasterTeam& team) { return std::ranges::count(idols, team.TeamId, &MasterCharacter::TeamId) > 0; });
  ListenTo<NoteTeam>(*teamSelecter_, this, [this] { Show(); });
}

// The server hears first which notes the player has met since it was last told.
Task MemberNoteScreen::OnActiveBegin() {
  Answer<> isTold;
  ApiManager::Instance()->MemberNoteReadTask(isTold);
  co_await isTold;
  std::vector<int> read;
  co_await ApiCallManager::Instance()->MemberNoteList([&](const std::vector<int>& ids) { read = ids; });
  all_ = MemberNoteUtility::CreateMemberNoteSelectDataList(MemberNoteUtility::CreateMemberNotePlayerDataList(read));
  Show();
}
void MemberNoteScreen::Refresh(std::function<void()> complete) {
  StartTask(Then(OnActiveBegin(), std::move(complete)));
}

void MemberNoteScreen::Show() {
  if (all_.empty()) return;  // they are still to come
  const MemberNoteType type = kinds_.Show();
  std::vector<MemberNoteEntry> entries;
  int met = 0, count = 0;
  for (const MemberNoteSelectData& hers :
       MemberNoteUtility::FilterMemberNoteSelectDataByTeamId(all_, teamSelecter_->currentData())) {
    int number = 0;
    for (const MemberNotePlayerData& note : MemberNoteUtility::FetchListByMemberNoteType(hers.PlayerDataList, type)) {
      entries.push_back({hers.MasterCharacter, note, ++number});
      met += note.IsRead;
    }
    count += number;
    if (!number) entries.push_back({hers.MasterCharacter, std::nullopt});
  }
  numText_->text = Format("{0}/{1}", met, count);
  scrollView_->Activate(std::move(entries));
  for (const Ref<MemberNoteScrollCell>& cell : scrollView_->CellList())
    if (cell->IsActiveCell()) cell->Swing(cell->Index);
}

void MemberNoteScreen::OnPushThumbnail(const Ref<MemberNoteScrollCell>& cell) {
  const MemberNoteEntry* const entry = scrollView_->GetDataByCell(cell);
  if (!entry || !entry->note || !entry->note->IsRead) return;
  SoundUtility::PlaySe(SEConst::Pop);
  const bool isComic = MemberNoteType(entry->note->Master->MemberNoteType) == MemberNoteType::Comic;
  VX::VX_UI_PopupManager::CreateOncePopup<MemberNotePopup>(isComic ? "dialogs/note-comic" : "dialogs/note-secret")
      ->Open(*entry->note->Master);
}

// ---- a note in full size

void MemberNotePopup::Open(int memberNoteId) {
  if (const MasterMemberNote* const note = MasterMemberNoteUtility::FetchOne(memberNoteId)) Open(*note);
}
void MemberNotePopup::Open(const MasterMemberNote& note) {
  const int person = note.CharacterId;
  const bool isComic = MemberNoteType(note.MemberNoteType) == MemberNoteType::Comic;
  title_->text = isComic ? note.ComicTitle() : note.SecretTitle();
  if (isComic) {
    ring_->color = Idols::LineOf(person);
    ImageUtility::LoadAsset(face_, chr_sqm, {person, 1});
    ImageUtility::LoadAsset(comic_, mn_comic, {note.MemberNoteId});
    for (size_t i = 0; i < covers_.size(); ++i)
      Animate(covers_[i], covers_[i]->color.a, 0, 0.28f).After(0.25f + 0.12f * float(i));
  } else {
    int number = 0;  // among her secrets
    for (const MasterMemberNote* const other :
         MasterMemberNoteUtility::FetchDisplayableAll(ServerClock::CurrentTimeNum())) {
      number += other->CharacterId == person && other->MemberNoteType == note.MemberNoteType;
      if (other == &note) break;
    }
    number_->Say("WRD70050067", {std::to_string(number)});
    portrait_->sprite = BuiltIn<Sprite>(Format("pictures/figures/chr_{0:00000000}_1/chr_{0:00000000}_1", person));
    words_->text = note.SecretText();
  }
  Open();
}
}  // namespace Live
