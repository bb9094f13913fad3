// Actions of state machines for scenes in which developers try what one idol does at home.
#include "engine/machine.h"
#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/characters.h"
#include "game/screens/home/room/home_characters.h"
#include "game/ui/then.h"

namespace Live {
using Host = Home3DScriptManager;

// Looked up anew for each use, so no action holds on to a manager between its calls.
static Ref<CharacterManager> Characters() { return RenderSystem::Instance()->GetCharacterManager(); }

// ---- one idol

STAYING_ACTION(DebugLoadCharacterModelAction, OwnerObject home3DScriptManager, int GetCharacterKeyId) {
  // `GetCharacterKeyId` is the number to look for. Loading wants the CharacterId instead, so the
  // row of the table translates one into the other.
  Characters()->Object()->SetActive(true);
  const auto* const her = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterKeyId>(GetCharacterKeyId);
  // Finishes at once for an unknown number, or the machine would stay in this state.
  if (!Assert(her, "nobody has the number {0}", GetCharacterKeyId)) return Finish();
  StartTask(Then(HomeCharacters::Load(home3DScriptManager.Get<Host>(), {her->CharacterId}), [this] { Finish(); }));
}
// The object must have the Host component, here and in the next three actions.
ACTION(DebugAddComponentHomeCharacterAction, OwnerObject obj) { obj.Get<Host>()->AddComponentHomeCharacterAction(); }
ACTION(DebugInitCharacterMotionlAction, OwnerObject obj) { obj.Get<Host>()->InitCharacterMotion(); }
ACTION(DebugStartLoginScriptAction, OwnerObject obj) { obj.Get<Host>()->SetLoginScript(); }
ACTION(DebugStartScriptlAction, OwnerObject obj, int characterId, int motionId) {
  obj.Get<Host>()->StartAction(characterId, motionId);
}
// Places count from 1: 2 takes the second entry, which puts the idol at (2, 0, -2.25) and turns
// her by 90 degrees. Any number outside 1 to 3 uses the third place but leaves `positionName` as
// it was.
ACTION(DebugSetPositionAction, int positionNum, std::string& positionName) {
  constexpr std::tuple<const char*, vec3, float> places[] = {
      {"メイン", {0.15f, 0, 2.7f}, 350}, {"鏡前", {2, 0, -2.25f}, 90}, {"ホワイトボード前", {-1.5f, 0, -1}, 240}};
  const bool isKnown = positionNum >= 1 && positionNum <= int(std::size(places));
  const auto& [name, position, angle] = places[isKnown ? positionNum - 1 : 2];
  if (isKnown) positionName = name;
  // Moves the first of the loaded characters, so one has to be loaded before.
  const Ref<GameObject> her = Characters()->characterUnits.front()->Object();
  her->localPosition = position;
  her->SetLocalAngles({0, angle, 0});
}

// ---- what there is to choose from

// The tables are there as soon as characters are.
STAYING_ACTION(DebugDownLoadHomeScriptAction) {
  // `end` is a parameter and not a capture, because a coroutine keeps copies of its parameters.
  // The lambda itself is gone after this statement, and its captures would be gone with it while
  // the task still waits.
  StartTask([](std::function<void()> end) -> Task {
    co_await Until([] { return Characters()->IsStarted(); });
    end();
  }([this] { Finish(); }));
}
ACTION(DebugGetCharacterCountAction, int& characterListCount) {
  characterListCount = int(MasterDataDatabase::FetchAll<MasterCharacter>().size());
}
// Indices run from 0 to one less than the count of the action above. The number it gives is the
// one that DebugLoadCharacterModelAction takes. Outside the range both variables keep their
// values.
ACTION(DebugGetCharacterNameAction, int characterListIndex, int& characterKeyId, std::string& characterName) {
  const auto& all = MasterDataDatabase::FetchAll<MasterCharacter>();
  if (characterListIndex < 0 || characterListIndex >= int(all.size())) return;
  characterKeyId = all[size_t(characterListIndex)].CharacterKeyId;
  characterName = all[size_t(characterListIndex)].Name();
}
ACTION(DebugGetMotionCountAction, int& motionListCount) { motionListCount = int(Characters()->GetMotionList().size()); }
ACTION(DebugGetMotionIdToNameAction, int motionListIndex, std::string& motionId, std::string& motionName) {
  const auto& all = Characters()->GetMotionList();
  // The first two columns of a row are its id and its name, so a shorter row is passed over like
  // an index out of range. The id is given as text.
  if (motionListIndex < 0 || motionListIndex >= int(all.size()) || all[size_t(motionListIndex)].size() < 2) return;
  motionId = all[size_t(motionListIndex)][0];
  motionName = all[size_t(motionListIndex)][1];
}
}  // namespace Live
