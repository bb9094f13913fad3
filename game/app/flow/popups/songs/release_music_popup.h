// Tells which songs, difficulties or music videos can be played now. One song is shown large, several as a list.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/data/player/music_player_data.h"
#include "game/ui/lists/scroll_view.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class ReleaseMusicCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(ReleaseMusicCell, VX_ScrollViewCellBase, jacket_, musicTitle_, attributeIcon_, difficulties_)

 public:
  void UpdateData(const MusicSelectData& song);

 private:
  Ref<VX::VX_ImageCustom> jacket_;
  Ref<Text> musicTitle_;
  Ref<Image> attributeIcon_;
  std::vector<Ref<GameObject>> difficulties_;  // from Easy to Expert, and the music video; each has a text
};
class ReleaseMusicScroll : public VX::VX_ScrollViewBase<ReleaseMusicCell, MusicSelectData> {
  FIELDS_OF(ReleaseMusicScroll, VX_ScrollViewBase)

  void SetTheContents(ReleaseMusicCell& cell, int, const MusicSelectData& song) override { cell.UpdateData(song); }
};

class ReleaseMusicPopup : public LIVE_PopupBase {
  FIELDS_OF(ReleaseMusicPopup, LIVE_PopupBase, singleCell_, multipleCells_, heading_)

 public:
  enum class ReleaseType { Music, Difficulty, Mv };
  using LIVE_PopupBase::Open;
  void Open(std::vector<MusicSelectData> releasedList);  // only with the difficulties that are new
  static ReleaseType TypeOf(const std::vector<MusicSelectData>& releasedList);

 private:
  Ref<ReleaseMusicCell> singleCell_;
  Ref<ReleaseMusicScroll> multipleCells_;
  Ref<Text> heading_;
  float singleHeight_ = 0;  // as in the template
  float headingY_ = 126;    // from the upper edge
};
}  // namespace Live
