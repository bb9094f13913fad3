// The list of all master tables.
#pragma once

#include <tuple>

#include "game/data/master/tables/campaigns.h"
#include "game/data/master/tables/cards.h"
#include "game/data/master/tables/characters.h"
#include "game/data/master/tables/common.h"
#include "game/data/master/tables/friendships.h"
#include "game/data/master/tables/items.h"
#include "game/data/master/tables/live_rewards.h"
#include "game/data/master/tables/login_bonuses.h"
#include "game/data/master/tables/marathon_events.h"
#include "game/data/master/tables/materials.h"
#include "game/data/master/tables/missions.h"
#include "game/data/master/tables/shop.h"
#include "game/data/master/tables/skills.h"
#include "game/data/master/tables/songs.h"
#include "game/data/master/tables/stories.h"
#include "game/data/master/tables/tips.h"
#include "game/data/master/tables/voices.h"

namespace Live {
using MasterTables = std::tuple<
    MasterCard, MasterCardBase, MasterCardExp, MasterLimitBreakTable, MasterEvolveMaterial, MasterEvolveTable,
    MasterStrengthenItem, MasterSuccessProbability, MasterSkill, MasterSkillVariable, MasterSkillProbability,
    MasterSkillLevelUp, MasterLeaderSkill, MasterCharacter, MasterCharacterMessage, MasterTeam, MasterCostume,
    MasterMemberNote, MasterVoiceSet, MasterVoiceCostume, MasterVoiceStartCall, MasterVoiceTitleCall, MasterVoiceTable,
    MasterFriendshipLevel, MasterFriendshipDefault, MasterFriendshipDef, MasterFriendshipClassBase,
    MasterFriendshipClass, MasterFriendshipClassData, MasterFriendshipReward, MasterCommon, MasterMusic, MasterLivePlay,
    MasterLivePlayTarget, MasterLivePlaySe, MasterStage, MasterComboCoefficient, MasterDifficultyCoefficient,
    MasterMusicOnceReward, MasterMusicRewardBase, MasterMusicRewardPattern, MasterCampaignRewardPattern,
    MasterMusicRewardTable, MasterMusicNormalReward, MasterRewardNormalTable, MasterMissionOnly, MasterMissionDaily,
    MasterMissionWeekly, MasterMissionEvent, MasterItem, MasterTitle, MasterPresentWord, MasterPlayerLevel, MasterTips,
    MasterGacha, MasterGachaName, MasterGachaEffect, MasterGachaOddsTable, MasterExchange, MasterCampaign,
    MasterHourEvent, MasterHourEventPattern, MasterMarathonConfig, MasterMarathonRule, MasterMarathonPointReward,
    MasterMarathonPointRanking, MasterMarathonScoreRanking, MasterMarathonLiveReward, MasterArrivalEve01000001,
    MasterHighScoreEve01000001, MasterRankingEve01000001, MasterLoginBonusDaily, MasterLoginBonusRookie,
    MasterLoginBonusComeback, MasterLoginBonusEvent, MasterLoginBonusTotal, MasterLoginBonusCharacter, MasterMainStory,
    MasterEventStory, MasterCharacterStory, MasterStoryUnlockCondition>;
}  // namespace Live
