// Access to the resource server without a login, for the gallery and for a live from the command line. Derived classes
// may show the progress of downloads.
#pragma once

#include "engine/engine.h"
#include "game/framework/words.h"
#include "game/resources/resource_host.h"

namespace Live {
class ServerHost : public ResourceHost {
 public:
  ~ServerHost() override;
  std::string ResourceUrl() const override;
  std::string MasterUrl() const override;

 protected:
  // Makes this the host of all downloads. `done` receives false when the server or its file list cannot be reached.
  void Connect(Ref<Thing> asking, std::function<void(bool isThere)> done);
  // Connects, and then downloads the master data, the texts and the table of devices.
  void BringUpToDate(Ref<Component> asking, std::function<void(bool isUpToDate)> done);
};
}  // namespace Live
