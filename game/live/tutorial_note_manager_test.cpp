#include "game/live/tutorial_note_manager.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "testing/frames.h"

using namespace Live;
using namespace Live::InGame;

namespace {
TEST(TutorialNoteManager, NotesPlayThemselvesAgainAndAgain) {
  const Ref<TutorialNoteManager> demo = TutorialNoteManager::Instance();
  std::string told;
  Thing listener;
  demo->game.Judged.Add(&listener, [&](const Judgement& judgement) { told += NameOf(judgement.result); });
  demo->game.ActionEnded.Add(&listener, [&](const NoteBase&, TimingResultType) { told += "Done"; });
  const auto show = [&](double seconds) {
    StepSeconds(seconds);
    return std::exchange(told, "");
  };
  const struct {
    NotesType type;
    const char* round;
  } cases[] = {{NotesType::Single, "Perfect"},
               {NotesType::Long, "PerfectDone"},
               {NotesType::Trace, "PerfectDone"},
               {NotesType::Rush, "PerfectPerfectPerfectPerfect"}};
  for (const auto& [type, round] : cases) {
    demo->StartAutoPlay(type, 60);
    EXPECT_EQ(show(3.05), round);
    EXPECT_EQ(show(2.6), round);
  }
  demo->StartSpeedSample(30);
  EXPECT_EQ(show(2.7), "PerfectPerfectPerfect");
  demo->StartChainPlay();
  EXPECT_EQ(show(2.7), "PerfectPerfectPerfect");
  demo->StopAutoPlay();
  EXPECT_EQ(show(5), "");
  TutorialNoteManager::RemoveInstance();
}
}  // namespace
