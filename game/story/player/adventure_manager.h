// The screen on which stories are read. Its parts find each other by their classes; this one knows what is going on.
//
//   ScriptEngine ── commands ──► characters, pictures, narration, title, window of the text ── go on ──► ScriptEngine
#pragma once

#include "game/app/flow/instant_behaviour.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
class AdventureManager : public InstantBehaviour<AdventureManager>,
                         public VX::IOnActiveBegin,
                         public VX::IOnActivated,
                         public VX::IOnDeactiveBegin {
  FIELDS_OF(AdventureManager, InstantBehaviour<AdventureManager>)

 public:
  // Only while the player reads he can go on, look back and skip.
  enum class Phase { Reading, Title, Place, Narration, Fade, Card, Ending, End };
  Phase phase = Phase::Reading;
  bool isAuto = false;
  std::string number, title, plot;  // of the episode
  std::vector<int> readTipsIdList;  // explanations that the player has opened

  static void Hold(Phase phase);  // stops the script
  static void GoOn();             // and lets it go on
  void Skip();                    // reports the story as read, and leaves it
  void Leave();

  Task OnActiveBegin() override;  // brings everything that the story needs to the device
  void OnActivated() override;
  Task OnDeactiveBegin() override;
  void OnDestroy() override;

 private:
  Task Download(std::vector<std::string> files);
  void LoadFigures(const std::vector<std::string>& assets);
  void TellFailure();
  bool isReady_ = false, isLeaving_ = false;
};

// Words with an explanation are written <TIPS:0004>word<TIPS>. Returns the text with a color for each of them, and adds
// their types to the list.
std::string ColorWords(const std::string& text, std::string_view color, std::vector<int>* types = nullptr);
}  // namespace Live
