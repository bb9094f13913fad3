// The page of the result for an event: the road to its rewards, and how far the player has come.
#pragma once

#include "engine/text.h"
#include "game/live/screens/result/result_data.h"
#include "game/ui/counter.h"
#include "game/ui/digits.h"
#include "game/ui/widgets/image_custom.h"

namespace Live::InGame {
// Five lines that turn back at the right edge. They are colored up to `share` of their length.
class ResultRoad : public Widget {
  FIELDS_OF(ResultRoad, Widget, share)

 public:
  float share = 0;
  static vec2 PlaceAt(float share);
  static float ShareOf(vec2 place);
  bool Listens() const override { return false; }
  void Build(Shape& shape) override;
};

class ResultEvent : public Component {
  FIELDS_OF(ResultEvent, Component, background_, logo_, points_, gained_, road_, walker_, stops_, next_, nextName_,
            missing_, missingBox_, item_, itemName_, itemGained_, itemCount_)

 public:
  void Fill(const ResultData& data);
  void OnEnable() override;

 private:
  struct Stop {
    int64_t point = 0;
    float share = 0;
  };
  void FillStops();
  float ShareAt(float point) const;
  Ref<VX::VX_ImageCustom> background_, logo_, item_;
  Ref<Ui::Digits> points_, missing_, itemCount_;
  Ref<Text> gained_, next_, nextName_, itemName_, itemGained_;
  Ref<ResultRoad> road_;
  Ref<GameObject> walker_, missingBox_;
  std::vector<Ref<GameObject>> stops_;  // along the road
  std::vector<Stop> rewards_;
  int event_ = 0, before_ = 0, after_ = 0;
};
}  // namespace Live::InGame
