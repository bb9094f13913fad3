/*
 * Keeps the open dialogs in a list and plays their way in and out. Awake enters the dialog in the
 * list, connects its buttons and starts Rise. Buttons and the back key both end in Answer, which
 * merely raises Answered, so whoever listens has to call Leave. That starts Sink, which destroys
 * the object at its end, and OnDestroy takes the dialog off the list.
 */
#include "game/ui/dialog.h"

#include "engine/engine.h"
#include "engine/tween.h"

namespace Ui {
REGISTER(Dialog)

namespace {
// In the order of opening, shared by all dialogs.
std::vector<Ref<Dialog>> shown;
constexpr float kRise = 24;
}  // namespace

Ref<Dialog> Dialog::Front() { return shown.empty() ? nullptr : shown.back(); }

void Dialog::Awake() {
  shown.push_back(this);
  if (yes_) yes_->Clicked.Add(this, [this] { Answer(true); });
  if (no_) no_->Clicked.Add(this, [this] { Answer(false); });
  StartTask(Rise());
}
void Dialog::OnDestroy() {
  std::erase_if(shown, [this](const Ref<Dialog>& dialog) { return dialog.Meant(this); });
}
void Dialog::Update() {
  // Without the question for the front one, a single press would answer every open dialog.
  if (IsBackPressed() && Front() == this) Answer(false);
  if (count_) count_->text = Format("{0}/{1}", input_->view->Count(), input_->limit);
}
void Dialog::Answer(bool yes) {
  // The dialog lives on while it sinks, and the back key could still reach it then.
  if (!isLeaving_) Answered(yes);
}
void Dialog::Leave() {
  // A second call must not start a second Sink.
  if (std::exchange(isLeaving_, true)) return;
  window_->isTouchable = false;
  StartTask(Sink());
}

// The sheets wait below until the window hides them, else they would shine through it.
Task Dialog::Rise() {
  const Ref<GameObject> window = window_->Object();
  // The final values are read before the next lines overwrite them, as the animations need them
  // for their aims.
  const float curtain = curtain_->color.a, place = window->localPosition.y;
  curtain_->color.a = window_->alpha = 0;
  window->localPosition.y = place - kRise;
  std::vector<float> places;
  for (const Ref<Image>& sheet : sheets_) {
    // The sheets start at the window's own height and later slide to the places kept here, under
    // the same index.
    places.push_back(std::exchange(sheet->Object()->localPosition.y, 0));
    sheet->color.a = 0;
  }
  Animate(curtain_, curtain_->color.a, curtain, 0.24f, Ease::Linear);
  Animate(window, window->localPosition.y, place, 0.24f, Ease::OutQuint);
  co_await Animate(window_, window_->alpha, 1, 0.06f, Ease::Linear);
  // Once the dialog leaves, no further sheet may appear, or it would come back after Sink has
  // hidden it.
  for (size_t i = 0; i < sheets_.size() && !isLeaving_; ++i) {
    sheets_[i]->color.a = 1;
    Animate(sheets_[i]->Object(), sheets_[i]->Object()->localPosition.y, places[i], 0.24f, Ease::OutQuint);
    co_await Seconds(0.03f);
  }
}
Task Dialog::Sink() {
  const Ref<GameObject> window = window_->Object();
  Animate(curtain_, curtain_->color.a, 0, 0.16f, Ease::Linear);
  Animate(window, window->localPosition.y, window->localPosition.y - kRise, 0.16f, Ease::InCubic);
  for (const Ref<Image>& sheet : sheets_)
    Animate(sheet->Object(), sheet->Object()->localPosition.y, 0, 0.08f, Ease::InCubic);
  // The sheets are back behind the window after 0.08 seconds and vanish before it fades. Both
  // halves together last the 0.16 of the curtain.
  co_await Seconds(0.08f);
  for (const Ref<Image>& sheet : sheets_) sheet->color.a = 0;
  co_await Animate(window_, window_->alpha, 0, 0.08f, Ease::Linear);
  Object()->Destroy();
}
}  // namespace Ui
