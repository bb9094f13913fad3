// While the next screen takes its time, the player reads a note about one of the idols: a comic, or a secret. The
// pictures are loaded in advance; without them the page stays away, and another note is tried after the change.
#pragma once

#include "game/app/flow/loading/loading_screens.h"
#include "game/ui/effects/filling_lines.h"
#include "game/ui/effects/tint.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
struct MasterMemberNote;

class SceneLoadScreen : public LoadingScreenBase {
  FIELDS_OF(SceneLoadScreen, LoadingScreenBase, field_, face_, title_, comic_, secret_, portrait_, words_, lines_)

 public:
  void Prepare(std::function<void()> done = nullptr);  // chooses the next note; `done` is called in any case
  void Leave();  // without its pictures until the next Prepare: during a live, which needs the memory
  // The player gets to know the note with a change of the scene. If that is too quick to read it, it can be read in
  // the notes of the members, and another one is chosen after the change.
  void Meet();
  void Renew();
  void SetActiveScreen(bool isActive) override;
  void Update() override;

 private:
  Ref<Ui::Tint> field_;  // in the color of her line
  Ref<VX::VX_ImageCustom> face_;
  Ref<Text> title_;
  Ref<VX::VX_ImageCustom> comic_;
  Ref<GameObject> secret_;  // stands in the place of the comic
  Ref<VX::VX_ImageCustom> portrait_;
  Ref<Text> words_;
  Ref<Ui::FillingLines> lines_;

  int noteId_ = 0;  // 0: none is chosen
  bool isReady_ = false, hasFailed_ = false, isMet_ = false;
  float share_ = 0;  // of the requests of the next screen
  Tween fade_;
};
}  // namespace Live
