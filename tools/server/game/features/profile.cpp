// Profile, titles and the progress in the tutorial.
#include "engine/utf8.h"
#include "game/api/records/player.h"
#include "game/api/records/title.h"
#include "game/api/records/tutorial.h"
#include "tools/server/game/endpoints.h"
#include "tools/server/game/features/cards.h"
#include "tools/server/game/others.h"

namespace server {
namespace {
constexpr size_t kName = 12, kIntroduction = 60, kLines = 3;

std::u32string SignsOf(std::string_view text) {
  std::u32string signs;
  for (size_t at = 0; at < text.size();) signs += NextCharacter(text, at);
  return signs;
}
// Without signs that nobody sees, two names that look alike are the same.
bool IsSeen(const std::u32string& signs) { return std::ranges::none_of(signs, IsUnseen); }
bool IsName(const std::string& name) {
  constexpr char32_t blanks[] = U" \u00a0\u115f\u1160\u2002\u2003\u3000\u3164\uffa0";  // in the game's fonts
  const std::u32string signs = SignsOf(name);
  return signs.find_first_not_of(blanks) != signs.npos && signs.find(U'\n') == signs.npos && IsSeen(signs) &&
         signs.size() <= kName;
}

ResponsePlayerPlayData PlayData(Player& player, const RequestPlayerPlayData&) {
  return {.PlayData = PlayDataOf(player)};
}
ResponsePlayerUpdateName UpdateName(Player& player, const RequestPlayerUpdateName& request) {
  Check(SignsOf(request.Name).size() <= kName, Error::NameTooLong);
  Check(IsName(request.Name), Error::NameForbidden);
  player.info.Name = request.Name;
  return {};
}
ResponsePlayerUpdateIntro UpdateIntro(Player& player, const RequestPlayerUpdateIntro& request) {
  std::u32string signs = SignsOf(request.Introduction);
  const size_t breaks = std::erase(signs, U'\n');
  Check(signs.size() <= kIntroduction && breaks < kLines, Error::IntroductionTooLong);
  Check(IsSeen(signs), Error::IntroductionForbidden);
  player.info.Introduction = request.Introduction;
  return {};
}

// ---- titles

ResponseTitleList TitleList(Player& player, const RequestTitleList& request) {
  ResponseTitleList answer{.PlayerTitleIdList{std::in_place}};
  for (const OwnedTitle& title : player.All<OwnedTitle>())
    if (title.TitleId > request.CursorTitleId && int(answer.PlayerTitleIdList->size()) < std::min(request.Max, 100))
      answer.PlayerTitleIdList->push_back(title.TitleId);
  return answer;
}
ResponseTitleUpdate TitleUpdate(Player& player, const RequestTitleUpdate& request) {
  Check(player.Find<OwnedTitle>(request.TitleId), Error::TitleNotOwned);
  player.info.TitleId = request.TitleId;
  return {};
}

// ---- tutorial; the numbers of its steps have gaps, and an earlier step does not reset the progress

template <int step, class Request> typename EndPoint<Request>::Answer Reach(Player& player, const Request&) {
  player.state.TutorialStep = std::max(player.state.TutorialStep, step);
  return {};
}
ResponseTutorialLivePlay TutorialLivePlay(Player& player, const RequestTutorialLivePlay&) {
  return {.PlayerUnitList = player.All<PlayerUnit>().List(), .PlayerCardList = player.All<PlayerCard>().List()};
}
// The first of the cards that all players begin with evolves, which costs nothing this time.
ResponseTutorialStepEvolve StepEvolve(Player& player, const RequestTutorialStepEvolve&) {
  constexpr int step = 60;
  if (player.state.TutorialStep >= step) return {};
  player.state.TutorialStep = step;
  const auto& cards = player.All<PlayerCard>();
  const auto card =
      std::ranges::find(cards, player.game.master.Setting("player_initial_card_id1"), &PlayerCard::CardId);
  if (card != cards.end()) Evolve(player, (*card).CardNo);
  return {};
}
ResponseTutorialValidateName ValidateName(Player&, const RequestTutorialValidateName& request) {
  return {.Status = IsName(request.Name)};  // 1: the name is valid
}
ResponseTutorialStepName StepName(Player& player, const RequestTutorialStepName& request) {
  if (!IsName(request.Name)) return {.Status = 0};
  player.info.Name = request.Name;
  player.state.TutorialStep = std::max(player.state.TutorialStep, 70);
  return {.Status = 1};
}

const Endpoints endpoints(PlayData, UpdateName, UpdateIntro, TitleList, TitleUpdate, Reach<1, RequestTutorialStepStart>,
                          Reach<10, RequestTutorialStepOpeningDownload>, Reach<20, RequestTutorialStepOpeningStory>,
                          Reach<30, RequestTutorialStepLiveplaySetting>, TutorialLivePlay,
                          Reach<40, RequestTutorialStepLiveplay>, Reach<50, RequestTutorialStepEvolveStory>, StepEvolve,
                          ValidateName, StepName, Reach<100, RequestTutorialStepEnd>);
}  // namespace
}  // namespace server
