// The five characters in a live: they dance, and show how it goes. Motion ids are those of the dances.
//
//   co_await manager->SetupDanceCharacter(song);
//   co_await manager->SetupDanceMotion(1);
//   manager->StartDanceMotion("dance001", 0, 1);
#pragma once

#include <memory>

#include "game/characters/character_slots.h"
#include "game/live/data/complex.h"

namespace Live {
struct InGameLiveParameter;

class LiveCharacters : public CharacterSlots {
  FIELDS_OF(LiveCharacters, CharacterSlots)

 public:
  // Fills the free slots with the characters of the live's parameters, each at her place of this dance and with her
  // microphone. Without a team everybody is there.
  Task SetupDanceCharacter(std::shared_ptr<const Complex> song);
  // Loads their dance, its appeal, the slips, and the motions after a game over.
  Task SetupDanceMotion(int motionId);
  // Loads the motions after a song: 1 for a good result, 2 for another one, which only the centre shows.
  Task SetupResultMotion(int resultType);
  static std::vector<std::string> MotionKeys(int motionId);              // of the files with all these motions
  std::vector<std::string> Keys(const InGameLiveParameter& live) const;  // of these and of all that makes the dancers
  void CleanupDanceCharacter();
  void Cleanup2ndAccessory();  // takes the microphones away
  // Removes the changes of a song: hair, skirts, arms, faces and microphones are as she was dressed.
  void Rest();

  Ref<CharacterUnit> centerCharacter;
  Ref<CharacterUnit> GetMember(int index) const;                       // of the team, from 0, the leader
  std::vector<uint8_t> isExistAppealMotion = std::vector<uint8_t>(5);  // by slots

  // Each slot adds its number to the name: "dance001" is "dance001_2" for the second. `offset` is in seconds.
  void StartDanceMotion(std::string_view motionName, float offset, float speed, bool isResumeFromPause = false);
  void StartDanceMotion(int slot, std::string_view motionName, float offset);  // only hers
  void StartDanceMotionStateClip(std::string_view stateName, float offset);    // without a change of their places
  void StartAppealMotion(int motionId, float offset, float speed);             // those without an appeal dance on
  void StartMissMotion(int slot, int motionIndex, float speed);                // motionIndex: 1 to 6
  void StartGameOverMotion();
  void StartFeverTimeMotion(int slot);
  void PauseDanceMotion();
  void PauseDanceMotion(int slot);

  static std::string FrontResultMotion(int number);  // the motions of the dancer in front, from 1 to 7
  // `backMotion` takes the numbers 2, 3 and so on for the others: "result_{0:00}sub_01".
  void StartResultMotion(std::string_view frontMotion, std::string_view backMotion, Ref<CharacterUnit> front,
                         const std::vector<Ref<CharacterUnit>>& back, float offset, float speed);
  void StartResultMotion(std::string_view motionName, Ref<CharacterUnit> front, float offset, float speed);
  void ResultMotionCrossFade(std::string_view motionName, Ref<CharacterUnit> front, float transitionTime, float offset);
  std::vector<Ref<CharacterUnit>> BackCharacters() const;  // all but the centre, from the left

  bool IsPlay(int slot) const;
  float GetMotionElapsedTime(int slot) const;
  float GetMotionLength(int slot) const;
  void PrintPlayTime(int slot = 4) const;  // to the log

 private:
  Task Learn(std::function<std::vector<MotionFile>(const CharacterUnit&)> motions);
};
}  // namespace Live
