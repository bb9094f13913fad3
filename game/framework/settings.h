// What differs from one place to another where the game runs: addresses, and the secrets that it shares with its
// servers. They stand in content/settings.json and are never logged.
#pragma once

#include <string>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace VX {
struct Settings {
  std::string server;  // the root of all addresses; GOSEN_SERVER in the environment stands above it
  // Addresses, whole or below `server`. Those of reviews are for a program that the app's store still looks at.
  std::string api = "api/", reviewApi = "review/api/", resource = "resource/", reviewResource = "review/resource/";
  std::string accounts = "accounts/", accountSession = "accounts/native/session", accountPages = "accounts/pages/";
  std::string supportPage = "support/", officialSite = "site/", appPage = "app/";
  std::string accountGameId;  // of this game on the account server

  std::string archivePassword;  // of the texts on the resource server
  std::string payloadKey;       // of calls before the session has a key of its own; 16 signs
  std::string supportSalt;      // for the player's mark on the support page

  static const Settings& Get();
  FIELDS(Settings, server, api, reviewApi, resource, reviewResource, accounts, accountSession, accountPages,
         supportPage, officialSite, appPage, accountGameId, archivePassword, payloadKey, supportSalt)
};
}  // namespace VX
