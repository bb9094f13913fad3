#include "game/live/screens/visit.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/api/live_session.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/tables/songs.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/session/guest_access.h"
#include "game/live/data/data_sources.h"
#include "game/sound/sound_system.h"

namespace Live::InGame {
using Data = MasterDataDatabase;

// Owns all cards at their highest level, and a unit of the rarest card of each idol.
static PlayerData MakeVisitor() {
  PlayerData player;
  player.PlayerCoinInfo.TotalCoin = 100;
  std::map<int, const MasterCard*> best;
  const auto& cards = Data::FetchAll<MasterCard>();
  for (const MasterCard& card : cards) {
    player.CardList.push_back({.CardNo = int(player.CardList.size()) + 1,
                               .CardId = card.CardId,
                               .Level = MasterCardBaseUtility::FindMaxLevel(card.CardRarity),
                               .SkillLevel = MasterCardBaseUtility::GetMaxSkillLevel(card.SkillId)});
    const MasterCard*& hers = best[card.CharacterId];
    if (!hers || hers->CardRarity < card.CardRarity) hers = &card;
  }
  Api::PlayerUnit& unit = player.UnitList.emplace_back(Api::PlayerUnit{.UnitNo = 1});
  for (const auto& [character, card] : best) {
    unit.MainCardNoList.push_back(int(card - cards.data()) + 1);
    unit.CostumeIdList.push_back(card->CostumeId);
  }
  return player;
}

// The live play with the chart's song and difficulty, or one with normal difficulty.
static const MasterLivePlay* FindLikeness(const Chart& chart) {
  const MasterMusic* const music = Data::FetchOne<&MasterMusic::MusicResource>(chart.music);
  const auto* const same = Data::FetchOne<&MasterLivePlay::MusicId, &MasterLivePlay::Difficulty>(
      music ? music->MusicId : 0, int(chart.difficulty));
  return same ? same : Data::FetchOne<&MasterLivePlay::Difficulty>(int(DifficultyType::Normal));
}

// A song is named by its chart, a music video by its number.
static const MasterLivePlay* FindVideo(const std::string& number) {
  if (const auto* const live = Data::FetchOne<&MasterLivePlay::LivePlayId>(std::atoi(number.c_str()))) return live;
  std::string all;
  for (const MasterLivePlay* video : Data::FetchAll<&MasterLivePlay::Difficulty>(int(DifficultyType::MusicVideo)))
    AddToList(all, std::to_string(video->LivePlayId));
  LogError("there is no music video {0}; there are {1}", number, all);
  return nullptr;
}

static bool HasSound(const MasterMusic& music) { return SoundInfo::GetInfo("dance_" + music.MusicResource); }
static void TellSongs(const std::string& file, const std::string& wrong) {
  std::set<std::string> songs;  // some have several rows
  for (const MasterMusic& music : Data::FetchAll<MasterMusic>())
    if (HasSound(music)) songs.insert(music.MusicResource);
  std::string all;
  for (const std::string& song : songs) AddToList(all, song);
  LogError("{0}: there is no song {1}; there are {2}", file, wrong, all);
}

// With `isReady` all sounds are known.
static InGameLiveParameter ParameterOf(const std::string& song, bool isReady) {
  InGameLiveParameter parameter;
  parameter.ScoreResource = song;
  const bool isNumber = song.find_first_not_of("0123456789") == song.npos;
  const MasterLivePlay* live = isNumber ? FindVideo(song) : Data::FetchOne<&MasterLivePlay::MusicScoreResource>(song);
  const auto own = live || isNumber ? nullptr : DataSources::LoadBuiltInComplex({.scoreName = song});
  if (own && isReady && !SoundInfo::GetInfo("dance_" + own->chart.music)) {
    TellSongs(song, own->chart.music);
    return parameter;
  }
  if (own) live = FindLikeness(own->chart);
  if (!live) return parameter;

  BasicInGamePrepareData prepared;
  prepared.SetMusicDataByMasterLivePlay(*live);
  if (own) {
    prepared.ScoreResource = song;
    if (std::exchange(prepared.MusicResource, own->chart.music) != own->chart.music) prepared.MusicId = 0;
    if (own->chart.difficulty != DifficultyType::NONE) prepared.Difficulty = own->chart.difficulty;
    prepared.MusicPlayTime = 0;
  }
  prepared.SetUnitData(Player().UnitList.front().UnitNo);
  parameter.LoadPrepareData(prepared);
  if (parameter.Difficulty == DifficultyType::Tutorial) parameter.InGameType = InGameType::TutorialLive;
  return parameter;
}

void Visit::Prepare(std::string song, std::function<void(const InGameLiveParameter& live, bool isReady)> show) {
  const bool isVisitor = Player().CardList.empty();
  const auto introduce = [=] {
    PlayerData& player = Player();
    if (isVisitor) player = MakeVisitor();
    if (player.UnitList.empty())  // the server refuses an empty team, which the player reads
      player.UnitList.push_back(
          {.UnitNo = 1, .MainCardNoList = std::vector<int>(5), .CostumeIdList = std::vector<int>(5)});
    show(ParameterOf(song, false), false);
  };
  if (Data::ExistTable<MasterLivePlay>()) introduce();
  const auto open = [=, this](bool) {
    introduce();  // the tables may have come just now; the sounds follow
    const PlayerData& player = Player();
    std::vector<int> cards;
    for (const int number : player.UnitList.front().MainCardNoList)  // a place may be empty
      if (const Api::PlayerCard* card = PlayerDataUtility::FindPlayerCard(number)) cards.push_back(card->CardId);
    const auto sounds = SoundSystem::Manager();
    StartTask([=]() -> Task {
      co_await sounds->FetchTable();
      co_await sounds->CheckCardVoiceDownload(cards, [=] { show(ParameterOf(song, true), true); });
    });
  };
  if (LiveSession::HasPlayer()) open(true);  // the login has updated the device already
  else GuestAccess::BringUpToDate(this, open);
}
}  // namespace Live::InGame
