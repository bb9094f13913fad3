// Reads the largest answer, a login with 2,000 cards, and compares that with simdjson's parsing of the same text.
#include <benchmark/benchmark.h>
#include <simdjson.h>

#include "game/api/records/home.h"

namespace Live::Api {
namespace {
const std::string& Text() {
  static const std::string text = [] {
    ResponseHomeLogin login;
    login.PlayerInfo = {.PlayerId = 81, .Name = "星の歌", .Level = 99, .Money = 1234567};
    login.PlayerCardList.emplace();
    for (int i = 1; i <= 2000; ++i)
      login.PlayerCardList->push_back({i, 10000 + i % 500, i % 80, i * 37, i % 10, i % 2, i % 5, i % 3 == 0});
    login.PlayerItemList.emplace();
    login.PlayerCharacterStoryList.emplace();
    for (int i = 1; i <= 500; ++i) {
      login.PlayerItemList->push_back({2000000 + i, i % 100});
      login.PlayerCharacterStoryList->push_back({i, i % 3});
    }
    login.PlayerCharacterFriendshipList.emplace();
    for (int i = 1; i <= 30; ++i) {
      PlayerCharacterFriendship character{i, {}};
      for (int j = 1; j <= 30; ++j) character.FriendshipList.push_back({j, i * j, j % 9, 1700000000 + i});
      login.PlayerCharacterFriendshipList->push_back(character);
    }
    return engine::ToJson(login);
  }();
  return text;
}

void SimdjsonLogin(benchmark::State& state) {
  simdjson::dom::parser parser;
  const simdjson::padded_string text(Text());
  for (auto _ : state) benchmark::DoNotOptimize(parser.parse(text).error());
  state.SetBytesProcessed(int64_t(Text().size() * state.iterations()));
}
BENCHMARK(SimdjsonLogin)->Unit(benchmark::kMicrosecond);

void RecordLogin(benchmark::State& state) {
  for (auto _ : state) {
    ResponseHomeLogin login;
    if (!engine::FromJson(Text(), login)) state.SkipWithError("it cannot be read");
    benchmark::DoNotOptimize(login.PlayerCardList->data());
  }
  state.SetBytesProcessed(int64_t(Text().size() * state.iterations()));
}
BENCHMARK(RecordLogin)->Unit(benchmark::kMicrosecond);
}  // namespace
}  // namespace Live::Api
