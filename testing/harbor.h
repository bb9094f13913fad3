// The game's server with all of its files, for tests that play the whole game in their own process.
#pragma once

#include <gtest/gtest.h>

#include "engine/assets.h"
#include "game/framework/settings.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "testing/folder.h"
#include "tools/server/game/game.h"
#include "tools/server/pages/pages.h"

namespace Live {
// A test can change its clock, and pretend that there are new files. To be made before anything asks for the server's
// address.
struct Harbor {
  Harbor() {
    const std::string served = Files::BuiltIn("") + "../served";
    VX::Settings settings;
    EXPECT_TRUE(FromJson(BuiltIn<TextFile>("settings")->text, settings));
    server::AddResources(server, served);
    game = server::AddGame(server, {.accounts = folder.path + "accounts",
                                    .master = served + "/" + ResourceManagerLogic::masterDataFileName,
                                    .payloadKey = settings.payloadKey,
                                    .headers =
                                        [this, keys = server::KeyHeaders(served)] {
                                          server::Headers headers = keys();
                                          if (hasNewFiles)
                                            for (auto& [name, value] : headers)
                                              if (name == "resourcedata-key") value = "tomorrow";
                                          return headers;
                                        },
                                    .now = [this] { return now.load(); },
                                    .seed = 1});
    server::AddPages(server, BuiltIn<TextFile>("pages")->text, game);
    server.Start();
    setenv("GOSEN_SERVER", server.Address().c_str(), 1);
  }
  std::atomic<int64_t> now = 1'796'097'600;  // the first of December 2026, noon
  std::atomic<bool> hasNewFiles = false;
  const TestFolder folder;
  server::Server server;
  std::shared_ptr<server::Game> game;
};
}  // namespace Live
