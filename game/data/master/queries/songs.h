// Queries for songs, and for the ranks of results.
#pragma once

#include "game/data/master/queries/master_row.h"
#include "game/data/master/tables/live_rewards.h"
#include "game/data/master/tables/songs.h"

namespace Live {
namespace MasterMusicUtility {
inline constexpr MasterRow<&MasterMusic::MusicId> FetchMasterMusic{"master music is not found by music id(id:{0})"};
inline constexpr MasterRow<&MasterMusic::EventId> FetchMasterMusicByEventId{
    "master music is not found by event id(id:{0})"};
inline constexpr MasterRow<&MasterMusic::DanceResource> FindByDance{};  // festivals have rows of their own behind it
}  // namespace MasterMusicUtility

// A song at one difficulty, by its own id or by song and difficulty.
namespace MasterLivePlayUtility {
inline constexpr MasterOverloads FetchMasterLivePlay{
    MasterRow<&MasterLivePlay::LivePlayId>{"master liveplay is not found by liveplay id(id:{0})"},
    MasterRow<&MasterLivePlay::MusicId, &MasterLivePlay::Difficulty>{
        "master liveplay is not found by musicId & difficulty [musicId]:{0}, [difficulty]:{1}"}};
inline constexpr MasterRows<&MasterLivePlay::MusicId> FetchAllSameMusicId{
    "master liveplay is not found by musicId [musicId]:{0}"};
}  // namespace MasterLivePlayUtility

enum class ScoreRankType { NONE = -1, S, A, B, C };
namespace MasterLivePlayTargetUtility {
inline constexpr MasterRow<&MasterLivePlayTarget::LivePlayId> FetchMasterLivePlayTarget{
    "master liveplaytarget is not found by livePlayId id(id:{0})"};
ScoreRankType GetComboRank(int livePlayId, int value);
ScoreRankType GetScoreRank(int livePlayId, int value);
ScoreRankType GetPlayCountRank(int livePlayId, int value);
}  // namespace MasterLivePlayTargetUtility

namespace MasterLivePlaySeUtility {
inline constexpr MasterRow<&MasterLivePlaySe::LivePlaySeId> FetchOne{
    "MasterLivePlaySe is not found by livePlaySeId (id:{0})"};
}  // namespace MasterLivePlaySeUtility

namespace MasterStageUtility {
inline constexpr MasterRow<&MasterStage::StageId> FetchMasterStage{"master stage is not found.(id:{0}) "};
}  // namespace MasterStageUtility

namespace MasterMusicOnceRewardUtility {
inline constexpr MasterRow<&MasterMusicOnceReward::Difficulty> Fetch{
    "MasterMusicOnceReward is not found by difficulty (id:{0})"};
}  // namespace MasterMusicOnceRewardUtility
}  // namespace Live
