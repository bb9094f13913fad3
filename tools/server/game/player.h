// One player, as an endpoint sees and changes him. What has changed is stored when the request ends well, and told to
// the game by itself (see endpoints.h).
#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/log.h"
#include "game/api/records/data/cards.h"
#include "game/api/records/data/items.h"
#include "game/api/records/data/kinds.h"
#include "game/api/records/data/players.h"
#include "game/api/records/data/presents.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/tables/cards.h"
#include "tools/server/game/errors.h"
#include "tools/server/game/master.h"
#include "tools/server/game/records.h"

namespace server {
using namespace engine;
using namespace Live;
using namespace Live::Api;
class Game;

// So many of something: what is won, bought or paid. The tables and records carry these three numbers everywhere.
struct Thing {
  Thing(ItemType type, int id, int count) : type(type), id(id), count(count) {}
  Thing(int type, int id, int count) : Thing(ItemType(type), id, count) {}
  ItemType type;
  int id;
  int count;
};

// What is known of a player beside what he sees.
struct PlayerState {
  int Player = 0;
  int TutorialStep = 0;
  int LastCardNo = 0, LastPresentNo = 0;  // that were given out
  int64_t RegisterTime = 0;
  int64_t LastLogin = 0;
  int IsNeighbour = 0;  // nobody plays him
  FIELDS(PlayerState, Player, TutorialStep, LastCardNo, LastPresentNo, RegisterTime, LastLogin, IsNeighbour)
};
struct CollectedCard {  // a card that the player has had
  int CardId = 0;
  FIELDS(CollectedCard, CardId)
};
struct OwnedTitle {
  int TitleId = 0;
  FIELDS(OwnedTitle, TitleId)
};

// What missions count, by the numbers of their tables.
enum class Deed {
  Login = 1,
  Song,  // what: the song
  Live,
  Request,
  Rank,
  Combo,
  Lesson,
  Guest,
  Costume,
  Attribute,
  Cheer,
  Formation,
  Speed,
  FullCombo,
  Evolution,
  LimitBreak,
  CardLevel,
  MainStory,
  PersonStory,
  Friend,
  Friendship,
  Words,
  Photo,
  PlayerLevel,
  FestivalSong,
  FestivalPoints,
  FestivalStory,
  Unit,
  Hard = 31,
  Expert,
};

class Player {
  std::unordered_map<std::type_index, std::unique_ptr<AnyRecords>> records_;

 public:
  Player(Game& game, int id);  // loads him; a new one is empty
  Player(const Player&) = delete;

  Game& game;
  const int id;
  // His records of one kind: player.All<PlayerCard>().Find(7), or shorter:
  template <class T> Records<T>& All() {
    std::unique_ptr<AnyRecords>& records = records_[typeid(T)];
    if (!records) Load(TableOf<T>(), *(records = std::make_unique<Records<T>>()));
    return static_cast<Records<T>&>(*records);
  }
  template <class T> const T* Find(int number) { return All<T>().Find(number); }
  template <class T> T& Change(int number) { return All<T>().Change(number); }

  PlayerInfo& info;  // these two can be changed as they are
  PlayerState& state;
  std::vector<ClearPopupInfo> clearedMissions;  // by this request

  // ---- what he has

  int Count(ItemType type, int id = 1);
  PlayerCoinInfo Stones() const;
  bool HasRoomFor(const Thing& thing);
  void Give(const Thing& thing, PresentReasonType reason = PresentReasonType::SystemGift);  // without room: sends it
  void Take(const Thing& thing, Error ifShort);  // refuses when he has fewer, and a count that is not above 0
  void TakeStones(int count);                    // the same; free ones go first
  void Collect(const MasterCard& card);          // into his album, with the dress that she wears on it
  // Into the present box.
  void Send(const Thing& thing, PresentReasonType reason, int reasonId1 = 0, int reasonId2 = 0);

  int CenterCardNo();  // of the unit that he lends to others; 0: none

  // ---- stamina and rank

  int Stamina() const;
  void AddStamina(int points);  // below 0: takes them
  void AddExp(int exp);         // each new rank fills the stamina

  // ---- what follows from it

  void Did(Deed deed, int times = 1, int what = 0);  // for missions
  void Unlock();                                     // stories and songs whose conditions are met now

  bool IsNew() const { return !state.RegisterTime; }
  bool IsChanged();
  void Save();

 private:
  void Load(const Table& table, AnyRecords& records);
  int& CountOf(ItemType type, int id);  // of all that is held as a number
  int MostOf(ItemType type, int id) const;
  void GiveCard(int cardId);
  std::string Profile() const;

  std::string savedProfile_;
};
}  // namespace server
