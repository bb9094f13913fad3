#include "game/story/player/narration_view.h"

#include <algorithm>

#include "engine/utf8.h"
#include "game/sound/sound_system.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"
#include "game/story/script/script_manager.h"

namespace Live {
REGISTER(AdventureNarrationManager)

std::vector<std::string> NarrationRows(const std::string& text) {
  constexpr int longest = 25, shortest = 6;
  std::vector<std::string> rows(1);
  size_t comma = 0;  // behind the last one of the row
  int signs = 0, signsToComma = 0;
  bool isTag = false;
  for (size_t at = 0, begin = 0; begin < text.size(); begin = at) {
    const char32_t sign = NextCharacter(text, at);
    if (sign == '\n') {
      rows.emplace_back(), signs = 0, comma = 0;
      continue;
    }
    rows.back().append(text, begin, at - begin);
    isTag = sign == '<' || (isTag && sign != '>');
    if (isTag || sign == '>') continue;
    ++signs;
    size_t next = at;
    const char32_t following = next < text.size() ? NextCharacter(text, next) : 0;
    const bool isClosing = following == U'」' || following == U'。' || following == U'、' || following == U'…';
    if (sign == U'，' || sign == U'、') comma = rows.back().size(), signsToComma = signs;
    const bool isEnd = (sign == U'。' || sign == U'！' || sign == U'？') && signs >= shortest;
    if (!following || isClosing) continue;
    if (isEnd) {
      rows.emplace_back(), signs = 0, comma = 0;
    } else if (signs >= longest) {
      const std::string rest = comma ? rows.back().substr(comma) : "";
      if (comma) rows.back().resize(comma);
      rows.push_back(rest);
      signs = comma ? signs - signsToComma : 0;
      comma = 0;
    }
  }
  return rows;
}

void AdventureNarrationManager::Awake() {
  InstantBehaviour::Awake();
  sheet_->Object()->SetActive(false);
  for (const Ref<GameObject>& line : lines_) restingLengths_.push_back(line->size.x);
  NarrationCommand::OnExecute.Add(this, [this](const std::string& message, const std::string& voice, bool isFading) {
    Begin(message, voice, true, isFading, 1);
  });
  ContinueNarrationCommand::OnExecute.Add(
      this, [this](const std::string& message, const std::string& voice, ContinueNarrationPattern pattern) {
        using enum ContinueNarrationPattern;
        Begin(message, voice, pattern == Start, pattern == End, 0);
      });
}

void AdventureNarrationManager::Begin(const std::string& message, const std::string& voice, bool dims, bool undims,
                                      float rest) {
  AdventureManager::Hold(AdventureManager::Phase::Narration);
  if (const auto window = MessageView::Instance()) window->CloseMessageView();
  SoundSystem::Manager()->StopAllVoice();
  StartTask(Narrate(ColorWords(StoryText(message), "#9BD6E6"), voice, dims, undims, rest));
}

Task AdventureNarrationManager::Narrate(std::string text, std::string voice, bool dims, bool undims, float rest) {
  if (dims) co_await AdventureFadeView::Instance()->Dim();
  const ScriptParam& param = ScriptManager::Instance()->ScriptParam;
  if (const std::string cue = param.VoiceCue(voice); param.IsVoiceFlag && !cue.empty())
    SoundSystem::Manager()->PlayAdventureVoice(cue);
  const std::vector<std::string> rows = NarrationRows(text);
  for (auto next = rows.begin(); next != rows.end();) {
    const auto end = rows.end() - next > int(rows_.size()) ? next + int(rows_.size()) : rows.end();
    std::vector<std::string> sheet(next, end);
    next = end;
    co_await ShowSheet(std::move(sheet), rest);
  }
  if (undims) co_await AdventureFadeView::Instance()->Undim();
  AdventureManager::GoOn();
}
Task AdventureNarrationManager::ShowSheet(std::vector<std::string> rows, float rest) {
  for (size_t i = 0; i < rows_.size(); ++i) {
    rows_[i]->text = i < rows.size() ? rows[i] : "";
    Show(i, 0);
  }
  sheet_->Object()->SetActive(true);
  sheet_->alpha = 1;
  const Ref<GameObject> dots = dots_.front()->Object()->Parent();
  dots->SetActive(false);
  isTouched_ = false;
  for (size_t i = 0; i < rows_.size() && !isTouched_; ++i) co_await Write(i);
  for (size_t i = 0; i < rows_.size(); ++i) Show(i, rows_[i]->Count());

  isTouched_ = false;
  const Ref<GameObject>& last = lines_[rows.size() - 1];
  dots->localPosition = last->localPosition + vec3(last->size.x + 24, 0, 0);
  dots->SetActive(true);
  constexpr double reading = 2;
  const double since = Now.time;
  co_await Until(
      [=, this] { return isTouched_ || (AdventureManager::Instance()->isAuto && Now.time > since + reading); });
  co_await Animate(sheet_, sheet_->alpha, 0, rest, Ease::Linear);
  sheet_->Object()->SetActive(false);
}
void AdventureNarrationManager::Update() {
  constexpr double step = 0.5;
  for (size_t i = 0; i < dots_.size(); ++i) dots_[i]->color.a = size_t(Now.time / step) % dots_.size() == i ? 0.35f : 1;
}
Task AdventureNarrationManager::Write(size_t row) {
  constexpr float pace = 0.1f;  // seconds for a sign
  for (int signs = 0; signs < rows_[row]->Count() && !isTouched_; co_await Seconds(pace)) Show(row, ++signs);
}
void AdventureNarrationManager::Show(size_t row, int signs) {
  const Ref<Text>& text = rows_[row];
  text->shown = signs;
  constexpr float before = 234, behind = 40;  // of the line, beside the words
  const float share = text->Count() ? float(signs) / float(text->Count()) : 0;
  const float wanted = share > 0 ? before + text->WantedSize().x * share + behind : 0;
  lines_[row]->size.x = std::max(restingLengths_[row], wanted);
}
}  // namespace Live
