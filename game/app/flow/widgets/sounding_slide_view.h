// A paged view that is heard when it turns.
#pragma once

#include "game/sound/sound_utility.h"
#include "game/ui/lists/slide_view.h"

namespace Live {
template <class Contents, class Data> class LIVE_SlideViewDataLayout
    : public VX::VX_SlideViewDataLayout<Contents, Data> {
  using Layout = VX::VX_SlideViewDataLayout<Contents, Data>;
  FIELDS_OF(LIVE_SlideViewDataLayout, Layout)

 protected:
  void OnSlide(VX::SlideMove move, int targetIndex) override {
    SoundUtility::PlaySe(SEConst::Scroll);
    Base::OnSlide(move, targetIndex);
  }
};
}  // namespace Live
