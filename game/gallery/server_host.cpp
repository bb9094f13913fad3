/*
 * Gets the server's keys, builds the resource and master addresses from them, and then has the
 * list of files brought up to date.
 */
#include "game/gallery/server_host.h"

#include "game/framework/settings.h"
#include "game/resources/file_manager.h"
#include "game/resources/resource_manager.h"
#include "game/resources/resource_manager_logic.h"

namespace Gallery {
ServerHost::~ServerHost() {
  // Another host may have taken the place since, and that one must stay.
  if (Live::resourceHost == this) Live::resourceHost = nullptr;
}
std::string ServerHost::ResourceUrl() const {
  return VX::Settings::Get().server + "resource/" + keys_.resourceDataKey + "/";
}
std::string ServerHost::MasterUrl() const {
  return VX::Settings::Get().server + "resource/" + keys_.masterDataKey + "/";
}

void ServerHost::Connect(Ref<Thing> asking, std::function<void(bool isThere)> done) {
  Live::AskForServerKeys(asking, [this, done](const std::optional<Live::ServerKeys>& keys) {
    if (!keys) return done(false);
    // Both addresses are built from the keys, so these are stored before the host is made known.
    keys_ = *keys;
    Live::resourceHost = this;
    const Ref<VX::VX_ResourceManager> manager = VX::VX_ResourceManager::Instance();
    if (!manager->Logic()) manager->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new Live::ResourceManagerLogic));
    const Ref<Live::ServerFileManager> list = Live::ServerFileManager::Instance();
    // From here on done is called by the update of the list; only missing keys answer it directly,
    // with false.
    list->StartTask(list->BringUpToDate(keys_.resourceDataHash, done));
  });
}
}  // namespace Gallery
