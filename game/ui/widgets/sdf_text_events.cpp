// Lets the clips of an animation choose the style of texts: they call SetMaterialIndex.
#include "game/ui/widgets/sdf_text.h"

namespace Live {
class LIVE_AnimSdfTextListEvent : public Component {
  FIELDS_OF(LIVE_AnimSdfTextListEvent, Component, targetList)

 public:
  std::vector<Ref<VX::VX_SdfText>> targetList;
  void SetMaterialIndex(int index) {
    for (const Ref<VX::VX_SdfText>& text : targetList)
      if (text) text->SetMaterial(index);
  }
};
REGISTER(LIVE_AnimSdfTextListEvent, &LIVE_AnimSdfTextListEvent::SetMaterialIndex)

class LIVE_AnimSdfTextEvent : public Component {
  FIELDS_OF(LIVE_AnimSdfTextEvent, Component, target)

 public:
  Ref<VX::VX_SdfText> target;
  void SetMaterialIndex(int index) {
    if (target) target->SetMaterial(index);
  }
};
REGISTER(LIVE_AnimSdfTextEvent, &LIVE_AnimSdfTextEvent::SetMaterialIndex)
}  // namespace Live
