// Notices about new members, stories and costumes, and about the daily items of an event. A single new item is shown
// large, several items as a list.
#pragma once

#include "game/app/flow/popups/live_popup_base.h"
#include "game/app/flow/popups/popup_sequence.h"
#include "game/data/assets/image_utility.h"
#include "game/data/session/player_data.h"
#include "game/ui/lists/scroll_view.h"

namespace Live {
struct ReleasePopupData {
  std::string Text;
  ImageUtility::ImageType ImageType = ImageUtility::ImageType::NONE;
  ImageUtility::Keys ImageKeys = {};
  std::function<void()> Visit = {};  // leads to it; may be empty
};

class ReleasePopupCell : public VX::VX_ScrollViewCellBase {
  FIELDS_OF(ReleasePopupCell, VX_ScrollViewCellBase, label_, thumbnail_)

 public:
  void SetUp(const ReleasePopupData& data);

 private:
  Ref<Text> label_;
  Ref<VX::VX_ImageCustom> thumbnail_;
};
class ReleasePopupScroll : public VX::VX_ScrollViewBase<ReleasePopupCell, ReleasePopupData> {
  FIELDS_OF(ReleasePopupScroll, VX_ScrollViewBase)

  void SetTheContents(ReleasePopupCell& cell, int, const ReleasePopupData& data) override { cell.SetUp(data); }
};

class CommonReleasePopup : public LIVE_PopupBase {
  FIELDS_OF(CommonReleasePopup, LIVE_PopupBase, single_, multi_, visit_)

 public:
  enum class OptionMode { Auto, MultiOnly };  // MultiOnly uses the list also for a single item
  using LIVE_PopupBase::Open;
  void Open(std::vector<ReleasePopupData> datas, OptionMode option);

 private:
  Ref<ReleasePopupCell> single_;
  Ref<ReleasePopupScroll> multi_;
  Ref<Button> visit_;  // leads to the first one; may be missing
};

// One new member, or one new story, at a moment that the caller chooses.
namespace CheckNewMemberPopup {
Ref<CommonReleasePopup> Open(int characterId);
}
namespace CheckNewStoryPopup {
Ref<CommonReleasePopup> Open(StoryCategory category, int storyId);
}

// A notice that appears only if there are new items.
class ReleasePopupProcess : public PopupProcessBase {
  FIELDS_OF(ReleasePopupProcess, PopupProcessBase, popup)

 public:
  VX::VX_PopupObject popup;  // a template with a CommonReleasePopup
  Task Execute(PopupProcessFinishDelegate callback) override;

 protected:
  virtual std::vector<ReleasePopupData> TakeNews() = 0;  // returns each new item only once
  virtual CommonReleasePopup::OptionMode Option() const { return CommonReleasePopup::OptionMode::Auto; }
};
class CheckNewMemberPopupProcess : public ReleasePopupProcess {
  FIELDS_OF(CheckNewMemberPopupProcess, ReleasePopupProcess)
  std::vector<ReleasePopupData> TakeNews() override;
};
class CheckNewStoryPopupProcess : public ReleasePopupProcess {
  FIELDS_OF(CheckNewStoryPopupProcess, ReleasePopupProcess)
  std::vector<ReleasePopupData> TakeNews() override;
};
// The speed of notes has its place in the settings and in the lesson, so that nothing is due here.
class CheckDescriptionNoteSpeedPopupProcess : public PopupProcessBase {
  FIELDS_OF(CheckDescriptionNoteSpeedPopupProcess, PopupProcessBase)

 public:
  Task Execute(PopupProcessFinishDelegate callback) override;
};
class CheckReleaseCostumePopupProcess : public ReleasePopupProcess {
  FIELDS_OF(CheckReleaseCostumePopupProcess, ReleasePopupProcess)

 public:
  static bool HasNews();

 protected:
  std::vector<ReleasePopupData> TakeNews() override;
  CommonReleasePopup::OptionMode Option() const override { return CommonReleasePopup::OptionMode::MultiOnly; }
};
// The first answer of a day that tells of the event brings some.
class CheckEventItemsPopupProcess : public PopupProcessBase {
  FIELDS_OF(CheckEventItemsPopupProcess, PopupProcessBase)

 public:
  static bool HasNews();
  Task Execute(PopupProcessFinishDelegate callback) override;
};
}  // namespace Live
