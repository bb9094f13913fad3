// Who may speak for a player. The gateway opens a session for a device, whose key hides all that is said in it. Whoever
// registers gets a token, which every request shows, and a unique id with which the device asks for the next token.
//
// The file keeps hashes of these secrets; keys live in memory only, and none of them is ever logged.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/files.h"
#include "game/api/records/gateway.h"
#include "game/api/records/player.h"

namespace server {
class Game;

class Accounts {
 public:
  explicit Accounts(engine::Database& file);

  // Before there is a session.
  std::string MakeNativeToken();
  Live::Api::ResponseGatewayNativeSessionCreate OpenSession(
      const Live::Api::RequestGatewayNativeSessionCreate& request);

  struct Session {
    std::string id, key, device;      // of the device: the hash of its id
    std::vector<std::string> tokens;  // that were given out in it; hashed
  };
  Session* FindSession(const std::string& id);
  Session* FindByToken(const std::string& token);

  int PlayerOf(const Session& session);  // 0: nobody has registered on this device
  void Register(const Session& session, int player);

  // Tokens and unique ids. A token is good for a day; the last ones stay known, for the device to ask for the next.
  static constexpr int kTokenLife = 24 * 3600;
  std::string MakeToken(Session& session, int player, int64_t now);
  enum class TokenState { Unknown, Expired, Good };
  TokenState StateOf(const std::string& token, int player, int64_t now);
  std::string MakeUniqueId(int player);
  bool IsUniqueId(const std::string& uniqueId, int player);

 private:
  engine::Database& file_;
  std::deque<std::string> nativeTokens_;
  std::deque<Session> sessions_;
};
}  // namespace server
