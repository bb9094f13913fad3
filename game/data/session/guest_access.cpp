#include "game/data/session/guest_access.h"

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
void GuestAccess::Connect(Ref<Component> owner, std::function<void(bool isThere)> done) {
  // What is on the device can be had without a server, too.
  const Ref<VX::VX_ResourceManager> manager = VX::VX_ResourceManager::Instance();
  if (!manager->Logic()) manager->Initialize(Own<VX::VX_ResourceManagerLogicBase>(new ResourceManagerLogic));
  owner->StartTask([=]() -> Task {
    Answer<std::optional<ServerKeys>> answer;
    AskForServerKeys(owner, answer);
    const std::optional<ServerKeys> keys = co_await answer;
    if (!keys) co_return done(false);
    const Ref<DataManager> session = DataManager::Instance();
    session->ResourceDataKey = keys->resourceDataKey;
    session->MasterDataKey = keys->masterDataKey;
    session->MasterDataHash = keys->masterDataHash;
    Answer<VX::DownloadError> list;
    co_await ServerFileManager::Instance()->BringUpToDate(keys->resourceDataHash, list);
    done((co_await list).text.empty());
  });
}

void GuestAccess::BringUpToDate(Ref<Component> owner, std::function<void(bool isUpToDate)> done) {
  owner->StartTask([=]() -> Task {
    Answer<bool> isThere;
    Connect(owner, isThere);
    if (!co_await isThere) co_return done(false);
    Answer<VX::DownloadError> tables;
    co_await MasterDataDatabase::BringUpToDate(DataManager::Instance()->MasterDataHash, tables);
    if (!(co_await tables).text.empty()) co_return done(false);
    Answer<std::string> texts;
    const std::string key = Format("common/message/{0}/system_message.json", RegionConst::GetLanguageString());
    VX::VX_ResourceManager::Instance()->Download(key, owner, texts);
    co_await texts;
    MessageManager::Instance()->InitializeDownloadMessage();
    Answer<std::string> devices;
    VX::VX_ResourceManager::Instance()->Download(SpecInfo::assetKey, owner, devices);
    co_await devices;
    DataManager::Instance()->ApplyDanceModeSpec();
    done(true);
  });
}
}  // namespace Live
