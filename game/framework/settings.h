// The settings of a deployment: server addresses, and the secrets that the game shares with its servers. They are read
// from content/settings.json and never logged. The secrets there are those of the server that ./run starts; every other
// deployment needs its own.
#pragma once

#include <string>

#include "engine/fields.h"
#include "game/framework/words.h"

namespace VX {
struct Settings {
  std::string server;  // the root of all addresses; the environment variable GOSEN_SERVER overrides it
  // Addresses, absolute or relative to `server`. The review servers are for a version that the app store still reviews.
  std::string api = "api/", reviewApi = "review/api/", resource = "resource/", reviewResource = "review/resource/";
  std::string accounts = "accounts/", accountSession = "accounts/native/session", accountPages = "accounts/pages/";
  std::string supportPage = "support/", officialSite = "site/", appPage = "app/";
  std::string accountGameId;  // the game's id on the account server

  std::string archivePassword;  // opens the text archives of the resource server
  std::string payloadKey;       // encrypts calls until the session has its own key; 16 characters
  std::string supportSalt;      // the salt of the player's hash on the support page

  // Issued by the services in outside_services.h.
  int trackerAppId = 0, trackerTutorialEventId = 0;
  std::string trackerAppKey;
  std::string pushApplicationKey, pushClientKey, pushSenderId;

  static const Settings& Get();
  FIELDS(Settings, server, api, reviewApi, resource, reviewResource, accounts, accountSession, accountPages,
         supportPage, officialSite, appPage, accountGameId, archivePassword, payloadKey, supportSalt, trackerAppId,
         trackerTutorialEventId, trackerAppKey, pushApplicationKey, pushClientKey, pushSenderId)
};
}  // namespace VX
