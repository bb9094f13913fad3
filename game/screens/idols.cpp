#include "game/screens/idols.h"

#include "game/data/master/master_data_database.h"
#include "game/data/master/tables/characters.h"
#include "game/data/player/player_data_utility.h"
#include "game/ui/look.h"

namespace Live {
static int PlaceOf(int id) { return Clamp(id, 1, 5) - 1; }

std::string Idols::NameOf(int id) {
  const auto* const idol = MasterDataDatabase::FetchOne<&MasterCharacter::CharacterId>(id);
  return idol ? idol->Name() : "";
}
MessageId Idols::InstrumentOf(int id) {
  constexpr const char* names[] = {"Akane", "Komomo", "Hina", "Midori", "Minato"};
  return MessageId(Format("Profile.{0}", names[PlaceOf(id)]));
}
int Idols::HeartsOf(int id) {
  int hearts = 0;
  const auto& known = Player().CharacterFriendshipList;
  if (const auto found = known.find(id); found != known.end())
    for (const Api::PlayerMemberRelation& other : found->second) hearts += other.FriendshipLevel;
  return hearts;
}
Color Idols::LineOf(int id) { return Look::lines[PlaceOf(id)]; }
Color Idols::TintOf(int id, const char* part) {
  constexpr const char* lines[] = {"poppy", "rose", "lemon", "mint", "lagoon"};
  return FindColor(Format("{0}-{1}", lines[PlaceOf(id)], part));
}
}  // namespace Live
