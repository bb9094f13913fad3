#include "game/devtools/debug_menu.h"

#include "engine/frame.h"

namespace Live {
REGISTER(DebugMenuWindow)

namespace {
constexpr float rowHeight = 36, namesWidth = 200, margin = 10;
constexpr double refreshTime = 0.5;
constexpr Color ground{0.04f, 0.06f, 0.09f, 0.9f}, button{0.16f, 0.24f, 0.33f, 1}, chosen{0.1f, 0.45f, 0.6f, 1};
}  // namespace

Ref<GameObject> AddPlace(std::string name, const Ref<GameObject>& parent, const DebugPlace& place) {
  const Ref<GameObject> object = GameObject::Make(std::move(name), parent);
  object->anchorMin = place.min;
  object->anchorMax = place.max;
  object->size = place.to - place.from;
  object->localPosition = vec3((place.from + place.to) * 0.5f, 0);
  return object;
}
Ref<Text> AddText(const Ref<GameObject>& object, float size) {
  const Ref<Text> text = object->Add<Text>();
  text->size = size;
  return text;
}

// A column that can be scrolled.
static Ref<GameObject> AddList(std::string name, const Ref<GameObject>& parent, const DebugPlace& place) {
  const Ref<GameObject> area = AddPlace(std::move(name), parent, place);
  area->Add<Mask>();
  const Ref<ScrollArea> scrolls = area->Add<ScrollArea>();
  scrolls->color = kClear;
  const Ref<GameObject> list = AddPlace("Rows", area, {.min = {0, 1}, .max = {1, 1}});
  list->pivot = {0.5f, 1};
  const Ref<Layout> column = list->Add<Layout>();
  column->kind = Layout::Column;
  column->gap = vec2(2);
  column->fitsChildren = true;
  scrolls->content = list;
  return list;
}

void DebugMenuWindow::Start() {
  Object()->Add<Plate>()->color = ground;
  Object()->Get<Plate>()->radius = margin;
  // Touches between the rows do not reach the game.
  AddPlace("Ground", Object(), {})->Add<Widget>()->color = kClear;
  names_ = AddList("Menus", Object(), {.max = {0, 1}, .from = vec2(margin), .to = {namesWidth, -margin}});
  rows_ = AddList("Content", Object(), {.from = {namesWidth + margin, margin}, .to = vec2(-margin)});
  std::string_view category;
  for (const DebugMenu& menu : debugMenus) {
    if (std::exchange(category, menu.category) != menu.category)
      AddRow(names_, nullptr)->GetBelow<Text>()->text = Format("<color=#8fd0e8>{0}</color>", menu.category);
    const Ref<GameObject> row = AddRow(names_, [=, this, &menu] { Select(menu); });
    row->name = menu.name;
    row->GetBelow<Text>()->text = menu.name;
  }
  Select(debugMenus.front());
}

Ref<GameObject> DebugMenuWindow::AddRow(const Ref<GameObject>& list, std::function<void()> pressed) {
  const Ref<GameObject> row = AddPlace("Row", list, {.min = {0, 1}, .max = {1, 1}, .from = {0, -rowHeight}});
  if (pressed) {
    row->Add<Image>()->color = button;
    row->Add<Button>()->Clicked.Add(this, std::move(pressed));
  }
  const Ref<Text> text = AddText(AddPlace("Text", row, {.from = {margin, 0}, .to = {-margin, 0}}), 20);
  text->smallest = 10;
  return row;
}

void DebugMenuWindow::Select(const DebugMenu& menu) {
  menu_ = &menu;
  for (const Ref<GameObject>& row : names_->Children())
    if (const Ref<Image> its = row->Get<Image>()) its->color = row->name == menu.name ? chosen : button;
  rows_->localPosition.y = 0;
  Show();
}

void DebugMenuWindow::Update() {
  if (Now.time >= next_) Show();
}
void DebugMenuWindow::Show() {
  next_ = Now.time + refreshTime;
  std::vector<DebugRow> rows{{"このシーンでは無効です"}};
  if (menu_->isEnabled()) rows = menu_->rows();
  // Rows stay while their kinds are the same, so that a finger does not lose its button.
  const bool isSame = std::ranges::equal(
      rows, shown_, [](const DebugRow& a, const DebugRow& b) { return bool(a.pressed) == bool(b.pressed); });
  shown_ = std::move(rows);
  if (!isSame) {
    for (const Ref<GameObject>& row : rows_->Children()) row->DestroyNow();
    for (size_t i = 0; i < shown_.size(); ++i)
      AddRow(rows_, shown_[i].pressed ? [this, i] {
        const auto pressed = shown_[i].pressed;  // it may change the list
        pressed();
        if (Object()) Show();
      } : std::function<void()>());
  }
  const std::vector<Ref<GameObject>> children = rows_->Children();
  for (size_t i = 0; i < shown_.size(); ++i) children[i]->GetBelow<Text>()->text = shown_[i].text;
}
}  // namespace Live
