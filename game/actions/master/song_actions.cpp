// Actions that read the master data of songs. If a row is missing, the variables keep their values.
#include "engine/machine.h"
#include "game/data/config/game_enums.h"
#include "game/data/master/queries/songs.h"

namespace Live {
ACTION(LIVE_MasterLivePlay_GetData, int _livePlayId, int& _musicId, int& _stageId, DifficultyType& _difficulty,
       std::string& _musicScoreResource, int& _viewDifficulty, int& _useStamina, int& _rewardCoin, int& _rewardExp) {
  const MasterLivePlay* live = MasterLivePlayUtility::FetchMasterLivePlay(_livePlayId);
  if (!live) return;
  _musicId = live->MusicId;
  _stageId = live->StageId;
  _difficulty = DifficultyType(live->Difficulty);
  _musicScoreResource = live->MusicScoreResource;
  _viewDifficulty = live->ViewDifficulty;
  _useStamina = live->UseStamina;
  _rewardCoin = live->RewardCoin;
  _rewardExp = live->RewardExp;
}
ACTION(LIVE_MasterLivePlay_GetLivePlayIdListByMusicId, int _musicId, std::vector<int>& _livePlayIdList) {
  _livePlayIdList.clear();
  for (const MasterLivePlay* live : MasterLivePlayUtility::FetchAllSameMusicId(_musicId))
    _livePlayIdList.push_back(live->LivePlayId);
}

ACTION(LIVE_MasterMusic_GetDataByEventId, int _eventId, int& _musicId, std::string& _name, int& _sortNum,
       AttributeType& _attribute, MusicCategory& _musicCategory, CardParameterType& _parameterType, int& _bpm,
       std::string& _writer, std::string& _composer, std::string& _arrngement, std::string& _lyrics) {
  const MasterMusic* music = MasterMusicUtility::FetchMasterMusicByEventId(_eventId);
  if (!music) return;
  _musicId = music->MusicId;
  _name = music->Name();
  _sortNum = music->SortNum;
  _attribute = AttributeType(music->Attribute);
  _musicCategory = MusicCategory(music->MusicCondition);
  _parameterType = CardParameterType(music->MusicType);
  _bpm = music->Bpm;
  _writer = music->Writer();
  _composer = music->Composer();
  _arrngement = music->Arrangement();
  _lyrics = music->Lyrics();
}
}  // namespace Live
