// The scout that a screen offers, with the buttons that draw. A draw asks the player whether he wants to pay, and leads
// to the staging or the result when the server has drawn. Nothing is shown that the server has not given.
#pragma once

#include "engine/button.h"
#include "engine/text.h"
#include "game/api/records/shop/gacha.h"
#include "game/data/config/item_data_simple.h"
#include "game/screens/gacha/gacha_prepare.h"
#include "game/ui/widgets/image_custom.h"

namespace Live {
class GachaInfoViewDataManager : public Component {
  FIELDS_OF(GachaInfoViewDataManager, Component)

 public:
  Event<> onLotEndEvent;  // the draw has ended, however it ended
  Event<> Updated;        // the buttons show their prices again

  const std::optional<Api::GachaSchedule>& GachaData() const { return gachaData_; }
  const std::shared_ptr<GachaPrepareProcess>& GachaPrepareProcessLogic() const { return logic_; }

  void ActivateView(const Api::GachaSchedule& gachaData, std::shared_ptr<GachaPrepareProcess> logic,
                    std::function<void()> complete = nullptr);
  // Machines below it get the event "Gacha/InfoView/Update".
  void UpdateView(std::function<void()> complete = nullptr);
  void GachaLot(GachaButtonType buttonType);  // nothing happens while a draw is under way

 private:
  Task Lot(GachaButtonType buttonType);
  Task Confirm(GachaButtonType buttonType);

  std::optional<Api::GachaSchedule> gachaData_;
  std::shared_ptr<GachaPrepareProcess> logic_;
  TaskHandle update_;
  bool isDrawing_ = false;
  bool isAgreed_ = false;  // the player wants to pay
};

// A button of the view above it. It tells its price, and hides when the scout has no such draw.
class GachaLotButton : public Component {
  FIELDS_OF(GachaLotButton, Component, kind, isAgain, name_, coin_, price_, special_)

 public:
  enum class Kind { Once, Multiple, Discount };
  Kind kind = Kind::Once;
  bool isAgain = false;  // on the result

  void Awake() override;

 private:
  void Show();
  bool IsOther(const GachaPrepareProcess& logic) const;

  Ref<Text> name_;
  Ref<VX::VX_ImageCustom> coin_;
  Ref<Text> price_;
  Ref<GameObject> special_;  // tells that one card is good in any case
  Ref<GachaInfoViewDataManager> view_;
  GachaButtonType button_ = GachaButtonType::Once;
};
NAMES(GachaLotButton::Kind, Once, Multiple, Discount)

namespace GachaUtility {
ItemDataSimple GetCostItem(const Api::GachaSchedule& gacha, GachaLotType lotType);  // one coin of the price
}  // namespace GachaUtility
}  // namespace Live
