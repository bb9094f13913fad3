#include "game/resources/server_keys.h"

#include "game/framework/network_manager.h"
#include "game/framework/settings.h"

namespace Live {
void AskForServerKeys(Ref<Thing> asking, std::function<void(std::optional<ServerKeys>)> done) {
  const auto network = VX::VX_NetworkManager::Instance();
  network->Send(network->CreateRequest(VX::Settings::Get().server + "keys", asking, [done](auto&, auto& response) {
    ServerKeys keys;
    const bool isGood = response.IsSuccess() && FromJson(response.getRawData(), keys, "the server's keys");
    done(isGood ? std::optional(keys) : std::nullopt);
  }));
}
}  // namespace Live
