#include "engine/platform/input.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/engine.h"
#include "engine/platform/recording.h"
#include "engine/platform/screen.h"
#include "engine/platform/typing.h"
#include "testing/frames.h"

using namespace engine;

namespace {
// Makes a frame and returns its touches, like "0 Began 10 20".
std::string Frame() {
  static constexpr const char* phases[] = {"Began", "Moved", "Stationary", "Ended", "Canceled"};
  World::Step();
  std::string all;
  for (const Touch& touch : Touches())
    all += Format("{0}{1} {2} {3}", all.empty() ? "" : ", ", touch.finger, phases[touch.phase], touch.position.x);
  return all;
}

TEST(Fingers, HaveOnePhaseInEachFrame) {
  const FrameRate rate(10);
  const double start = Now.real;
  const auto put = [&](InputEvent::Kind kind, float x, double seconds, int finger = 0) {
    Input::Put({.kind = kind, .finger = finger, .position = {x, 0}, .moment = start + seconds});
  };
  put(InputEvent::Down, 1, 0.02);
  put(InputEvent::Move, 2, 0.03);
  put(InputEvent::Up, 3, 0.04);
  put(InputEvent::Down, 4, 0.05);  // the second tap in the same frame
  put(InputEvent::Down, 7, 0.06, 1);
  put(InputEvent::Move, 8, 0.35, 1);
  put(InputEvent::Move, 9, 0.36, 1);
  put(InputEvent::Cancel, 9, 0.45, 1);
  EXPECT_EQ(Frame(), "0 Began 1, 1 Began 7");
  EXPECT_NEAR(Touches()[0].before, 0.08, 1e-4);
  std::string history;
  for (const Touch& touch : TouchHistory())
    history += Format("{0}: {1} {2:F2}, ", touch.finger, touch.position.x, 0.1 - touch.before);
  EXPECT_EQ(history, "0: 1 0.02, 0: 2 0.03, 0: 3 0.04, 0: 4 0.05, 1: 7 0.06, ");
  EXPECT_EQ(Frame(), "0 Ended 3, 1 Stationary 7");
  EXPECT_TRUE(TouchHistory().empty());
  EXPECT_EQ(Frame(), "1 Stationary 7, 0 Began 4");
  EXPECT_EQ(Frame(), "1 Moved 9, 0 Stationary 4");
  EXPECT_EQ(Touches()[0].moved.x, 2);
  EXPECT_EQ(Frame(), "1 Canceled 9, 0 Stationary 4");
  put(InputEvent::Down, 5, 0.5);  // the event of lifting the finger was lost
  EXPECT_EQ(Frame(), "0 Canceled 4");
  EXPECT_EQ(Frame(), "0 Began 5");
  Input::LiftAll();
  EXPECT_EQ(Frame(), "0 Canceled 5");
  EXPECT_EQ(Frame(), "");
}

TEST(Fingers, ComeAloneWhereSeveralAreNotAllowed) {
  AllowSeveralFingers(false);
  Input::Put({.finger = 0});
  Input::Put({.finger = 1});
  EXPECT_EQ(Frame(), "0 Began 0");
  Input::Put({.kind = InputEvent::Up, .finger = 0});
  EXPECT_EQ(Frame(), "0 Ended 0");
  AllowSeveralFingers(true);
  Input::Put({.kind = InputEvent::Move, .finger = 1, .position = {5, 5}});  // this finger was rejected
  EXPECT_EQ(Frame(), "");
}

TEST(Presses, OfAHaltAreNotForTheNextScreen) {
  for (const bool isOther : {true, false, true}) {
    Input::Put({.kind = InputEvent::Down, .moment = Now.real - 0.5});
    Input::Put({.kind = InputEvent::Up, .moment = Now.real - 0.4});
    Input::Put({.kind = InputEvent::Back, .moment = Now.real - 0.3});
    if (isOther) ForgetLatePresses();
    EXPECT_EQ(Frame(), isOther ? "" : "0 Began 0");
    EXPECT_EQ(IsBackPressed(), !isOther);
    EXPECT_EQ(Frame(), isOther ? "" : "0 Ended 0");
  }
}

struct Writer : Thing, Typist {
  void OnText(std::string_view text) override { written += text; }
  void OnComposition(std::string_view text, int cursor) override { written += Format("[{0}|{1}]", text, cursor); }
  void OnKey(std::string_view key) override { written += Format("<{0}>", key); }
  std::string written;
};

TEST(Recordings, GiveTheSameFrames) {
  const std::string path = testing::TempDir() + "touches_of_test_" + std::to_string(getpid()), again = path + "_again";
  std::ofstream(path) << "# two taps\n0.25 down 0 -640 360\n0.26 up 0 -640 360\n0.5 back\nmark live\n0.1 down 2 0 0\n"
                         "0.2 composition 1 り\n0.2 text りん 凛\n0.2 text  \n0.2 key Return\n0.3 cancel 2 1.5 0\n";
  // The canvas has half the size here, with a border at the top and the bottom.
  Screen::Open({.width = 640, .height = 480});
  const FrameRate rate(10);
  const auto play = [](const std::string& from) {
    Writer writer;
    StartTyping(&writer, {});
    std::string all;
    OpenReplay(from);
    StartTouches();
    for (int i = 0; i < 15; ++i) {
      if (i == 9) MarkRecording("live");
      all += Frame() + (IsBackPressed() ? "back;" : ";");
    }
    return all + writer.written;
  };
  OpenRecording(again);
  const std::string seen = play(path);
  EXPECT_EQ(seen,
            ";;0 Began 0;0 Ended 0;back;;;;;2 Began 320;2 Stationary 320;2 Canceled 320.75;;;;[り|1]りん 凛 <Return>");
  OpenRecording("/dev/null");
  EXPECT_EQ(play(again), seen);
  EXPECT_THROW(OpenReplay(path + "_missing"), std::exception);
  std::ofstream(path) << "0.5 down 0 left\n";
  EXPECT_THROW(OpenReplay(path), std::exception);
  std::filesystem::remove(path);
  std::filesystem::remove(again);
}
}  // namespace
