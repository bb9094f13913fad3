// The home screen: three members who talk to the player, news, and buttons to all other screens.
#pragma once

#include "engine/canvas.h"
#include "engine/world.h"
#include "game/screens/home/member.h"
#include "game/ui/scene/scene_base.h"

namespace Live {
// A line that a member says, and the face that goes with it.
struct HomeLine {
  int face = 2;
  std::string voice;
  MessageId words;
  FIELDS(HomeLine, face, voice, words)
};
struct HomePerson {
  int id = 0;
  MessageId name;
  std::string color;
  std::vector<HomeLine> lines;
  FIELDS(HomePerson, id, name, color, lines)
};

struct HomeTexts {
  std::vector<HomePerson> persons;
  std::vector<MessageId> news;
  FIELDS(HomeTexts, persons, news)
};

class Home : public Component, public VX::IOnActiveEnd, public VX::IOnActivated {
  FIELDS_OF(Home, Component, texts_, view_, room_, members_, speech_, name_, plate_, words_, tail_, again_, news_,
            arcs_, menu_, hide_, field_, live_, cards_, profiles_, settings_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveEnd() override;
  void OnActivated() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void Greet(const Ref<Member>& member);
  void Repeat();
  Task Say(Ref<Member> member);
  void StopTalking();
  void ShowLine();
  void ShowTexts();
  Task RotateNews();
  void Hide(bool isHidden);
  void AddSampleResponses();
  void PulseArcs();

  std::string texts_;  // name of the file with persons, lines and news
  Ref<GameObject> view_;
  Ref<GameObject> room_;  // scaled until it fills the screen
  std::vector<Ref<Member>> members_;
  Ref<Group> speech_;
  Ref<Text> name_, words_, news_;
  Ref<Plate> plate_;
  Ref<GameObject> tail_;
  Ref<Button> again_, menu_, hide_, field_, live_, cards_, profiles_, settings_;
  std::vector<Ref<Stroke>> arcs_;

  HomeTexts said_;
  size_t newsAt_ = 0;
  std::unordered_map<int, size_t> nextLine_;  // index of it, by person
  Ref<Member> speaker_;
  const HomePerson* person_ = nullptr;
  const HomeLine* line_ = nullptr;
  float width_ = 0;  // of the speech bubble with a short line
  TaskHandle saying_;
  bool isHidden_ = false;
};
}  // namespace Live
