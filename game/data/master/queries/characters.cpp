#include "game/data/master/queries/characters.h"

namespace Live {
std::vector<const MasterCharacter*> MasterCharacterUtility::FetchDisplayableAll(int64_t now) {
  std::vector<const MasterCharacter*> shown = MasterRowsSince<&MasterCharacter::StartTime>()(now);
  std::ranges::stable_sort(shown, {}, &MasterCharacter::CharacterSortNum);
  return shown;
}

const MasterCharacterMessage* MasterCharacterMessageUtility::FetchOne(int characterMessageId) {
  static const MasterCharacterMessage game{.MbStaminaRecoveryNotificationId = "WRD80001177"};
  constexpr MasterRow<&MasterCharacterMessage::CharacterMessageId> fetch{
      "MasterCharacterMessage is not found.(id:{0})"};
  return characterMessageId ? fetch(characterMessageId) : &game;
}
std::vector<const MasterCharacterMessage*> MasterCharacterMessageUtility::FetchDisplayableAll(
    int64_t now, std::span<const int> characterIds) {
  std::vector<const MasterCharacterMessage*> shown{FetchOne(0)};
  for (const int id : characterIds)
    for (const MasterCharacterMessage* row : MasterDataDatabase::FetchAll<&MasterCharacterMessage::CharacterId>(id))
      if (row->StartTime <= now) shown.push_back(row);
  return shown;
}

std::vector<const MasterMemberNote*> MasterMemberNoteUtility::FetchDisplayableAll(int64_t now) {
  std::vector<const MasterMemberNote*> shown = MasterRowsSince<&MasterMemberNote::StartTime>()(now);
  std::erase_if(shown, [now](const MasterMemberNote* note) {
    const auto* character = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(note->CharacterId);
    return !character || character->StartTime > now;
  });
  return shown;
}

std::vector<const MasterTeam*> MasterTeamUtility::CreateMasterTeamList() {
  static const MasterTeam all{.MbTeamNameFullId = "WRD80002041", .MbTeamNameAbbreviationId = "WRD80002041"};
  std::vector<const MasterTeam*> teams{&all};
  for (const MasterTeam& team : MasterDataDatabase::FetchAll<MasterTeam>()) teams.push_back(&team);
  return teams;
}
}  // namespace Live
