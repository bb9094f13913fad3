#include "game/data/session/basic_in_game_prepare_data.h"

#include <algorithm>

#include "game/data/config/game_enum_utility.h"
#include "game/data/master/queries/cards.h"
#include "game/data/master/queries/characters.h"
#include "game/data/master/queries/songs.h"
#include "game/data/player/events/event_data.h"
#include "game/data/player/music_player_data.h"
#include "game/data/player/player_data_utility.h"
#include "game/data/player/units/unit_utility.h"

namespace Live {
void BasicInGamePrepareData::ResetData() {
  const BasicInGamePrepareData fresh;
  const auto renew = [&](auto... members) { ((this->*members = fresh.*members), ...); };
  using Data = BasicInGamePrepareData;
  renew(&Data::LivePlayId, &Data::MusicId, &Data::StageId, &Data::Difficulty, &Data::MusicDifficulty, &Data::StageType,
        &Data::InGameType, &Data::UnitData, &Data::characterUnitData);
  DanceResource = ScoreResource = "6";
  subCardNoList.assign(10, 0);
  for (const int model : {113, 112, 114, 111, 115})
    characterUnitData.push_back({.resourcesCharacterId = model, .costumeId = 30010000});
}

void BasicInGamePrepareData::SetMusicDataByMasterLivePlay(const MasterLivePlay& live, LivePlayOptionMode livePlayOption,
                                                          CostRateType costRate) {
  const MasterMusic* const music = MasterMusicUtility::FetchMasterMusic(live.MusicId);
  if (!music) return;
  SelectedMusicData = std::make_shared<MusicPlayerData>(live);
  SelectedLivePlayOption = livePlayOption;
  CostRate = costRate;
  LivePlayId = live.LivePlayId;
  MusicId = live.MusicId;
  StageId = live.StageId;
  Difficulty = DifficultyType(live.Difficulty);
  MusicDifficulty = live.ViewDifficulty;
  ScoreResource = live.MusicScoreResource;
  StageType = MusicCategory(music->MusicCondition);
  MusicAttribute = AttributeType(music->Attribute);
  StageResource = music->Attribute;
  DanceResource = music->DanceResource;
  MusicResource = music->MusicResource;
  MusicPlayTime = music->ClearTime;
}

void BasicInGamePrepareData::SetMusicDataByMusicPlayerData(const MusicPlayerData& music,
                                                           LivePlayOptionMode livePlayOption, CostRateType costRate) {
  if (const MasterLivePlay* live = music.MasterLivePlay())
    SetMusicDataByMasterLivePlay(*live, livePlayOption, costRate);
}

// By place; 0 from the first empty one on, and where somebody is there already.
static std::vector<int> CharactersOf(const std::vector<int>& cardNumbers) {
  std::vector<int> ids(PlayerDataUtility::MainCardNoListLength);
  for (size_t i = 0; i < std::min(ids.size(), cardNumbers.size()) && cardNumbers[i]; ++i) {
    const Api::PlayerCard* const card = PlayerDataUtility::FindPlayerCard(cardNumbers[i]);
    const MasterCard* const master = card ? MasterCardUtility::FetchMasterCard(card->CardId) : nullptr;
    if (!master) break;
    if (std::ranges::find(ids, master->CharacterId) == ids.end()) ids[i] = master->CharacterId;
  }
  return ids;
}

void BasicInGamePrepareData::SetUnitData(int unitNo) {
  const Api::PlayerUnit* const unit = PlayerDataUtility::GetUnit(unitNo);
  if (!unit) return;
  UnitData = *unit;
  const std::vector<int> chosen = CharactersOf(unit->MainCardNoList);
  std::vector<int> others;
  const auto offer = [&](int id) {
    if (std::ranges::find(chosen, id) == chosen.end() && std::ranges::find(others, id) == others.end())
      others.push_back(id);
  };
  for (const int id : PlayerDataUtility::GetCharacterIdList()) offer(id);
  const size_t missing = size_t(std::ranges::count(chosen, 0));
  for (const MasterCharacter& character : MasterDataDatabase::FetchAll<MasterCharacter>())
    if (others.size() < missing) offer(character.CharacterId);  // he knows too few

  characterUnitData.clear();
  for (size_t i = 0; i < chosen.size(); ++i) {
    int id = chosen[i], costume = i < unit->CostumeIdList.size() ? unit->CostumeIdList[i] : 0;
    if (!id && !others.empty()) {
      const auto next = others.begin() + RandomInt(0, int(others.size()));
      id = *next;
      others.erase(next);
      costume = 0;
    }
    const MasterCharacter* const character = MasterCharacterUtility::FetchMasterCharacter(id);
    if (!character) continue;
    characterUnitData.push_back({id, character->CharacterKeyId, costume ? costume : character->DefaultCostumeId});
  }
  SetSubCardNoList();
}

void BasicInGamePrepareData::SetSubCardNoList() {
  subCardNoList = UnitUtility::SortSubCardNoList(UnitData.MainCardNoList, MusicAttribute);
}

void BasicInGamePrepareData::UpdateLatestEventData() {
  const EventData event = EventUtility::FindCurrentEventData();
  EventId = event.EventId;
  EventState = event.GetEventState();
}
bool BasicInGamePrepareData::IsMatchCurrentEvent() const {
  return EventUtility::FindCurrentEventData().EventId == EventId;
}
bool BasicInGamePrepareData::IsEndedEventState() const {
  return EventEnumUtility::IsPlayableEventState(EventState) &&
         (!IsMatchCurrentEvent() ||
          EventEnumUtility::IsEndedEventState(EventUtility::FindCurrentEventData().GetEventState()));
}
}  // namespace Live
