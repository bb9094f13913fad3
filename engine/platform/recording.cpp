#include "engine/platform/recording.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "engine/canvas.h"
#include "engine/log.h"

namespace engine {
namespace {
constexpr const char* kinds[] = {"down", "move", "up", "cancel", "back", "text", "composition", "key"};

struct Line {
  Input::Deed deed;  // its moment: seconds since the last mark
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
  Input::Deed& deed = line.deed;
  if (!(in >> deed.moment >> kind) || !(deed.moment >= 0)) return false;
  const auto found = std::find(std::begin(kinds), std::end(kinds), kind);
  if (found == std::end(kinds)) return false;
  deed.kind = Input::Deed::Kind(found - kinds);
  if (deed.kind <= Input::Deed::Cancel) return bool(in >> deed.finger >> deed.position.x >> deed.position.y);
  if (deed.kind == Input::Deed::Composition && !(in >> deed.cursor)) return false;
  std::getline(in >> std::ws, deed.text);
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
    if (!Read(text, replay.emplace_back())) Fail(Format("{0}:{1}: not a deed of a finger: {2}", path, number, text));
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
    Input::Deed deed = replay[next].deed;
    const double late = Now.time - replayStart - deed.moment;
    if (late < -1e-6) return;
    deed.moment = Now.real - std::max(late, 0.0);
    deed.position = Canvas::UnitsToPixels(deed.position);
    Input::Put(std::move(deed));
  }
}

void RecordDeed(const Input::Deed& deed) {
  if (!record.is_open() || recordStart == kNever) return;
  record << Format("{0:0.000000} {1}", std::max(0.0, Now.time - recordStart - (Now.real - deed.moment)),
                   kinds[deed.kind]);
  const vec2 place = Canvas::PixelsToUnits(deed.position);
  if (deed.kind <= Input::Deed::Cancel) record << Format(" {0} {1:0.00} {2:0.00}", deed.finger, place.x, place.y);
  if (deed.kind == Input::Deed::Composition) record << ' ' << deed.cursor;
  if (!deed.text.empty()) record << ' ' << deed.text;
  record << std::endl;  // it shall survive a crash
}

void MarkRecording(std::string_view name, double ago) {
  if (record.is_open()) record << "mark " << name << std::endl;
  recordStart = Now.time - ago;
  const auto found =
      std::find_if(replay.begin() + next, replay.end(), [&](const Line& line) { return line.mark == name; });
  if (found == replay.end()) return;
  if (found != replay.begin() + next) Input::LiftAll();  // the program is here before its fingers
  next = size_t(found - replay.begin()) + 1;
  replayStart = Now.time - ago;
}
}  // namespace engine
