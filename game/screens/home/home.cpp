#include "game/screens/home/home.h"

#include <algorithm>
#include <cmath>

#include "engine/assets.h"
#include "game/api/api_call_manager.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/game_system.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/voices.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/data_manager.h"
#include "game/data/texts/message_manager.h"
#include "game/sound/sound_system.h"
#include "game/ui/effects/rise.h"
#include "game/ui/look.h"

namespace Live {
REGISTER(Home)

static VX::LocalFlagSaveBase& Flags() { return LocalDataManager::Instance()->FlagSaveManager(); }
static constexpr const char *arrivedFlag = "IsCameHomeScene", *roomFlag = "Home2D3D";

void Home::Awake() {
  if (!FromJson(BuiltIn<TextFile>(texts_)->text, said_, texts_)) return;
  for (const Ref<Member>& member : members_) member->Tapped.Add(this, [this, member] { Greet(member); });
  again_->Clicked.Add(this, [this] { Repeat(); });
  hide_->Clicked.Add(this, [this] { Hide(true); });
  field_->Clicked.Add(this, [this] { Hide(false); });
  change_->Clicked.Add(this, [this] {
    const bool isRoom = hasCards_;
    if (isRoom) Flags().FlagOn(roomFlag, {1});
    else Flags().FlagOff(roomFlag, {1});
    ShowCards(!isRoom);
    if (!isRoom) cards_->ActiveVoice();
  });
  cards_->Tapped.Add(this, [this] {
    if (isHidden_) Hide(false);
    else cards_->PlayTapVoice();
  });
  const auto footer = [] { return CommonFooterManager::Instance()->CommonFooter(); };
  menu_->Clicked.Add(this, [=] { footer()->OnClickMenuButton(); });
  stories_->Clicked.Add(this, [=] {
    footer()->ActiveAnimation();
    footer()->ActivateMenuPanel(SceneMenuType::Story);
  });
  GameManager::Instance()->AddBackKeyAction(this, [this] {
    if (isHidden_) Hide(false);
    else GameSystem::Instance()->AskToEnd();
  });
  MessageManager::Instance()->Changed.Add(this, &Home::ShowTexts);
}
void Home::Start() {
  width_ = speech_->Object()->size.x;
  if (!Flags().IsFlag(arrivedFlag, {true})) Flags().FlagOn(roomFlag, {1});  // a new player sees the room first
  ShowCards(!Flags().IsFlag(roomFlag, {1}));
  ShowBadges();
  ShowNews();
}
Task Home::OnActiveEnd() {
  SoundSystem::Manager()->PlayAdventureBgm(1);  // and in the screens beyond, until they have their own
  co_return;
}
void Home::OnActivated() {
  // From now on the player hears of new stories.
  Flags().FlagOn(arrivedFlag, {true});
  Welcome();
  StartTask(ApiCallManager::Instance()->HomeAccess([this](const auto&) { ShowBadges(); }));  // and the news follow
}
void Home::ShowBadges() {
  const Api::HomeBadge& counts = DataManager::Instance()->PlayerData.HomeBadge;
  newsBadge_->SetCount(counts.NewsCount);
  presentBadge_->SetCount(counts.PresentCount);
  missionBadge_->SetCount(counts.MissionClearCount);
}
void Home::ShowNews() {
  banners_->Refresh();
  ticker_->StartTickerAnimation();
}
void Home::OnDestroy() {
  if (const auto sounds = SoundSystem::Manager()) sounds->StopAllVoice();
}
void Home::Update() {
  const vec2 screen = room_->Parent()->Area().size;
  const float scale = std::max(screen.x / 1280, screen.y / 720);
  room_->localScale = vec3(scale);
  room_->localPosition.y = -0.1f * (720 * scale - screen.y);  // a wide screen cuts off skirts rather than hats
  PulseArcs();
}

// With each beat of the music, a wave runs outwards through the arcs of the LIVE button.
void Home::PulseArcs() {
  constexpr double beat = 60.0 / 128, first = 0.1;
  for (size_t i = 0; i < arcs_.size(); ++i) {
    const double beats =
        (SoundSystem::Manager()->ElapsedTimeBgm() - first) / beat - 0.15 * double(arcs_.size() - 1 - i);
    const float rest = beats < 0 ? 0 : std::pow(1 - float(beats - std::floor(beats)), 3.0f);
    arcs_[i]->color.a = 0.35f + 0.5f * rest;
    arcs_[i]->width = 4 + 1.5f * rest;
  }
}

// What an idol says at an occasion; nothing when she has no words for it.
static std::optional<HomeLine> LineFor(int person, HomeOccasion occasion, int face) {
  for (const MasterVoiceTable& row : MasterDataDatabase::FetchAll<MasterVoiceTable>())
    if (row.CharacterId == person && row.VoiceType == int(occasion))
      return HomeLine{face, row.VoiceFile, MessageId(row.MbVoiceWordId)};
  return std::nullopt;
}
HomeOccasion OccasionOf(int hour) {
  if (hour >= 5 && hour < 9) return HomeOccasion::Morning;
  if (hour >= 9 && hour < 17) return HomeOccasion::Day;
  if (hour >= 17 && hour < 22) return HomeOccasion::Evening;
  return HomeOccasion::Night;
}

// The idol of the favourite unit's first card greets the player, if she is here.
void Home::Welcome() {
  Ref<Member> host = members_.back();
  if (const MasterCard* card = PlayerDataUtility::GetFavoriteUnitMainCardMaster())
    for (const Ref<Member>& member : members_)
      if (member->person == card->CharacterId) host = member;
  const Ref<DataManager> session = DataManager::Instance();
  const bool isFirst = !std::exchange(session->PlayerData.isLoginVoice, true);
  const HomeOccasion occasion = OccasionOf(session->CurrentTime().ToCalendar().hour);
  if (hasCards_) return isFirst ? cards_->Greet(int(occasion)) : cards_->ActiveVoice();
  Greet(host, isFirst ? LineFor(host->person, occasion, host->usualFace) : std::nullopt);
}
void Home::Greet(const Ref<Member>& member, std::optional<HomeLine> special) {
  const auto person = std::ranges::find(said_.persons, member->person, &HomePerson::id);
  if (isHidden_ || person == said_.persons.end() || person->lines.empty()) return;
  if (speaker_ && speaker_ != member) speaker_->Look(speaker_->usualFace);
  speaker_ = member;
  person_ = &*person;
  if (!special) {
    std::vector<HomeLine> lines = person->lines;
    const Api::HomeBadge& counts = DataManager::Instance()->PlayerData.HomeBadge;
    for (const auto& [occasion, isNow] : {std::pair(HomeOccasion::Presents, counts.PresentCount > 0),
                                          {HomeOccasion::Event, EventUtility::FindCurrentEventData().EventId != 0},
                                          {HomeOccasion::Missions, counts.MissionClearCount > 0},
                                          {HomeOccasion::Friends, counts.FriendRequest > 0}})
      if (const auto line = isNow ? LineFor(member->person, occasion, member->usualFace) : std::nullopt)
        lines.insert(lines.begin(), *line);
    special = lines[nextLine_[person->id]++ % lines.size()];
  }
  line_ = special;
  Repeat();
}
void Home::Repeat() {
  saying_.Stop();
  saying_ = StartTask(Say(speaker_));
}
void Home::StopTalking() {
  saying_.Stop();
  cards_->StopTalking();
  SoundSystem::Manager()->StopAllVoice();
  if (speaker_) speaker_->Look(speaker_->usualFace);
  speech_->isTouchable = false;
  Animate(speech_, speech_->alpha, 0, 0.16f);
}
Task Home::Say(Ref<Member> member) {
  constexpr float signsASecond = 36;
  member->Look(line_->face);
  member->Hop();
  SoundSystem::Manager()->StopAllVoice();
  SoundSystem::Manager()->PlayVoice(line_->voice);
  ShowLine();
  words_->shown = 0;
  const Ref<GameObject> bubble = speech_->Object();
  tail_->localScale.x = member->isLeftOfSpeech ? 1 : -1;
  tail_->anchorMin.x = tail_->anchorMax.x = member->isLeftOfSpeech ? 0 : 1;
  tail_->localPosition.x = member->isLeftOfSpeech ? -4 : 4;
  speech_->alpha = 0;
  speech_->isTouchable = true;
  bubble->localScale = vec3(0.8f);
  Animate(speech_, speech_->alpha, 1, 0.12f);
  co_await Animate(bubble, bubble->localScale, vec3(1), 0.2f, Ease::OutBack);
  for (float signs = 0; words_->shown < words_->Count(); signs += signsASecond * Now.delta) {
    words_->shown = Floor(signs);
    co_await NextFrame();
  }
  words_->shown = -1;
  co_await Seconds(6);
  member->Look(member->usualFace);
}
void Home::ShowLine() {
  if (!line_) return;
  name_->Say(person_->name);
  plate_->color = FindColor(person_->color);
  const bool isBright = plate_->color.y > 0.6f;  // white text is unreadable on it
  name_->color = isBright ? Look::ink : kWhite;
  words_->Say(line_->words);
  // A long line widens the speech bubble on the side that is away from its speaker.
  const float wider = std::max(0.0f, words_->WantedSize().x - words_->Object()->size.x);
  const Ref<GameObject> bubble = speech_->Object();
  bubble->size.x = width_ + wider;
  bubble->localPosition = room_->localPosition + vec3(speaker_->speech, 0) * room_->localScale.x;
  bubble->localPosition.x += speaker_->isLeftOfSpeech ? wider / 2 : -wider / 2;
}

void Home::ShowTexts() {
  ShowLine();
  ShowNews();
}
void Home::ShowCards(bool isShown) {
  constexpr float seconds = 0.28f;
  StopTalking();
  hasCards_ = isShown;
  cardName_->SetActive(isShown);
  changeIcon_->sprite = BuiltIn<Sprite>(isShown ? "look/parts/icon-home" : "look/parts/icon-cards");
  const Ref<GameObject> slider = cards_->Object();
  const Ref<Group> group = slider->Get<Group>();
  appearing_.Stop();
  if (!slider->IsActive()) group->alpha = 0;
  if (isShown) {
    slider->SetActive(true);
    cards_->Refresh();
  }
  appearing_ = Animate(group, group->alpha, isShown ? 1 : 0, seconds);
  appearing_.Then([=] { slider->SetActive(isShown); });
}
void Home::Hide(bool isHidden) {
  if (std::exchange(isHidden_, isHidden) == isHidden) return;
  if (isHidden) StopTalking();
  field_->isUsable = isHidden;  // a touch anywhere shows the buttons again
  for (const Ref<Ui::Rise>& part : Object()->GetAllBelow<Ui::Rise>()) {
    if (isHidden) part->Leave();
    else part->Enter();
  }
}
}  // namespace Live
