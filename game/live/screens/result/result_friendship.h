// The last page of the result: how much closer a member of the unit has come to each of the others.
#pragma once

#include "engine/stroke.h"
#include "engine/text.h"
#include "game/live/screens/result/result_data.h"
#include "game/live/screens/result/result_stage.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
// A row with one of the others.
class ResultPartner : public Component {
  FIELDS_OF(ResultPartner, Component, figure_, name_, step_, gauge_, track_, level_, points_, gained_, most_, levelUp_)

 public:
  void Open(int idol, int partner, int gained);
  void ShowLevel(int level, float share, bool isHighest);
  void ShowRise();

 private:
  Ref<VX::VX_ImageCustom> figure_;
  Ref<Text> name_, step_;
  Ref<Plate> gauge_;
  Ref<GameObject> track_;
  Ref<Ui::Digits> level_;
  Ref<Text> gained_;
  Ref<GameObject> points_, most_, levelUp_;  // the points that she has gained, or MAX in place of them
  int idol_ = 0, partner_ = 0;
};

class ResultFriendship : public Component {
  FIELDS_OF(ResultFriendship, Component, stage_, portraits_, partners_, ways_)

 public:
  struct Relation {
    Api::PlayerMemberRelation before, after;
  };
  // The relations of a member of the unit to the others. Empty if the server has told none.
  static std::vector<Relation> Relations(const ResultData& data, int member);
  static float Progress(const Api::PlayerMemberRelation& relation);  // to the next level; 1 at the highest one
  static std::string NameOf(int idol);
  static std::vector<int> RewardsOf(const Api::ResponseLivePlayFinish& answer);  // ids of MasterFriendshipReward

  void Setup(const ResultData& data);
  void SetUIFriendshipBefore(int member);  // the portraits cannot be tapped
  void SetUIFriendship(int member);
  Task CountUp(int member);  // two levels a second
  void Awake() override;

 private:
  void Open(int member, bool isBefore);
  void DrawWays(const std::vector<Relation>& relations);

  Ref<ResultStage> stage_;
  std::vector<Ref<Toggle>> portraits_;
  std::vector<Ref<ResultPartner>> partners_;
  std::vector<Ref<GameObject>> ways_;  // from her to the others; each has a white line and a colored one
  ResultData data_;
  int shown_ = -1;  // the member
};
}  // namespace Live::InGame
