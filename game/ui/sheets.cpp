#include "game/ui/sheets.h"

namespace Ui {
REGISTER(Sheets)

void Sheets::Awake() {
  for (const Ref<Image>& sheet : sheets_) places_.push_back(sheet->Object()->localPosition.y);
}
// The sheets stay transparent until the window is opaque, so that they do not shine through it.
void Sheets::ComeOut() {
  Stop();
  for (size_t i = 0; i < sheets_.size(); ++i) {
    const Ref<Image> sheet = sheets_[i];
    sheet->color.a = 0;
    const auto place = [sheet, end = places_[i]](float share) {
      sheet->color.a = 1;
      sheet->Object()->localPosition.y = end * share;
    };
    moves_.push_back(Animate(this, 0, 1, 0.24f, place, Ease::OutQuint).After(0.18f + 0.03f * float(i)));
  }
}
void Sheets::GoBack() {
  Stop();
  for (const Ref<Image>& sheet : sheets_)
    moves_.push_back(Animate(sheet, sheet->Object()->localPosition.y, 0, 0.05f, Ease::InCubic).Then([sheet] {
      sheet->color.a = 0;
    }));
}
void Sheets::Stop() {
  for (Tween& move : moves_) move.Stop();
  moves_.clear();
}
}  // namespace Ui
