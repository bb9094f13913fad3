#include "game/live/tutorial_note_manager.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/format.h"

using namespace Live;
using namespace Live::InGame;

namespace {
TEST(TutorialNoteManager, NotesPlayThemselvesAgainAndAgain) {
  const Ref<TutorialNoteManager> demo = TutorialNoteManager::Instance();
  std::string told;
  demo->notes.JudgeEnd = [&](const Judgement& judgement) {
    told += Format("{0}{1} ", NameOf(judgement.result), judgement.isCounted ? "" : " ends");
  };
  const auto show = [&](double seconds) {
    for (const double end = Now.time + seconds; Now.time < end;) World::Step();
    return std::exchange(told, "");
  };
  const struct {
    NotesType type;
    const char* round;
  } cases[] = {{NotesType::Single, "Perfect "},
               {NotesType::Long, "Perfect Perfect ends "},
               {NotesType::Trace, "Perfect Perfect ends "},
               {NotesType::Rush, "Perfect Perfect Perfect Perfect "}};
  for (const auto& [type, round] : cases) {
    demo->StartAutoPlay(type, 60);
    EXPECT_EQ(show(3.05), round);
    EXPECT_EQ(show(2.6), round);
  }
  demo->StartChainPlay();
  EXPECT_EQ(show(2.7), "Perfect Perfect Perfect ");
  demo->StartSpeedSample(30);
  show(1.5);
  demo->StopAutoPlay();
  EXPECT_EQ(show(5), "");
  TutorialNoteManager::RemoveInstance();
}
}  // namespace
