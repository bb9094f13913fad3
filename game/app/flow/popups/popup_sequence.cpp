#include "game/app/flow/popups/popup_sequence.h"

#include "game/ui/core_logic.h"
#include "game/ui/popup/popup_manager.h"

namespace Live {
REGISTER(BasicPopupProcess)
REGISTER(PopupSequenceManager)

Task BasicPopupProcess::Execute(PopupProcessFinishDelegate callback) {
  Answer<> closed;
  const std::function<void()> close = closed;
  const Ref<Thing> owner = &closed;
  VX::VX_UI_PopupManager::CreateOncePopup<VX::VX_UI_PopupBase>(popupObject, owner,
                                                               [=](const Ref<VX::VX_UI_PopupBase>& popup) {
                                                                 if (!popup)
                                                                   return close();  // the log and the player know it
                                                                 popup->ClosedEvent.Add(owner, close);
                                                                 popup->Open();
                                                               });
  co_await closed;
  callback(SequenceChangeState::Success);
}

Task PopupSequenceManager::Execute() {
  return VX::CoreLogic::BroadcastEventFinishWaitToTarget(Object()->Get<Machine>(), "LIVE/SceneBase/OnPopupSequence",
                                                         "Finish OnCommonPopupSequence");
}
Task PopupSequenceManager::Execute(std::vector<Ref<PopupProcessBase>> processes, std::function<void()> allComplete,
                                   std::function<void()> stopped) {
  for (const Ref<PopupProcessBase>& process : processes) {
    if (!process) continue;
    auto state = PopupProcessBase::SequenceChangeState::Success;
    co_await process->Execute([&state](auto told) { state = told; });
    if (state == PopupProcessBase::SequenceChangeState::Success) continue;
    if (stopped) stopped();
    co_return;
  }
  if (allComplete) allComplete();
}
}  // namespace Live
