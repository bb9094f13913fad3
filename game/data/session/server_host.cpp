#include "game/data/session/server_host.h"

#include "game/data/config/spec_info.h"
#include "game/data/master/master_data_database.h"
#include "game/data/session/data_manager.h"
#include "game/data/settings/region_const.h"
#include "game/data/texts/message_manager.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "game/resources/server_keys.h"

namespace Live {
ServerHost::~ServerHost() {
  if (resourceHost == this) resourceHost = nullptr;
}
std::string ServerHost::ResourceUrl() const { return DataManager::Instance()->ResourceUrl(); }
std::string ServerHost::MasterUrl() const { return DataManager::Instance()->MasterUrl(); }

void ServerHost::Connect(Ref<Thing> asking, std::function<void(bool isThere)> done) {
  // What is on the device can be had without a server, too.
  const Ref<VX::VX_ResourceManager> manager = VX::VX_ResourceManager::Instance();
  if (!manager->Logic()) manager->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  AskForServerKeys(asking, [this, done](const std::optional<ServerKeys>& keys) {
    if (!keys) return done(false);
    const Ref<DataManager> session = DataManager::Instance();  // made later, it would take over the downloads
    session->ResourceDataKey = keys->resourceDataKey;
    session->MasterDataKey = keys->masterDataKey;
    session->MasterDataHash = keys->masterDataHash;
    resourceHost = this;
    const Ref<ServerFileManager> list = ServerFileManager::Instance();
    list->StartTask(list->BringUpToDate(keys->resourceDataHash, done));
  });
}

void ServerHost::BringUpToDate(Ref<Component> asking, std::function<void(bool isUpToDate)> done) {
  asking->StartTask([=, this]() -> Task {
    Answer<bool> isThere;
    Connect(asking, isThere);
    if (!co_await isThere) co_return done(false);
    Answer<bool> hasTables;
    co_await MasterDataDatabase::BringUpToDate(DataManager::Instance()->MasterDataHash, hasTables);
    if (!co_await hasTables) co_return done(false);
    Answer<std::string> texts;
    const std::string key = Format("common/message/{0}/system_message.json", RegionConst::GetLanguageString());
    VX::VX_ResourceManager::Instance()->Download(key, asking, texts);
    co_await texts;
    MessageManager::Instance()->InitializeDownloadMessage();
    Answer<std::string> devices;
    VX::VX_ResourceManager::Instance()->Download(SpecInfo::assetKey, asking, devices);
    co_await devices;
    DataManager::Instance()->ApplyDanceModeSpec();
    done(true);
  });
}
}  // namespace Live
