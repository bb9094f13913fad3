// For texts that have no message yet: the Text itself is Chinese, and this component has its Japanese version.
#include "engine/canvas.h"
#include "game/app/flow/said.h"
#include "game/data/texts/message_manager.h"

using namespace engine;

namespace {
class InJapanese : public Component {
  FIELDS_OF(InJapanese, Component, text)

 public:
  std::string text;

  void Awake() override {
    said_ = {Object()->Get<Text>()->text, text};
    Live::MessageManager::Instance()->Changed.Add(this, &InJapanese::Show);
    Show();
  }

 private:
  void Show() { Object()->Get<Text>()->text = said_.Now(); }
  Live::Said said_;
};
REGISTER(InJapanese)
}  // namespace
