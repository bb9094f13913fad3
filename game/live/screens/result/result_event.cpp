#include "game/live/screens/result/result_event.h"

#include <algorithm>

#include "engine/stroke.h"
#include "engine/tween.h"
#include "game/data/assets/image_utility.h"
#include "game/data/master/queries/events.h"
#include "game/data/player/item_data.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/session.h"
#include "game/ui/look.h"

namespace Live::InGame {
REGISTER(ResultRoad)
REGISTER(ResultEvent)

using enum ImageUtility::ImageType;

// ---- the road

static const std::vector<vec2>& Path() {
  static const std::vector<vec2> path = RoundPath({{-660, 102}, {510, 102}, {510, -78}, {-260, -78}}, 90);
  return path;
}
vec2 ResultRoad::PlaceAt(float share) { return CutPath(Path(), 0, Clamp(share, 0.001f, 1)).back(); }

float ResultRoad::ShareOf(vec2 place) {
  float best = 0;
  constexpr int steps = 400;
  for (int i = 1; i <= steps; ++i)
    if (const float share = float(i) / steps; distance(PlaceAt(share), place) < distance(PlaceAt(best), place))
      best = share;
  return best;
}

void ResultRoad::Build(Shape& shape) {
  constexpr float pitch = 15;
  shape.Use(nullptr);
  for (const bool isRim : {true, false})
    for (int line = 0; line < 5; ++line) {
      const std::vector<vec2> path = PathBeside(Path(), pitch * float(2 - line));
      const std::vector<vec2> before{{-1100, path.front().y}, path.front()};  // only wide windows show it
      shape.AddStroke(before, isRim ? 16 : 10, isRim ? kWhite : Look::lines[line]);
      shape.AddStroke(path, isRim ? 16 : 10, isRim ? kWhite : NamedColor("off"));
      if (!isRim && share > 0.01f) shape.AddStroke(CutPath(path, 0, share), 10, Look::lines[line]);
    }
}

// ---- the page

void ResultEvent::Fill(const ResultData& data) {
  const EventPrepareData& now = Session<EventPrepareData>();
  event_ = now.EventId;
  const Api::MarathonEventLivePlayResult& result = data.answer.MarathonEventLivePlayResultList->front();
  before_ = result.BeforeEventPoint;
  after_ = result.AfterEventPoint;
  ImageUtility::LoadAsset(background_, evt_bg, {event_});
  ImageUtility::LoadAsset(logo_, evt_logo, {event_});
  ImageUtility::LoadAsset(item_, evt_item, {event_});
  gained_->text = Format("+{0:N0}", after_ - before_);
  gained_->Object()->Parent()->SetActive(after_ > before_);
  const int items = result.AfterEventStamina - result.BeforeEventStamina;
  itemName_->text = ItemUtility::ToOneItemText({ItemType::Event, event_, 1});
  itemGained_->text = Format("{0}{1}", items < 0 ? "−" : "+", std::abs(items));
  itemGained_->Object()->SetActive(items != 0);
  itemCount_->value = result.AfterEventStamina;
  FillStops();

  const auto next = MasterMarathonPointRewardUtility::FetchNext(event_, after_);
  missingBox_->SetActive(next.row);
  next_->Say(next.row ? MessageId("WRD70040019") : MessageId("WRD70100018"));
  nextName_->Object()->SetActive(next.row);
  if (!next.row) return;
  const ItemDataSimple reward{ItemType(next.row->RewardType), next.row->RewardId, next.row->RewardCount};
  nextName_->text = ItemUtility::ToMatchedItemText(reward);
  missing_->value = int(next.point - after_);
}

// The last stop is the next reward. The others are those that the player has passed, or the following ones at the
// beginning of the event.
void ResultEvent::FillStops() {
  using namespace MasterMarathonPointRewardUtility;
  std::vector<PointReward> shown;
  PointReward last = FetchNext(event_, after_);
  if (!last.row) last = FetchPrev(event_, after_);
  for (PointReward one = last; one.row && shown.size() < stops_.size(); one = FetchPrev(event_, int(one.point) - 1))
    shown.insert(shown.begin(), one);
  while (!shown.empty() && shown.size() < stops_.size()) {
    const PointReward more = FetchNext(event_, int(shown.back().point));
    if (!more.row) break;
    shown.push_back(more);
  }
  rewards_.clear();
  for (size_t i = 0; i < stops_.size(); ++i) {
    stops_[i]->SetActive(i < shown.size());
    if (i >= shown.size()) continue;
    const vec2 place(stops_[i]->localPosition);
    rewards_.push_back({shown[i].point, ResultRoad::ShareOf(place)});
    stops_[i]->GetBelow("Points")->Get<Text>()->text = Format("{0:N0}", shown[i].point);
    stops_[i]->GetBelow("Tick")->SetActive(shown[i].point <= before_);
    ImageUtility::LoadAsset(stops_[i]->GetBelow<VX::VX_ImageCustom>(Search::All), item_m,
                            {shown[i].row->RewardType, shown[i].row->RewardId});
  }
}

float ResultEvent::ShareAt(float point) const {
  float from = 0, share = 0;
  for (const Stop& stop : rewards_) {
    if (point < float(stop.point)) return Lerp(share, stop.share, (point - from) / (float(stop.point) - from));
    from = float(stop.point);
    share = stop.share;
  }
  return share;
}

// The small figure walks on by the points of this live.
void ResultEvent::OnEnable() {
  if (!event_) return;
  Animate(
      this, float(before_), float(after_), 1,
      [this](float point) {
        points_->value = Round(point);
        road_->share = std::max(0.05f, ShareAt(point));
        walker_->localPosition = vec3(ResultRoad::PlaceAt(road_->share) + vec2(0, 54), 0);
        for (size_t i = 0; i < rewards_.size(); ++i)
          stops_[i]->GetBelow("Tick")->SetActive(float(rewards_[i].point) <= point);
      },
      Ease::OutCubic);
}
}  // namespace Live::InGame
