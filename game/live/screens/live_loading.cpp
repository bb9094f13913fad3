#include "game/live/screens/live_loading.h"

#include <algorithm>

#include "engine/tween.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/tips.h"

namespace Live::InGame {
REGISTER(LiveLoading)

void LiveLoading::Open(const InGameLiveParameter& live) {
  if (contents_->IsActive()) return;
  struct Tint {
    Color top, bottom;
  };
  constexpr Tint tints[] = {{{1, 0.898f, 0.561f, 1}, {1, 0.953f, 0.788f, 1}},
                            {{0.627f, 0.851f, 0.91f, 1}, {0.886f, 0.957f, 0.976f, 1}},
                            {{1, 0.765f, 0.824f, 1}, {1, 0.941f, 0.957f, 1}}};
  const size_t attribute = size_t(live.MusicAttribute) - 1;
  const Tint& tint = tints[attribute < std::size(tints) ? attribute : 0];
  field_->ChangeTo(tint.top, tint.bottom);
  song_->Show(live);
  const auto* const stage = MasterDataDatabase::FetchOne<&MasterStage::StageId>(live.StageId);
  stage_->text = stage ? stage->Name() : "";
  Tell();
  contents_->SetActive(true);
  since_ = Now.time;
}

// Shows a random tip.
void LiveLoading::Tell() {
  const auto& tips = MasterDataDatabase::FetchAll<MasterTips>();
  speaker_->Object()->SetActive(!tips.empty());
  if (tips.empty()) return;
  const MasterTips& tip = tips[size_t(RandomInt(0, int(tips.size())))];
  speaker_->Say(tip.CharacterId, Format("<size=24>{0}</size><br>{1}", tip.TipsWord(), tip.TipsText()));
}

void LiveLoading::Update() {
  lines_->share = std::min(next, lines_->share + (next - lines_->share) * 0.1f + 0.008f);
  number_->value = Round(lines_->share * 100);
}

Task LiveLoading::Close() {
  constexpr double readTime = 1;
  next = 1;
  co_await Until([this] { return number_->value == 100 && Now.time > since_ + readTime; });
  co_await wipe_->Cover();
  page_->SetActive(false);
  speaker_->Object()->Destroy();
  StartTask([this]() -> Task {
    co_await wipe_->Uncover();
    Object()->Destroy();
  });
}
}  // namespace Live::InGame
