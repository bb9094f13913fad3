/*
 * Runs the note loop in simulated time and compares what its events tell, collected as text, with
 * the expected course. The first test covers the notes that play themselves, the second the
 * practice with its changes between showing and trying. Both remove the instance at the end, so
 * that no state is left for the next test.
 */
#include "game/live/tutorial_note_manager.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/platform/input.h"
#include "engine/platform/screen.h"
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
    // The first round starts after 0.5 s and the second at 3.1 s, so 3.05 s hold exactly one.
    // Another 2.6 s end at 5.65 s, just before the third at 5.7 s.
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

TEST(TutorialNoteManager, ThePlayerTriesUntilHeHasHitAllNotes) {
  Screen::Open({});
  const Ref<TutorialNoteManager> practice = TutorialNoteManager::Instance();
  practice->scale = 2;
  practice->centre = {100, 0};
  std::string told;
  Thing listener;
  practice->Tried.Add(&listener, [&](bool isHit) { told += isHit ? "hit " : "missed "; });
  const ChartNote hold{.type = NotesType::Long, .time = NoteConst::ScoreLoadOffsetSec, .duration = 0.8};
  // The inverse of what Update does with a touch: 160 on the screen becomes 30 among the notes.
  const vec2 place = Canvas::UnitsToPixels({100 + 2 * 30, 0});
  const auto turn = [&](double late, double held) {  // the next round, in which the finger holds the note so long
    // Steps until a round has just begun; the limit of 5 s keeps a round that never comes from
    // hanging the test.
    for (double end = Now.time + 5; practice->RoundTime() > 0.1 && Now.time < end;) World::Step();
    told += practice->IsPlayersTurn() ? "his: " : "shown: ";
    // The subtraction gives the real time at which the round began, so `late` counts from the
    // moment the hold is due.
    const double moment = Now.real + hold.time - practice->RoundTime() + late;
    Input::Put({.kind = InputEvent::Down, .finger = 1, .position = place, .moment = moment});
    Input::Put({.kind = InputEvent::Up, .finger = 1, .position = place, .moment = moment + held});
    StepSeconds(2.2);
  };
  practice->Practise(60, 0, {hold});
  turn(0, 0.8);  // the notes are shown, whatever he does
  turn(1, 0.1);  // too late
  turn(0, 0.2);  // let go too early
  turn(0, 0.8);  // after two failures they are shown again
  turn(0.03, 0.8);
  // After a hit the notes are gone, so these seconds must add nothing to the text.
  StepSeconds(5);
  EXPECT_EQ(told, "shown: his: missed his: missed shown: his: hit ");

  told.clear();
  practice->hasAutomaticPlayer = true;
  // With the automatic player even the first round counts as his turn, so a hit is told without a
  // showing before it.
  practice->Practise(60, 0, {hold});
  StepSeconds(3);
  EXPECT_EQ(told, "hit ");

  // Practise runs here inside the Tried event, while EndRound is still on the stack. The text
  // keeps the earlier hit, so two more rounds make three.
  practice->Tried.Add(practice, [&](bool) { practice->Practise(60, 0, {hold}); });  // begins anew at once
  practice->Practise(60, 0, {hold});
  StepSeconds(6);
  EXPECT_EQ(told, "hit hit hit ");
  TutorialNoteManager::RemoveInstance();
}
}  // namespace
