// The home screen: who is there, what she says, and what the music does to the LIVE button.
#pragma once

#include "engine/world.h"
#include "game/screens/home/member.h"
#include "game/ui/counter.h"
#include "game/ui/wipe.h"

namespace Live {
// What somebody may say, and the face that she makes.
struct HomeLine {
  int face = 2;
  std::string voice;
  std::string tw, ja;
  FIELDS(HomeLine, face, voice, tw, ja)
};
struct HomePerson {
  int id = 0;
  std::string name;  // id of the message
  vec3 color{1};
  std::vector<HomeLine> lines;
  FIELDS(HomePerson, id, name, color, lines)
};

struct HomeTexts {
  struct News {
    std::string tw, ja;
    FIELDS(News, tw, ja)
  };
  std::vector<HomePerson> persons;
  std::vector<News> news;
  FIELDS(HomeTexts, persons, news)
};

class Home : public Component {
  FIELDS_OF(Home, Component, texts_, view_, room_, members_, speech_, name_, plate_, words_, tail_, again_, news_,
            arcs_, language_, hide_, field_, live_, cards_, profiles_, settings_, wipe_)

 public:
  void Awake() override;
  void Start() override;
  void Update() override;
  void OnDestroy() override;

 private:
  void Greet(const Ref<Member>& member);
  void SayAnew();
  Task Say(Ref<Member> member);
  void FallSilent();
  void ShowWords();
  void ShowLanguage();
  Task TellNews();
  void Hide(bool isHidden);
  void AnswerTouches();
  Task OpenFlow(std::string firstScene);  // songs, cards, profiles
  Task OpenSettings();
  void Return();  // from another screen
  void Breathe();

  std::string texts_;     // persons and lines
  Ref<GameObject> view_;  // all that is seen
  Ref<GameObject> room_;  // fills the screen, whatever its shape
  std::vector<Ref<Member>> members_;
  Ref<Group> speech_;
  Ref<Text> name_, words_, news_;
  Ref<Plate> plate_;
  Ref<GameObject> tail_;
  Ref<Button> again_, language_, hide_, field_, live_, cards_, profiles_, settings_;
  Ref<Ui::Wipe> wipe_;
  std::vector<Ref<Stroke>> arcs_;

  HomeTexts said_;
  size_t newsAt_ = 0;
  std::unordered_map<int, size_t> next_;  // line of each person
  Ref<Member> speaker_;
  const HomePerson* person_ = nullptr;
  const HomeLine* line_ = nullptr;
  float width_ = 0;  // of her words, when they are few
  TaskHandle saying_;
  Ref<Scene> other_;  // in front of this screen
  bool isHidden_ = false, isAway_ = false;
};
}  // namespace Live
