// The dialogs that offer to continue without life: the first one asks, the second one shows the price.
#pragma once

#include "engine/text.h"
#include "game/live/screens/dialogs/dialog_base.h"
#include "game/ui/digits.h"

namespace Live::InGame {
class DialogGameOver : public DialogBase {
  FIELDS_OF(DialogGameOver, DialogBase, text_, coins_, life_)

 public:
  void Fill(const InGameCore& core) override;

 private:
  Ref<Text> text_, coins_;
  Ref<Ui::Digits> life_;  // the life that the player gets back
};

class DialogContinue : public DialogBase {
  FIELDS_OF(DialogContinue, DialogBase, text_, coins_, left_, cost_)

 public:
  void Fill(const InGameCore& core) override;
  static bool IsPayable();
  static Task Pay(std::function<void(bool isPaid)> callback);

 private:
  Ref<Text> text_;
  Ref<Ui::Digits> coins_, left_;
  Ref<Text> cost_;
};
}  // namespace Live::InGame
