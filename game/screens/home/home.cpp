#include "game/screens/home/home.h"

#include <algorithm>
#include <cmath>

#include "engine/assets.h"
#include "engine/program.h"
#include "game/app/flow/game_manager.h"
#include "game/app/flow/widgets/common_footer.h"
#include "game/data/texts/message_manager.h"
#include "game/sound/sound_system.h"
#include "game/ui/look.h"
#include "game/ui/rise.h"

namespace Live {
REGISTER(Home)

void Home::Awake() {
  if (!FromJson(BuiltIn<TextFile>(texts_)->text, said_, texts_)) return;
  for (const Ref<Member>& member : members_) member->Tapped.Add(this, [this, member] { Greet(member); });
  again_->Clicked.Add(this, [this] { Repeat(); });
  hide_->Clicked.Add(this, [this] { Hide(true); });
  field_->Clicked.Add(this, [this] { Hide(false); });
  const auto lead = [this](const Ref<Button>& button, const char* scene) {
    button->Clicked.Add(this, [scene] { GameManager::Instance()->ChangeScene(scene); });
  };
  lead(live_, "MusicSelectScene");
  lead(cards_, "CardListScene");
  lead(profiles_, "ProfileScene");
  lead(settings_, "SettingScene");
  menu_->Clicked.Add(this, [] { CommonFooterManager::Instance()->CommonFooter()->OnClickMenuButton(); });
  GameManager::Instance()->AddBackKeyAction(this, [this] {
    if (isHidden_) Hide(false);
    else Program::End();
  });
  AddSampleResponses();
  MessageManager::Instance()->Changed.Add(this, &Home::ShowTexts);
  ShowTexts();
}
void Home::Start() {
  width_ = speech_->Object()->size.x;
  StartTask(RotateNews());
}
Task Home::OnActiveEnd() {
  SoundSystem::Manager()->PlayAdventureBgm(1);  // and in the screens beyond, until they have their own
  co_return;
}
void Home::OnActivated() { Greet(members_.back()); }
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

void Home::Greet(const Ref<Member>& member) {
  const auto person = std::ranges::find(said_.persons, member->person, &HomePerson::id);
  if (isHidden_ || person == said_.persons.end() || person->lines.empty()) return;
  if (speaker_ && speaker_ != member) speaker_->Look(speaker_->usualFace);
  speaker_ = member;
  person_ = &*person;
  line_ = &person->lines[nextLine_[person->id]++ % person->lines.size()];
  Repeat();
}
void Home::Repeat() {
  saying_.Stop();
  saying_ = StartTask(Say(speaker_));
}
void Home::StopTalking() {
  saying_.Stop();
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
  if (!said_.news.empty()) news_->Say(said_.news[newsAt_]);
  ShowLine();
}
// The present news rolls up and out, and the next one follows it from below.
Task Home::RotateNews() {
  const Ref<GameObject> line = news_->Object();
  const vec3 place = line->localPosition;
  while (said_.news.size() > 1) {
    co_await Seconds(7);
    co_await Animate(line, line->localPosition, place + vec3(0, 30, 0), 0.2f, Ease::InCubic);
    newsAt_ = (newsAt_ + 1) % said_.news.size();
    ShowTexts();
    line->localPosition = place - vec3(0, 30, 0);
    co_await Animate(line, line->localPosition, place, 0.28f, Ease::OutQuart);
  }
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

// A button that was pressed loses its badge.
void Home::AddSampleResponses() {
  for (const Ref<Button>& button : view_->GetAllBelow<Button>(Search::All))
    for (Ref<GameObject> above = button->Object(); above && above != view_; above = above->Parent())
      if (const Ref<GameObject> badge = above->Child("Badge"))
        button->Clicked.Add(this, [badge] { Animate(badge, badge->localScale, vec3(0), 0.16f, Ease::InBack); });
}
}  // namespace Live
