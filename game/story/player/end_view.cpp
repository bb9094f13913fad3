// The end of a story: the picture gets dark, and the five walk on. The next touch leaves.
#include "engine/canvas.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"
#include "game/story/player/read_report.h"
#include "game/story/script/script_manager.h"

namespace Live {
class AdventureEndManager : public Component {
  FIELDS_OF(AdventureEndManager, Component, sheet_, sign_, controls_)

 public:
  void Awake() override {
    sheet_->Object()->SetActive(false);
    EndCommand::OnExecute.Add(this, [this] {
      AdventureManager::Hold(AdventureManager::Phase::Ending);
      if (const auto window = MessageView::Instance()) window->End();
      StartTask(End());
    });
  }

 private:
  Task End() {
    const Ref<AdventureManager> manager = AdventureManager::Instance();
    co_await Seconds(2);
    co_await AdventureFadeView::Instance()->Blacken();
    for (const Ref<GameObject>& control : controls_) control->SetActive(false);
    co_await Seconds(1);
    if (ScriptManager::Instance()->ScriptParam.ToBeContinued) {
      sheet_->Object()->SetActive(true);
      sheet_->alpha = 0;
      co_await Animate(sheet_, sheet_->alpha, 1, 0.5f, Ease::Linear);
    }
    co_await ReportReading(manager->readTipsIdList, [=, this] {
      manager->phase = AdventureManager::Phase::End;
      sign_->SetActive(true);
    });
  }

  Ref<Group> sheet_;
  Ref<GameObject> sign_;  // it waits for a touch
  std::vector<Ref<GameObject>> controls_;
};
REGISTER(AdventureEndManager)
}  // namespace Live
