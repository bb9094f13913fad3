// What GameManager knows of the scene change that is under way, or of the last one.
#pragma once

#include <string>

namespace Live {
struct SceneChange {
  std::string OpenerSceneName;      // the scene from which the visible one was opened
  std::string PreviousSceneName;    // the scene from which it leads away
  std::string NextChangeSceneName;  // the one to which it leads
  bool IsInProcessBackKey = false;  // something reacts to the back key in this frame

  static constexpr float defaultTransitionFadeTime = 0.1f;  // seconds
  float TransitionFadeTime = defaultTransitionFadeTime;     // where a plain color covers it
  void TransitionFadeTimeReset() { TransitionFadeTime = defaultTransitionFadeTime; }
};
SceneChange& LastSceneChange();
}  // namespace Live
