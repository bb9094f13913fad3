#include "game/data/services/crash_report_manager.h"

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <mutex>

#include "engine/camera.h"
#include "engine/device.h"
#include "game/data/config/build_setting_info.h"
#include "game/data/config/game_const.h"
#include "game/framework/utility/time_utility.h"
#include "game/resources/live_file_utility.h"

namespace Live {
static std::string Folder() { return LIVE_FileUtility::LivePersistentDataPath() + "/crashes/"; }
static std::string PresentPath() { return Folder() + "present"; }
static std::string PicturePath() { return PresentPath() + ".png"; }
static constexpr std::string_view kInBackground = "in the background\n";

namespace {
std::mutex mutex;  // errors come from any thread
FILE* file = nullptr;
int lines = 0;
std::atomic<bool> isPictureDue = false;

void Add(std::string_view line) {
  static constexpr int most = 10'000;  // an error in every frame must not fill the disk
  const std::lock_guard lock(mutex);
  if (!file || ++lines > most) return;
  std::fprintf(file, "%.*s\n", int(line.size()), line.data());
  std::fflush(file);
}
void Listen(LogLevel level, std::string_view text) {
  PrintLog(level, text);
  if (level < LogLevel::Error) return;
  Add(text);
  isPictureDue = true;
}

// The report of the last run, if it crashed. Ending the program in the background is no crash.
void KeepLast() {
  const std::string text = Files::Exists(PresentPath()) ? Files::Read(PresentPath()).value_or("") : "";
  if (text.empty() || text.ends_with(kInBackground)) return;
  const std::string name = Folder() + std::to_string(HXBase::Utility::TimeUtility::GetUnixTime());
  Files::Move(PresentPath(), name + ".txt");
  if (Files::Exists(PicturePath())) Files::Move(PicturePath(), name + ".png");
  for (const char* ending : {".txt", ".png"}) {
    const std::vector<std::string> reports = Files::List(Folder(), ending);
    for (size_t i = 0; i + 10 < reports.size(); ++i) Files::Remove(reports[i]);
  }
}
}  // namespace

void CrashReportManager::OnInitialize() {
  KeepLast();
  Files::Remove(PicturePath());
  std::error_code ignored;  // opening the file fails, too
  std::filesystem::create_directories(Folder(), ignored);
  file = std::fopen(PresentPath().c_str(), "w");
  if (!file) return LogError("{0} cannot be written", PresentPath());
  lines = 0;
  addExtraData("AppVersion", GameConst::AppVersion);
  addExtraData("Build", BuildSettingInfo::GetBuildInformation().BuildTitle);
  addExtraData("DeviceModel", Device::Describe().model);
  logSink = Listen;
}
void CrashReportManager::OnFinalize() {
  if (logSink == Listen) logSink = nullptr;
  const std::lock_guard lock(mutex);
  if (file) std::fclose(std::exchange(file, nullptr));
  Files::Remove(PresentPath());
  Files::Remove(PicturePath());
}
// An error in every frame must not save a picture of every frame.
void CrashReportManager::Update() {
  constexpr double between = 60;
  if (Now.real < nextPicture_ || !isPictureDue.exchange(false)) return;
  nextPicture_ = Now.real + between;
  SaveScreen(PicturePath(), this, [](bool) {});
}
void CrashReportManager::OnApplicationQuit() {
  OnFinalize();
  SingletonBehaviour::OnApplicationQuit();
}

void CrashReportManager::addExtraData(std::string_view key, std::string_view value) {
  Add(Format("{0}: {1}", key, value));
}
void CrashReportManager::OnApplicationPause(bool isPaused) {
  Add(isPaused ? kInBackground.substr(0, kInBackground.size() - 1) : "in front again");
}
}  // namespace Live
