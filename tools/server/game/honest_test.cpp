// Lives that are really played, from the unit to the server.
#include "game/api/live_session.h"
#include "game/api/records/guest.h"
#include "game/data/master/tables/songs.h"
#include "game/live/notes/in_game_master_utility.h"
#include "testing/game_client.h"
#include "testing/master_tables.h"
#include "testing/song_player.h"

namespace server {
namespace {
using namespace Live::InGame;

struct HonestLives : testing::Test {
  HonestLives() { tables.PutAll(); }

  struct Hands {
    double lateness;
    int rests = 0;   // of so many touches, one is left out; 0: none
    double end = 1;  // the share of the song after which it is over
  };
  // What the game reports after this play of the song.
  RequestLivePlayFinish Play(const MasterLivePlay& play, const InGameLiveParameter& live, int player,
                             const Hands& how) {
    const MasterMusic& music = *game.game->master.One<&MasterMusic::MusicId>(play.MusicId);
    const Song song{play.MusicScoreResource.c_str(), std::stoi(music.DanceResource), 0, live.Difficulty};
    MusicGameManager manager;
    const auto complex = Load(song);
    manager.OnGameStart({.complex = complex,
                         .notes = {.difficulty = song.difficulty, .isAutoPlay = how.lateness == 0},
                         .unit = InGameMasterUtility::GetUnitStrength(live, game.Of(player).All<PlayerCard>().List()),
                         .seed = uint64_t(play.LivePlayId)});
    auto hands = how.lateness == 0 ? std::vector<FingerMove>() : PlayByHand(complex->chart, 1, how.lateness);
    std::erase_if(hands, [&](const FingerMove& finger) { return how.rests && finger.id % how.rests == 0; });
    InGame::Play(manager, hands, (music.MusicEndTime / 1000. + 1) * how.end);
    manager.MissRest();
    RequestLivePlayFinish report = Live::LiveSession::ReportOf(manager.data, StageClearType::Clear);
    report.LivePlayId = play.LivePlayId;
    return report;
  }

  TestTables tables;
  TestGame game;
};

TEST_F(HonestLives, AreBelieved) {
  const Master& master = game.game->master;
  for (const bool isStrong : {false, true}) {
    TestClient client(game);
    client.Call(RequestHomeLogin{});
    game.Change(client.id, [&](Player& player) {
      for (const MasterLivePlay& play : master.All<MasterLivePlay>()) player.Change<PlayerLivePlay>(play.LivePlayId);
      if (!isStrong) return;
      for (int no = 1; no <= 5; ++no) {
        PlayerCard& card = player.Change<PlayerCard>(no);
        card.CardId = master.One<&MasterCard::CharacterId, &MasterCard::CardRarity>(no, 8)->CardId;
        card.Level = 60, card.SkillLevel = 10, card.LimitBreak = 4;
      }
    });
    const PlayerGuestSummary guest = client.Call(RequestGuestSummaryList{})->GuestSummaryList->front();
    for (const MasterLivePlay& play : master.All<MasterLivePlay>()) {
      const MasterMusic& song = *master.One<&MasterMusic::MusicId>(play.MusicId);
      if (play.Difficulty < 1 || play.Difficulty > 4 || song.EventId) continue;
      InGameLiveParameter live;
      live.LivePlayId = play.LivePlayId;
      live.Difficulty = DifficultyType(play.Difficulty);
      live.MusicAttribute = AttributeType(song.Attribute);
      live.UnitData.MainCardNoList = {1, 2, 3, 4, 5};
      live.GuestData = guest;
      // As good as a machine, and as bad as a beginner; then those who let notes go, in songs that end too early.
      for (const Hands& how : {Hands{0}, {.012}, {.1}, {0, 0, .6}, {.05, 3, .9}}) {
        game.Change(client.id, [](Player& player) { player.info.Stamina = 100; });
        const RequestLivePlayFinish result = Play(play, live, client.id, how);
        ASSERT_TRUE(client.Start(play.LivePlayId, guest.GuestKey)) << client.result;
        RequestLivePlayFinish better = result;
        // Who lets notes go would have had them at the best moments.
        better.Score = how.rests ? result.Score * 2 : result.Score * 3 / 2;
        EXPECT_FALSE(client.Call(better)) << ToJson(result);
        EXPECT_TRUE(client.Call(result)) << client.result << " " << ToJson(result);
      }
    }
  }
}
}  // namespace
}  // namespace server
