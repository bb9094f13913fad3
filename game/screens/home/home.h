// The home screen: three members who talk to the player, news, and buttons to all other screens.
#pragma once

#include "engine/canvas.h"
#include "engine/world.h"
#include "game/app/flow/widgets/count_badge.h"
#include "game/screens/home/banners.h"
#include "game/screens/home/card_slider.h"
#include "game/screens/home/member.h"
#include "game/screens/home/ticker.h"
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
  FIELDS(HomeTexts, persons)
};

// What she can speak about besides her usual lines, as the table of voices numbers it.
enum class HomeOccasion { Presents = 1, Event, Missions, Friends, Morning, Day, Evening, Night };
HomeOccasion OccasionOf(int hour);

class Home : public Component, public VX::IOnActiveEnd, public VX::IOnActivated {
  FIELDS_OF(Home, Component, texts_, view_, room_, members_, speech_, name_, plate_, words_, tail_, again_, arcs_,
            menu_, stories_, hide_, field_, change_, changeIcon_, cards_, cardName_, banners_, ticker_, newsBadge_,
            presentBadge_, missionBadge_)

 public:
  void Awake() override;
  void Start() override;
  Task OnActiveEnd() override;
  void OnActivated() override;
  void Update() override;
  void OnDestroy() override;
  void ShowNews();  // the session has new banners and news

 private:
  void Greet(const Ref<Member>& member, std::optional<HomeLine> special = std::nullopt);
  void Repeat();
  Task Say(Ref<Member> member);
  void StopTalking();
  void ShowLine();
  void ShowTexts();
  void Welcome();
  void ShowBadges();
  void Hide(bool isHidden);
  void ShowCards(bool isShown);  // in the place of the room
  void PulseArcs();

  std::string texts_;  // name of the file with persons, lines and news
  Ref<GameObject> view_;
  Ref<GameObject> room_;  // scaled until it fills the screen
  std::vector<Ref<Member>> members_;
  Ref<Group> speech_;
  Ref<Text> name_, words_;
  Ref<Plate> plate_;
  Ref<GameObject> tail_;
  Ref<Button> again_, menu_, stories_, hide_, field_;
  Ref<Button> change_;  // between the room and the cards
  Ref<Image> changeIcon_;
  Ref<CharacterCardSlideView> cards_;
  Ref<GameObject> cardName_;
  Ref<Banners> banners_;
  Ref<HomeTickerAnimation> ticker_;
  Ref<CountBadge> newsBadge_, presentBadge_, missionBadge_;
  std::vector<Ref<Stroke>> arcs_;

  HomeTexts said_;
  std::unordered_map<int, size_t> nextLine_;  // index of it, by person
  Ref<Member> speaker_;
  const HomePerson* person_ = nullptr;
  std::optional<HomeLine> line_;
  float width_ = 0;  // of the speech bubble with a short line
  TaskHandle saying_;
  bool isHidden_ = false, hasCards_ = false;
  Tween appearing_;  // of the cards
};
}  // namespace Live
