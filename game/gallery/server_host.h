// The gallery's way to the resource server. Who derives it shows how the downloads go.
#pragma once

#include "engine/engine.h"
#include "game/resources/resource_host.h"
#include "game/resources/server_keys.h"

namespace Gallery {
using namespace engine;

class ServerHost : public Live::ResourceHost {
 public:
  ~ServerHost() override;
  std::string ResourceUrl() const override;
  std::string MasterUrl() const override;

 protected:
  // From then on all downloads are this one's. False: there is no server, or its list of files cannot be had.
  void Connect(Ref<Thing> asking, std::function<void(bool isThere)> done);
  const std::string& MasterDataHash() const { return keys_.masterDataHash; }  // from then on

 private:
  Live::ServerKeys keys_;
};
}  // namespace Gallery
