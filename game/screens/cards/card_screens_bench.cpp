// Screens of a player with 2,000 cards and 1,000 presents, opened as in a window. Goal: no frame of the main thread
// takes longer than 100 ms, from the touch until everything is there. The times are those of the processor, so that
// other programs do not count.
#include <benchmark/benchmark.h>

#include "engine/button.h"
#include "game/data/master/tables/cards.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/saved_player.h"
#include "testing/played_game.h"
#include "testing/processor_time.h"

namespace Live {
namespace {
struct RichPlayer {
  RichPlayer() {
    PlayedGame::SetUpTestSuite();
    Screen::Open({});
    ProjectInitializer::Initialize();
    if (!PlayedGame::LogIn()) std::abort();
    PlayedGame::harbor->game->Enter([](server::Game& game) {
      server::Player& player = game.Get(SavedPlayer::PlayerId());
      for (int i = 0; i < 1000; ++i) player.Send({ItemType::Money, 1, 10 + i}, PresentReasonType::Live);
      player.Save();
    });
    std::vector<Api::PlayerCard>& own = Player().CardList;
    const auto& cards = MasterDataDatabase::FetchAll<MasterCard>();
    for (int no = 1000; own.size() < 2000; ++no)
      own.push_back({.CardNo = no, .CardId = cards[size_t(no) * 7 % cards.size()].CardId, .Level = 1 + no % 20});
  }
  static void Be() { static const RichPlayer player; }
};

double slowest = 0;  // milliseconds of the main thread in one frame
void Frame() {
  const double began = ThreadTime();
  World::Step(Now.real + Now.delta, true);
  Screen::Show();
  slowest = std::max(slowest, ThreadTime() - began);
  if (IsWorkUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
}
void Open(const char* scene) {
  GameManager::Instance()->ChangeScene(scene);
  do Frame();
  while (GameManager::Instance()->IsChanging() || IsWorkUnderWay());
  for (int i = 0; i < 30; ++i) Frame();
}

void OpenScreen(benchmark::State& state, const char* scene, const char* button = nullptr) {
  RichPlayer::Be();
  Open(scene);  // its files are loaded once
  slowest = 0;
  for (auto _ : state) {
    state.PauseTiming();
    Open("HomeScene");
    if (button) Open(scene);
    slowest = 0;
    state.ResumeTiming();
    if (!button) Open(scene);
    else World::Find(button)->GetBelow<Button>()->Clicked();
    for (int i = 0; i < 30; ++i) Frame();
    state.counters["cards"] = PlayerDataUtility::GetPlayerCardCount();
    state.counters["slowest ms"] = std::max(double(state.counters["slowest ms"]), slowest);
  }
}
BENCHMARK_CAPTURE(OpenScreen, Stamina, "StaminaScene")->Iterations(3);  // without a list, to compare
BENCHMARK_CAPTURE(OpenScreen, Cards, "CardListScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, Practice, "CardReinforceScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, Evolve, "CardEvolveScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, LimitBreak, "CardLimitBreakScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, Sell, "CardSellScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, Album, "CardAlbumScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, Presents, "PresentScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, ScoutBaseCard, "GachaSettingSelectCardScene")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, AnotherToPractice, "CardReinforceScene", "Base")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, AnotherToEvolve, "CardEvolveScene", "Before")->Iterations(3);
BENCHMARK_CAPTURE(OpenScreen, AnotherToBreak, "CardLimitBreakScene", "Base")->Iterations(3);
}  // namespace
}  // namespace Live
