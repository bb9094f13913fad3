#include "game/devtools/debug_overlay.h"

#include <algorithm>

#include "engine/developer.h"
#include "engine/frame.h"
#include "engine/world.h"
#include "game/devtools/loading_times.h"
#include "game/devtools/log_keeper.h"
#include "game/devtools/memory_profiler.h"
#include "game/sound/sound_system.h"
#include "game/ui/scene/camera_depth.h"

namespace Live {
REGISTER(PerformanceMeter)
REGISTER(DebugOverlay)
REGISTER(DebugOnErrorCallBack)

namespace {
constexpr float height = 28, meterWidth = 240;
constexpr double refreshTime = 0.25;
Ref<DebugOverlay> overlay;
}  // namespace

void PerformanceMeter::Update() {
  const bool isDrawn = std::exchange(pictures_, LastCosts.pictures) != LastCosts.pictures;
  bars_[next_] = {LastCosts.worldSeconds, isDrawn ? LastCosts.drawingSeconds : 0};
  next_ = (next_ + 1) % bars_.size();
  Rebuild();
}
void PerformanceMeter::Build(Shape& shape) {
  const Rect area = Object()->Area();
  const vec2 unit(area.size.x / float(bars_.size()), area.size.y / 2);  // half of the height is the time of a frame
  const auto scaled = [&](float seconds) { return std::min(seconds * float(Now.rate), 1.0f) * unit.y; };
  shape.Use(nullptr);
  for (size_t i = 0; i < bars_.size(); ++i) {
    const Bar& bar = bars_[(next_ + i) % bars_.size()];
    const vec2 at = area.min + vec2(unit.x * float(i), 0);
    shape.AddRect({at, {unit.x - 1, scaled(bar.world)}}, {}, {0.5f, 1, 0.5f, 1});
    shape.AddRect({at + vec2(0, scaled(bar.world)), {unit.x - 1, scaled(bar.drawing)}}, {}, {1, 0.75f, 0.5f, 1});
  }
  shape.AddRect({area.min + vec2(0, unit.y), {area.size.x, 1}}, {}, {1, 1, 1, 0.6f});
}

void DebugOverlay::Switch() {
  if (overlay) overlay->Object()->Destroy();
  else Open();
}
void DebugOverlay::Open() {
  if (overlay) return;
  const Ref<GameObject> object = GameObject::Make("Developer tools");
  object->KeepBeyondScenes();
  overlay = object->Add<DebugOverlay>();
}

void DebugOverlay::Start() {
  const Ref<Camera> camera = Object()->Add<Camera>();
  camera->depth = float(VX::CameraDepthManager::GetDepth(VX::CameraDepth::SystemDebug));
  camera->clear = Camera::Nothing;
  camera->layers = {"Debug"};
  canvas_ = GameObject::Make("Canvas", Object());
  canvas_->layer = LayerOf("Debug");
  canvas_->Add<Canvas>()->camera = camera;

  const Ref<GameObject> line = AddPlace("Line", canvas_, {.min = {0, 1}, .from = {0, -height}});
  line->Add<Image>()->color = {0, 0, 0, 0.7f};
  line->Add<Button>()->Clicked.Add(this, &DebugOverlay::SwitchMenu);
  AddPlace("Meter", line, {.min = {1, 0}, .from = {-meterWidth, 0}})->Add<PerformanceMeter>();
  text_ = AddText(AddPlace("Figures", line, {.from = {8, 0}, .to = {-meterWidth - 8, 0}}), 17);
  text_->smallest = 10;
  since_ = Now.real;
  pictures_ = LastCosts.pictures;
  LoadingTimes::Begin(Object());
}

Task DebugOverlay::ShowMenu(std::string name) {
  Open();
  co_await Until([] { return !overlay || overlay->canvas_; });
  if (overlay && !overlay->menu_) overlay->SwitchMenu();
  co_await NextFrame();
  const auto menu = std::ranges::find(debugMenus, name, &DebugMenu::name);
  if (const auto window = World::Find<DebugMenuWindow>(); window && menu != debugMenus.end()) window->Select(*menu);
}
void DebugOverlay::SwitchMenu() {
  if (menu_) return menu_->Destroy();
  menu_ = AddPlace("Menu", canvas_, {.from = vec2(10), .to = {-10, -height - 10}});
  menu_->Add<DebugMenuWindow>();
}

void DebugOverlay::Update() {
  if (Now.real >= since_ + 1) {
    picturesPerSecond_ = float(double(LastCosts.pictures - pictures_) / (Now.real - since_));
    pictures_ = LastCosts.pictures;
    since_ = Now.real;
  }
  if (Now.real >= next_) ShowFigures();
}
void DebugOverlay::ShowFigures() {
  next_ = Now.real + refreshTime;
  const Ref<LiveSoundManager> sounds = SoundSystem::Exist() ? SoundSystem::Manager() : nullptr;
  const vec2 screen = ScreenSize();
  text_->text = Format("FPS:{0:0.00}  {1:0.0}+{2:0.0}ms  Draw:{3}  Memory:{4}MB  BGM:{5:000.0}", picturesPerSecond_,
                       LastCosts.worldSeconds * 1000, LastCosts.drawingSeconds * 1000, LastCosts.drawCalls,
                       MemoryProfiler::GetUsePhysicsMemSize(), sounds ? sounds->ElapsedTimeBgm() : 0) +
                Format("  <color=#ff7f7f>E:{0}</color>,<color=#ffff7f>W:{1}</color>  W-H:{2:0}-{3:0}",
                       LogKeeper::Errors(), LogKeeper::Warnings(), screen.x, screen.y);
}

void DebugOnErrorCallBack::Switch() {
  enable = !enable;
  if (World::Find<DebugOnErrorCallBack>()) return;
  const Ref<GameObject> object = GameObject::Make("Watch for errors");
  object->KeepBeyondScenes();
  object->Add<DebugOnErrorCallBack>();
}
void DebugOnErrorCallBack::Awake() { errors_ = LogKeeper::Errors(); }
void DebugOnErrorCallBack::Update() {
  const int before = std::exchange(errors_, LogKeeper::Errors());
  if (before < errors_ && enable) StartTask(DebugOverlay::ShowMenu("Log"));
}
}  // namespace Live
