// Downloads small pictures of all cards, and the large picture of a card that is tapped.
#pragma once

#include "engine/image.h"
#include "engine/text.h"
#include "game/data/session/server_host.h"
#include "game/resources/loading/resource_manager.h"

namespace Gallery {
using namespace engine;

class Downloads : public Component, public Live::ServerHost {
  FIELDS_OF(Downloads, Component, cell_, whole_, state_)

 public:
  void Start() override;
  void ShowDownload(int64_t received, int64_t total) override;
  bool ShowError(const std::string& error, bool isStorageFull, std::function<void()> retry) override;

 private:
  Task Open();
  void Add(const std::string& assetKey);
  void ShowWhole(const std::string& number);

  Ref<GameObject> cell_;  // copied for each card
  Ref<Image> whole_;
  Ref<Text> state_;  // shows progress and errors; after an error it is a button that tries again
  std::function<void()> retry_;
  VX::VX_SpriteCustom wholeCard_;
};
}  // namespace Gallery
