#include "game/live/screens/live_report.h"

#include <cstdio>

#include "engine/program.h"
#include "game/data/services/crash_report_manager.h"
#include "game/live/live_run.h"

namespace Live::InGame {
REGISTER(LiveReport)

static constexpr std::pair<const char*, TimingResultType> kResults[] = {{"perfect", TimingResultType::Perfect},
                                                                        {"great", TimingResultType::Great},
                                                                        {"good", TimingResultType::Good},
                                                                        {"bad", TimingResultType::Bad},
                                                                        {"miss", TimingResultType::Miss}};

void LiveReport::Follow(Ref<InGameCore> core) {
  core_ = core;
  if (!liveRun.isReported) return;
  core->musicGame.Judged.Add(this, [this](const Judgement& judgement) {
    if (judgement.isCounted)
      outcomes_.push_back({judgement.note.Entry().time, NameOf(judgement.result), judgement.late});
  });
}

void LiveReport::Begin() {
  outcomes_.clear();
  constexpr std::string_view types[] = {"Live", "MV", "TestLive", "TutorialLive"};
  const auto report = CrashReportManager::Instance();
  report->addExtraData("InGameMode", types[size_t(core_->game.inGameType)]);
  const InGameLiveParameter& live = Session<InGameLiveParameter>();
  report->addExtraData("MusicId", Format("{0}", live.MusicId));
  report->addExtraData("Difficulty", NameOf(live.Difficulty));
  report->addExtraData("DanceModeSpec", NameOf(InGameCore::GetDanceModeSpec()));
}

void LiveReport::Print() const {
  if (liveRun.isReported) return;
  const InGameData& data = core_->musicGame.data;
  std::string line = Format("score {0}, combo {1}", data.Score, data.MaxComboCount);
  for (const auto& [name, result] : kResults) line += Format(", {0} {1}", name, data.GetTimingResultCounts(result));
  std::puts(line.c_str());
}

void LiveReport::OnApplicationQuit() {
  if (!liveRun.isReported) return;
  const InGameData& data = core_->musicGame.data;
  Program::Report("score", data.Score);
  Program::Report("maxCombo", data.MaxComboCount);
  for (const auto& [name, result] : kResults) Program::Report(name, data.GetTimingResultCounts(result));
  Program::Report("life", data.Hp);
  Program::Report("notes", outcomes_);
}
}  // namespace Live::InGame
