#include "game/resources/server_keys.h"

#include "game/framework/network_manager.h"
#include "game/framework/settings.h"
#include "game/resources/file_manager.h"

namespace Live {
void AskForServerKeys(Ref<Thing> owner, std::function<void(std::optional<ServerKeys>)> done) {
  const auto network = VX::VX_NetworkManager::Instance();
  const auto answer = [done](auto&, auto& response) {
    ServerKeys keys;
    const bool isGood = response.IsSuccess() && FromJson(response.getRawData(), keys, "the server's keys");
    done(isGood ? std::optional(keys) : std::nullopt);
  };
  const auto request = network->CreateRequest(VX::Settings::Get().server + "keys", owner, answer);
  // A player who already has the files can play without the server, and should not wait long for it.
  const bool hasFiles = Files::Exists(ServerFileManager::DbFilePath());
  request->autoRetry = !hasFiles;
  if (hasFiles) request->responseTimeout = 3;
  network->Send(request);
}
}  // namespace Live
