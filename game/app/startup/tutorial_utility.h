// How far a new player is. The server keeps the step, and the device remembers whether the tutorial is over.
#pragma once

#include <string>
#include <vector>

namespace Live::TutorialUtility {
enum TutorialStep {
  TutorialStep_None = 0,
  TutorialStep_Start = 1,
  TutorialStep_OpeningDownload = 10,
  TutorialStep_OpeningStory = 20,
  TutorialStep_LivePlaySetting = 30,
  TutorialStep_LivePlay = 40,
  TutorialStep_EvolveStory = 50,
  TutorialStep_Evolve = 60,
  TutorialStep_Name = 70,
  TutorialStep_End = 100,
};
int Step();  // the last one that the server has told

struct Lessons {
  bool areSkipped = false;                           // the player wants none
  static constexpr int firstHint = 6, lastHint = 8;  // pictures about life, fever and skills, behind those of the notes
  std::vector<int> told;                             // those hints that the first live has given while it was played
};
// The film behind the last lesson, and the download that goes on meanwhile.
struct Movie {
  bool isFirstDownloadStart = false;  // both have begun
  bool isDrawTouchToStart = false;    // everything is there, and the player may leave the film
  bool isMovieComplete = false;
};
void EndLive();  // the first live is over: leads on

void SaveTutorialComplete();
void SaveTutorialDownloadComplete();
void SaveTutorialEndNotificationPopupComplete();
bool IsTutorialComplete();
bool IsTutorialEndNotificationPopupComplete();

void LoadRandomNameCsv();
std::string GetRandomName();  // for the button that suggests a name; loads the names if nobody has
}  // namespace Live::TutorialUtility
