// The tables about characters and dances. Numbers in the accessory table are texts.
//
//   co_await tables.Load();
//   const MotionInfoFormation& places = tables.formations.GetMotionFormation("001");
#pragma once

#include <array>
#include <unordered_map>

#include "engine/engine.h"
#include "game/framework/utility/csv_utility.h"
#include "game/framework/words.h"

namespace Live {
using namespace engine;

// Where an accessory belongs. Lengths are in centimetres, and x points to the other side than in the world.
struct AccessoryInformation {
  std::string CostumeId, AccessoryId, CharacterId;
  std::string AttachPart;  // "head", "body", or anything else for the character itself
  std::string AttachBone;
  std::string TranslateX, TranslateY, TranslateZ, RotateX, RotateY, RotateZ, ScaleX, ScaleY, ScaleZ;
  FIELDS(AccessoryInformation, CostumeId, AccessoryId, CharacterId, AttachPart, AttachBone, TranslateX, TranslateY,
         TranslateZ, RotateX, RotateY, RotateZ, ScaleX, ScaleY, ScaleZ)

  vec3 Translation() const;  // in metres
  vec3 Rotation() const;     // in degrees
  vec3 Scale() const;        // 1 where the table has none
};
struct AccessoryInformations {
  std::vector<AccessoryInformation> accessoryinformation;
  FIELDS(AccessoryInformations, accessoryinformation)

  static inline std::string UseItem;  // everybody wears this accessory, for a look at it
  // Both return null when there is none.
  const AccessoryInformation* GetAccessoryInformation(int characterId, int costumeId) const;
  const AccessoryInformation* Get2ndAccessoryInformation(int accessoryId, std::string_view attachBone) const;
};

struct CharacterInformation {
  int CharacterID = 0;
  std::string Name;
  float BodyScaleY = 1, HeadScale = 1;
  std::string BodyType = "normal", SkinColor = "n";  // parts of asset keys
  FIELDS(CharacterInformation, CharacterID, Name, BodyScaleY, HeadScale, BodyType, SkinColor)
};
struct CharacterInformations {
  std::vector<CharacterInformation> characterinformations;
  FIELDS(CharacterInformations, characterinformations)

  // A character who is not in the table is of usual size, which is logged.
  const CharacterInformation& GetCharacterInformation(int characterId) const;
  std::vector<std::string> GetCharacterNameList() const;
  std::vector<int> GetCharacterIdList() const;
};

// Slots are the five characters, 1 to 5. Places are where they dance, 0 to 4; place 2 is the centre.
struct MotionInfoFormation {
  std::string MusicId = "000";                 // of the dance, with three digits
  std::vector<int> Formations{1, 2, 3, 4, 5};  // the slot at each place
  // By slots.
  std::vector<std::string> StandMicMotionNames = std::vector<std::string>(5);
  std::vector<uint8_t> IsExistAppealMotion = std::vector<uint8_t>(5);
  std::vector<float> ParticleEmissionRate{100, 80, 50};  // of confetti, by quality
  FIELDS(MotionInfoFormation, MusicId, Formations, StandMicMotionNames, IsExistAppealMotion, ParticleEmissionRate)

  void Complete();  // so that every slot and every place can be asked for
};
struct MotionInfoFormations {
  std::vector<MotionInfoFormation> motionInfo;
  FIELDS(MotionInfoFormations, motionInfo)

  // A dance without an entry has the usual places and no appeal.
  const MotionInfoFormation& GetMotionFormation(std::string_view musicId) const;
};

// A part of a motion that repeats while the motion waits.
struct PartLoopMotion {
  float loopStartFrame_ = 0, loopEndFrame_ = 0;  // 30 a second
  float toLoopStartCrossFadeDuration_ = 0, toLoopEndCrossFadeDuration_ = 0;
};
using PartLoopMotions = std::unordered_map<std::string, PartLoopMotion>;  // by the name of the motion
PartLoopMotions ReadPartLoopMotions(const CsvUtility::Rows& rows);

struct CharacterTables : Thing {
  AccessoryInformations accessories;
  CharacterInformations characters;
  MotionInfoFormations formations;
  CsvUtility::Rows motionList;  // the ids and names of motions that stories use
  PartLoopMotions partLoopMotions;

  // Downloads missing tables. One that cannot be loaded stays empty.
  Task Load();
};
}  // namespace Live
