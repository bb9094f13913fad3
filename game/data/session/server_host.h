// The way to the resource server for who has not logged in: the gallery, and a live from the command line. Who derives
// it shows how the downloads go.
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
  // From then on all downloads are this one's. False: there is no server, or its list of files cannot be had.
  void Connect(Ref<Thing> asking, std::function<void(bool isThere)> done);
  // That, the master data and the texts.
  void BringUpToDate(Ref<Component> asking, std::function<void(bool isUpToDate)> done);
};
}  // namespace Live
