// The game's server: accounts, players and all that they do, in one SQLite file. What it answers stands in the files
// beside this one, each for one family of endpoints; endpoints.h tells how they are written.
#pragma once

#include <mutex>
#include <random>

#include "tools/server/game/accounts.h"
#include "tools/server/game/player.h"
#include "tools/server/server.h"

namespace server {
struct EndpointCall;

struct GameSetup {
  std::string accounts;              // the file
  std::string master;                // that of the tables
  std::string payloadKey;            // of calls without a session; 16 signs
  std::string news;                  // JSON
  std::string banners;               // the address below which their pictures are
  std::function<Headers()> headers;  // that every answer has besides; may be none
  std::function<int64_t()> now;      // Unix seconds; none: the machine's clock
  uint64_t seed = std::random_device()();
};

inline constexpr int64_t kZone = 8 * 3600;  // of the game's clocks, in seconds east of Greenwich

class Game {
 public:
  explicit Game(GameSetup setup);
  Answer Call(const Request& request);          // to an endpoint; any thread
  Answer CallAccounts(const Request& request);  // to the account gateway

  // ---- for endpoints, during a call

  Player* Find(int id);  // none: there is no such player
  Player& Get(int id) {
    Player* player = Find(id);
    Check(player);
    return *player;
  }
  Player& Register();
  bool HasPlayers();

  int64_t now = 0;                  // one moment for the whole call
  int64_t Day(int64_t time) const;  // which day of the game: they begin at five in the morning
  int64_t Today() const { return Day(now); }
  int64_t Monday() const { return (Today() + 3) / 7 * 7 - 3; }  // of this week; the first day of all was a Thursday
  int64_t StartOf(int64_t day) const;
  int Random(int below) { return std::uniform_int_distribution(0, below - 1)(random_); }
  bool Chance(double share) { return std::uniform_real_distribution()(random_) < share; }
  // One of these rows, each as often as its weight says.
  template <class Rows, class Weight> auto Draw(const Rows& rows, Weight weight) {
    std::vector<double> weights;
    for (const auto& row : rows) weights.push_back(double(weight(row)));
    return rows[size_t(std::discrete_distribution<>(weights.begin(), weights.end())(random_))];
  }

  const std::string& News() const { return setup_.news; }
  const std::string& Banners() const { return setup_.banners; }
  Master master;
  Database file;
  Accounts accounts;

 private:
  friend class Player;
  struct Asked;
  struct Reply;
  std::string KeyOf(const Asked& asked);
  void Run(const EndpointCall& call, const Asked& asked, Reply& reply);
  std::optional<std::string> StoredAnswer(const Asked& asked);
  void StoreAnswer(const Asked& asked, const std::string& body);
  void Begin(Player& player);
  void Prepare();
  void Forget();
  void PrepareTable(const Table& table);

  GameSetup setup_;
  std::mutex mutex_;
  std::mt19937_64 random_;
  std::unordered_map<int, std::unique_ptr<Player>> players_;
  std::set<int> used_;                 // by this call
  std::set<std::string_view> tables_;  // that are known to be there
  int fileStamp_ = 0;
};

// The endpoints below "api/", and the account gateway below "accounts/".
std::shared_ptr<Game> AddGame(Server& server, GameSetup setup);
}  // namespace server
