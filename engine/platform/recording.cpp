#include "engine/platform/recording.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "engine/canvas.h"
#include "engine/log.h"

namespace engine {
namespace {
constexpr const char* kKinds[] = {"down", "move",        "up",  "cancel", "back",
                                  "text", "composition", "key", "scroll", "tools"};

struct Line {
  InputEvent event;  // its moment is relative to the last mark
  std::string mark;
};
std::vector<Line> replay;
size_t next = 0;
constexpr double kNever = 1e99;
double replayStart = kNever, recordStart = kNever;
std::ofstream record;

bool Read(const std::string& text, Line& line) {
  std::istringstream in(text);
  std::string kind;
  if (text.starts_with("mark ")) return bool(in >> kind >> line.mark);
  InputEvent& event = line.event;
  if (!(in >> event.moment >> kind) || !(event.moment >= 0)) return false;
  const auto found = std::find(std::begin(kKinds), std::end(kKinds), kind);
  if (found == std::end(kKinds)) return false;
  event.kind = InputEvent::Kind(found - kKinds);
  if (event.kind <= InputEvent::Cancel) return bool(in >> event.finger >> event.position.x >> event.position.y);
  if (event.kind == InputEvent::Scroll)
    return bool(in >> event.position.x >> event.position.y >> event.steps.x >> event.steps.y);
  if (event.kind == InputEvent::Composition && !(in >> event.cursor)) return false;
  in.ignore();  // the space before the text, which may begin with spaces of its own
  std::getline(in, event.text);
  return true;
}
}  // namespace

void OpenReplay(const std::string& path) {
  std::ifstream file(path);
  if (!file) Fail("the touches in " + path + " cannot be read");
  replay.clear();
  next = 0;
  replayStart = kNever;
  int number = 0;
  for (std::string text; std::getline(file, text);) {
    ++number;
    if (text.empty() || text[0] == '#') continue;
    if (!Read(text, replay.emplace_back())) Fail(Format("{0}:{1}: not an input event: {2}", path, number, text));
  }
}
void OpenRecording(const std::string& path) {
  record.close();
  record.open(path);
  recordStart = kNever;
  if (!record) Fail("touches cannot be recorded in " + path);
}

void StartTouches() { replayStart = recordStart = Now.time; }

void ReplayFingers() {
  for (; next < replay.size() && replay[next].mark.empty(); ++next) {
    InputEvent event = replay[next].event;
    const double late = Now.time - replayStart - event.moment;
    if (late < -1e-6) return;
    event.moment = Now.real - std::max(late, 0.0);
    event.position = Canvas::UnitsToPixels(event.position);
    Input::Put(std::move(event));
  }
}

void RecordInput(const InputEvent& event) {
  if (!record.is_open() || recordStart == kNever) return;
  record << Format("{0:0.000000} {1}", std::max(0.0, Now.time - recordStart - (Now.real - event.moment)),
                   kKinds[event.kind]);
  const vec2 place = Canvas::PixelsToUnits(event.position);
  if (event.kind <= InputEvent::Cancel) record << Format(" {0} {1:0.00} {2:0.00}", event.finger, place.x, place.y);
  if (event.kind == InputEvent::Scroll)
    record << Format(" {0:0.00} {1:0.00} {2:0.##} {3:0.##}", place.x, place.y, event.steps.x, event.steps.y);
  if (event.kind == InputEvent::Composition) record << ' ' << event.cursor;
  std::string text = event.text;
  std::ranges::replace(text, '\n', ' ');  // an event is a line
  if (!text.empty()) record << ' ' << text;
  record << std::endl;  // flushes, so that the recording survives a crash
}

void MarkRecording(std::string_view name, double ago) {
  if (record.is_open()) record << "mark " << name << std::endl;
  recordStart = Now.time - ago;
  const auto found =
      std::find_if(replay.begin() + next, replay.end(), [&](const Line& line) { return line.mark == name; });
  if (found == replay.end()) return;
  if (found != replay.begin() + next)
    Input::LiftAll();  // the program reached the mark before the recorded fingers were lifted
  next = size_t(found - replay.begin()) + 1;
  replayStart = Now.time - ago;
}
}  // namespace engine
