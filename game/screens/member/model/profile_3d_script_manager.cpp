#include "game/screens/member/model/profile_3d_script_manager.h"

#include <algorithm>

#include "game/resources/loading/resource_manager.h"
#include "game/story/script/script_param.h"

namespace Live {
REGISTER(Profile3DScriptManager)

void Profile3DScriptManager::Awake() {
  ScriptHost::Awake();
  AnswerTouches(*camera_, [this](BodyTouch part, int) { OnHitAction(part); });
}
// Her script comes with her.
void Profile3DScriptManager::Update() {
  const Ref<CharacterUnit> her = viewer_->Unit();
  if (!her || !her->body || her->CharacterIndex == scriptOf_) return;  // while she changes, her place is empty
  scriptOf_ = her->CharacterIndex;
  isReady_ = false;
  VX::VX_ResourceManager::Instance()->Download(ScriptParam(ScriptType::Character, {scriptOf_}).scriptFileFullPath, this,
                                               [this](const std::string& path) { isReady_ = !path.empty(); });
}

void Profile3DScriptManager::OnHitAction(BodyTouch part) {
  if (!isReady_ || !viewer_->Unit() || IsTalk()) return;
  HomeCharacterScriptAction::Of(viewer_->Unit(), 1);
  if (viewer_->EnableFixedLook()) viewer_->ChangeFixedLook(false);  // her eyes belong to her answer
  if (part == BodyTouch::Body) bodyTouchCount_ = std::min(bodyTouchCount_ + 1, +bodyTouchLimit);
  StartTalk(part == BodyTouch::Body ? 1301 + bodyTouchCount_ : PickHeadTouch());
}

Task Profile3DScriptManager::OnDeactiveEnd() {
  for (const Ref<CharacterUnit>& unit : RenderSystem::Instance()->GetCharacterManager()->characterUnits)
    if (const auto steps = unit->Object()->Get<HomeCharacterScriptAction>()) steps->Remove();
  co_return;
}
}  // namespace Live
