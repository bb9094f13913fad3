#include "game/ui/widgets/dropdown.h"

#include "engine/machine.h"

namespace VX {
REGISTER(VX_Dropdown)

void VX_Dropdown::Awake() {
  list->SetActive(false);
  option->Object()->SetActive(false);
  Clicked.Add(this, &VX_Dropdown::Open);
  curtain->Clicked.Add(this, [this] { list->SetActive(false); });
  AddOptions({});
}
void VX_Dropdown::AddOptions(const std::vector<std::string>& texts) {
  options.insert(options.end(), texts.begin(), texts.end());
  Choose(std::max(chosen_, 0));
}
void VX_Dropdown::ClearOptions() {
  options.clear();
  list->SetActive(false);
  Choose(-1);
}
void VX_Dropdown::Choose(int index) {
  chosen_ = index >= 0 && index < int(options.size()) ? index : -1;
  caption->text = chosen_ < 0 ? "" : options[size_t(chosen_)];
}

void VX_Dropdown::Open() {
  for (const Ref<GameObject>& row : std::exchange(rows_, {})) row->Destroy();
  for (int i = 0; i < int(options.size()); ++i) {
    const Ref<GameObject>& row = rows_.emplace_back(Copy(option->Object(), option->Object()->Parent()));
    row->SetActive(true);
    row->GetBelow<Text>(Search::All)->text = options[size_t(i)];
    row->Get<Button>()->Clicked.Add(this, [this, i] {
      list->SetActive(false);
      if (i == chosen_) return;
      Choose(i);
      Changed(i);
    });
  }
  list->SetActive(true);
}

// ---- actions

static Ref<VX_Dropdown> DropdownOn(const Ref<GameObject>& object) {
  const Ref<VX_Dropdown> dropdown = object ? object->Get<VX_Dropdown>() : nullptr;
  Assert(dropdown, "there is no VX_Dropdown");
  return dropdown;
}
ACTION(VXE_SdfTextUiDropdownAddOptions, Ref<GameObject> SdfTextObject_Dropdown,
       const std::vector<In<std::string>>& optionTexts) {
  std::vector<std::string> texts;
  for (const In<std::string>& text : optionTexts) texts.push_back(*text);
  if (const auto dropdown = DropdownOn(SdfTextObject_Dropdown)) dropdown->AddOptions(texts);
}
ACTION(VXE_SdfTextUiDropdownClearOptions, Ref<GameObject> SdfTextObject_Dropdown) {
  if (const auto dropdown = DropdownOn(SdfTextObject_Dropdown)) dropdown->ClearOptions();
}
// Gives the text that is chosen.
ACTION(VXE_SdfTextUiDropdownGetText, Ref<GameObject> SdfTextObject_Dropdown, std::string& text) {
  const auto dropdown = DropdownOn(SdfTextObject_Dropdown);
  text = dropdown ? dropdown->caption->text : "";
}
// Sends its event when the player has chosen another text.
STAYING_ACTION(VXE_SdfTextUiDropdownEventHandling, Ref<GameObject> SdfTextObject_Dropdown, EventName onValueChanged,
               Out<std::string> TextValue) {
  const auto dropdown = DropdownOn(SdfTextObject_Dropdown);
  if (!dropdown) return Finish();
  dropdown->Changed.Add(this, [=, this](int) {
    TextValue = dropdown->caption->text;
    Send(onValueChanged);
  });
}
}  // namespace VX
