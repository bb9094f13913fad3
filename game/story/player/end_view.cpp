// The end of a story: the picture gets dark, and the five walk on. The next touch leaves.
#include "engine/canvas.h"
#include "game/story/player/adventure_fade_view.h"
#include "game/story/player/adventure_manager.h"
#include "game/story/player/message_view.h"
#include "game/story/player/read_report.h"
#include "game/story/script/script_manager.h"

namespace Live {
class AdventureEndManager : public Component {
  FIELDS_OF(AdventureEndManager, Component, sheet_, walkers_, controls_)

 public:
  void Awake() override {
    sheet_->Object()->SetActive(false);
    EndCommand::OnExecute.Add(this, [this] {
      AdventureManager::Hold(AdventureManager::Phase::Ending);
      if (const auto window = MessageView::Instance()) window->End();
      StartTask(End());
    });
  }
  void Update() override {  // they step on the beat of the music that has just been heard
    if (!sheet_->Object()->IsActive()) return;
    constexpr double beat = 60.0 / 96;
    for (size_t i = 0; i < walkers_.size(); ++i) {
      const double step = Now.time / beat + double(i) * 0.5;
      walkers_[i]->localPosition.x += 20 * Now.delta;
      walkers_[i]->localPosition.y = float(std::abs(std::sin(step * M_PI)) * 12);
    }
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
    co_await ReportReading(manager->readTipsIdList, [=] { manager->phase = AdventureManager::Phase::End; });
  }

  Ref<Group> sheet_;
  std::vector<Ref<GameObject>> walkers_, controls_;
};
REGISTER(AdventureEndManager)
}  // namespace Live
