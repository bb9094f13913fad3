// Simulated players, who are guests, friends and rivals for real ones.
#include <array>

#include "game/api/records/data/lives.h"
#include "game/api/records/data/stories.h"
#include "game/api/records/data/story_state.h"
#include "game/data/master/tables/items.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/stories.h"
#include "tools/server/game/features/lives.h"
#include "tools/server/game/game.h"
#include "tools/server/game/others.h"

namespace server {
namespace {
constexpr const char* kNames[] = {"小雨", "千帆", "花音", "青空", "小春", "日和", "月見", "朝日", "波音", "海月",
                                  "星野", "風花", "小雪", "千里", "若葉", "紅葉", "白波", "夕月", "小鳥", "一葉",
                                  "春風", "真帆", "海斗", "空太", "陽太", "大地", "七海", "美波", "千夏", "小夏",
                                  "秋月", "冬馬", "鈴音", "花火", "青葉", "水色", "小舟", "遠見"};
constexpr const char* kGreetings[] = {"一起往前走吧！", "每天早上都在港口練習。", "最喜歡五線遊行！", "請多多指教。",
                                      "慢慢來，也會走到的。"};

// The strength of a neighbour at a rank: rarity and level of the cards, and skill.
struct Stage {
  int rank;
  RarityType rarity;
  int level, skillLevel, hardest;
  double skill;
};
constexpr Stage kStages[] = {{1, RarityType::N, 5, 1, 1, .35},
                             {8, RarityType::NPlus, 20, 2, 2, .4},
                             {18, RarityType::RPlus, 35, 4, 3, .45},
                             {35, RarityType::SRPlus, 45, 6, 4, .5},
                             {60, RarityType::URPlus, 55, 7, 4, .55}};
const Stage& StageOf(int rank) {
  return *std::ranges::find_if(kStages | std::views::reverse, [&](const Stage& stage) { return stage.rank <= rank; });
}

void FillUnit(Player& player, const Stage& stage) {
  const Master& master = player.game.master;
  std::vector<int> idols{1, 2, 3, 4, 5};
  std::ranges::rotate(idols, idols.begin() + player.game.Random(5));
  PlayerUnit& unit = player.Change<PlayerUnit>(1);
  for (size_t place = 0; place < idols.size(); ++place) {
    const auto cards = master.All<&MasterCard::CharacterId, &MasterCard::CardRarity>(idols[place], int(stage.rarity));
    if (cards.empty()) continue;
    player.Give({ItemType::Card, cards[size_t(player.game.Random(int(cards.size())))]->CardId, 1});
    PlayerCard& card = player.Change<PlayerCard>(player.state.LastCardNo);
    card.Level = stage.level - player.game.Random(std::max(1, stage.level / 4));
    card.SkillLevel = stage.skillLevel;
    const MasterCardExp* exp = master.One<&MasterCardExp::CardLevel>(card.Level);
    card.Exp =
        std::array{exp->ExpTableN, exp->ExpTableR, exp->ExpTableSr, exp->ExpTableUr}[(size_t(stage.rarity) - 1) / 2];
    unit.MainCardNoList[place] = card.CardNo;
    unit.CostumeIdList[place] = master.One<&MasterCard::CardId>(card.CardId)->CostumeId;
  }
}

void PlaySongs(Player& player, const Stage& stage) {
  const Master& master = player.game.master;
  RunningLive live{.Cards = player.Find<PlayerUnit>(1)->MainCardNoList};
  for (const PlayerLivePlay& known : player.All<PlayerLivePlay>().List()) {
    const auto& play = *master.One<&MasterLivePlay::LivePlayId>(known.LivePlayId);
    const auto* target = master.One<&MasterLivePlayTarget::LivePlayId>(play.LivePlayId);
    if (!target || play.Difficulty > stage.hardest || player.game.Chance(.2)) continue;
    const double skill = stage.skill * (.8 + .4 * player.game.Random(1000) / 1000);
    PlayerLivePlay& best = player.Change<PlayerLivePlay>(play.LivePlayId);
    best.MaxScore = int(double(MostPoints(player, play, live)) * skill);
    best.MaxCombo = std::min(target->ComboConditionS, int(target->ComboConditionS * skill * 1.7));
    best.StageClearCount = 1 + player.game.Random(40);
    best.NewFlag = 0;
  }
}
}  // namespace

void SettleNeighbours(Game& game) {
  if (game.HasPlayers()) return;
  int rank = 2;
  for (const char* name : kNames) {
    Player& player = game.Register();
    player.state.IsNeighbour = 1;
    player.info.Name = name;
    player.info.Introduction = kGreetings[game.Random(int(std::size(kGreetings)))];
    player.info.Level = rank;
    player.info.Exp = game.master.One<&MasterPlayerLevel::PlayerLevel>(rank)->TotalExp;
    if (rank > 10)
      for (const MasterMainStory& story : game.master.All<MasterMainStory>())
        player.Change<PlayerMainStory>(story.MainStoryId).State = StoryUtility::Read;
    player.Unlock();
    const Stage& stage = StageOf(rank);
    FillUnit(player, stage);
    PlaySongs(player, stage);
    player.Save();
    rank += 1 + rank / 16;
  }
}

int NeighbourPoints(const Player& neighbour, int eventId, double share) {
  const int luck = (neighbour.id * 31 + eventId * 17) % 100;  // neighbours play festivals with different eagerness
  return int(share * (50 + luck) * (20 + neighbour.info.Level)) * 2;
}
}  // namespace server
