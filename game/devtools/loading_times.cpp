#include "game/devtools/loading_times.h"

#include <deque>

#include "engine/format.h"
#include "game/resources/loading/resource_manager.h"

namespace Live {
namespace {
constexpr size_t kept = 4;
std::deque<std::string>& lines = *new std::deque<std::string>;

class LoadingMonitor : public Component {
  FIELDS_OF(LoadingMonitor, Component)

 public:
  void Update() override {
    const bool isLoading = VX::VX_ResourceManager::Exist() && VX::VX_ResourceManager::Instance()->QueueExecutingCount();
    if (isLoading && !frames_++) since_ = Now.real;
    if (isLoading || !frames_) return;
    lines.push_back(Format("Loading took {0} frames, {1:0.00} s", std::exchange(frames_, 0), Now.real - since_));
    if (lines.size() > kept) lines.pop_front();
  }

 private:
  int frames_ = 0;
  double since_ = 0;
};
}  // namespace

void LoadingTimes::Begin(const Ref<GameObject>& tools) { tools->Add<LoadingMonitor>(); }
std::vector<std::string> LoadingTimes::Lines() { return {lines.begin(), lines.end()}; }
}  // namespace Live
