#include "game/screens/home/room/home_characters.h"

#include <algorithm>

#include "game/data/master/tables/characters.h"
#include "game/data/player/player_data_utility.h"
#include "game/resources/loading/resource_manager.h"
#include "game/story/script/script_param.h"

namespace Live::HomeCharacters {
static constexpr size_t count = 3;

namespace {
struct Spot {
  vec3 position, angles;
};
}  // namespace
static constexpr Spot kSpots[count] = {
    {{0, 0, 2.7f}, {0, 0, 0}},      // in the middle
    {{-1.5f, 0, -1}, {0, 240, 0}},  // at the music board
    {{2, 0, -2.25f}, {0, 90, 0}},   // before the mirror
};

std::vector<int> Choose(const std::vector<int>& candidates, std::vector<int> owned) {
  int chosen[count] = {};
  for (size_t i = 0; i < std::min(count, candidates.size()); ++i)
    if (candidates[i] && std::ranges::find(chosen, candidates[i]) == std::end(chosen)) {
      std::erase(owned, candidates[i]);
      chosen[i] = candidates[i];
    }
  std::vector<int> all;
  for (int id : chosen) {
    if (!id && !owned.empty()) {
      const auto drawn = owned.begin() + RandomInt(0, int(owned.size()));
      id = *drawn;
      owned.erase(drawn);
    }
    if (id) all.push_back(id);
  }
  return all;
}
std::vector<int> Choose() {
  std::vector<int> candidates;
  for (const int cardNo : PlayerDataUtility::GetMainCardNo(Player().PlayerInfo.FavoriteUnitNo))
    candidates.push_back(PlayerDataUtility::FindPlayerCharacterId(cardNo));
  candidates.resize(std::min(count, candidates.size()));
  return Choose(candidates, PlayerDataUtility::GetCharacterIdList());
}

// Brings one of them to her place, where she waits unseen. Places count from 1.
static Task Bring(int characterKeyId, int costume, int place) {
  const Ref<CharacterManager> characters = RenderSystem::Instance()->GetCharacterManager();
  const Spot& spot = kSpots[place - 1];
  Answer<> isThere, canMove;
  characters->SetupHomeCharacter(characterKeyId, costume, spot.position, spot.angles, isThere);
  if (const Ref<CharacterUnit> coming = characters->GetCharacterUnit(characterKeyId)) coming->SetVisible(false);
  co_await isThere;
  characters->SetupHomeMotion(characterKeyId, canMove);
  co_await canMove;
  const Ref<CharacterUnit> unit = characters->GetCharacterUnit(characterKeyId);
  if (unit && place > 1) HomeCharacterScriptAction::Of(unit, place)->TurnRound(true, 0);  // she greets the player first
  if (!unit || !unit->body) co_return;
  unit->SetLookAtObject(true);
  if (place > 1) unit->SetModelMode(Quality() > 1);  // the others are farther away
}

static Task LoadScript(Ref<Home3DScriptManager> host, int characterKeyId) {
  const ScriptParam script(ScriptType::Character, {characterKeyId});
  for (const std::string& file : {script.scriptFileFullPath, script.scriptMessageFileFullPath}) {
    Answer<std::string> path;
    VX::VX_ResourceManager::Instance()->Download(file, host, path);
    co_await path;
  }
  MessageManager::Instance()->LoadMessage(MessageManager::LoadMessageType::Character, script.scriptMessageFileName,
                                          true);
}

Task Load(Ref<Home3DScriptManager> host, std::vector<int> characterIds) {
  const Ref<CharacterManager> characters = RenderSystem::Instance()->GetCharacterManager();
  host->isLoaded = false;
  for (const int id : std::exchange(host->characterKeyIdList, {})) characters->CleanupHomeCharacter(id);
  co_await characters->MakeRoom();
  co_await Until([=] { return characters->IsStarted(); });
  std::vector<Task> coming;
  for (const int id : characterIds) {
    const auto* const person = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(id);
    if (!person) continue;
    const auto* const owned = PlayerDataUtility::GetCharacterData(id);
    const int costume = owned && owned->WearCostumeId ? owned->WearCostumeId : person->DefaultCostumeId;
    host->characterKeyIdList.push_back(person->CharacterKeyId);
    coming.push_back(Bring(person->CharacterKeyId, costume, int(host->characterKeyIdList.size())));
    coming.push_back(LoadScript(host, person->CharacterKeyId));
  }
  co_await AllOf(std::move(coming));
  for (const int id : host->characterKeyIdList)
    if (const Ref<CharacterUnit> unit = characters->GetCharacterUnit(id)) unit->SetVisible(true);
  host->isLoaded = true;
}
}  // namespace Live::HomeCharacters
