// The five slots for characters, and how they are addressed. Slots are numbered from 1 to 5, and so are the positions
// in the keys of a timeline. The place in a dance is something else: see MotionInfoFormation.
#pragma once

#include "game/characters/character_unit.h"

namespace Live {
class CharacterSlots : public Component {
  FIELDS_OF(CharacterSlots, Component, Characters)

 public:
  std::vector<Ref<GameObject>> Characters;         // the objects of the slots
  std::vector<Ref<CharacterUnit>> characterUnits;  // the same five

  // Each returns none when there is no such slot or character.
  Ref<CharacterUnit> GetFormationCharacter(int slot) const;
  Ref<GameObject> GetCharacter(int slot) const;
  Ref<CharacterUnit> GetCharacterUnit(int characterId) const;
  std::vector<Ref<GameObject>> AllHips() const;  // by slots, beginning with 1; of a free slot its own object

  // The tables are loaded soon after the start. All set-ups wait for them.
  bool IsStarted() const { return isStarted_; }
  const CharacterTables& Tables() const { return *tables_; }
  const CsvUtility::Rows& GetMotionList() const { return tables_->motionList; }  // id and name of each motion

  // Teaches her the motions of rooms and talks, which are loaded when somebody first needs them. Without their file she
  // only stands and breathes, and the next one tries again.
  Task LearnHomeMotions(Ref<CharacterUnit> unit);

  void ResetPosition();
  void SetAllPosition(const vec3& position, int exceptSlot);
  void SetDisableCharacter(int slot) { SetAllPosition({0, -10, 0}, slot); }  // only she stays above the floor
  void AllCharacterView();                                                   // shows the objects of all slots
  void BlowAwayCharacter(int slot);  // out of the picture, while a part of the dance shows others
  void RevertPositionCharacter(int slot);

  // True: the models with more triangles. The second one takes the flags of a cut of the camera, which stand for the
  // slots 3, 5, 1, 2 and 4.
  void SetModelMode(bool isNear);
  void SetModelsMode(const std::array<bool, 5>& areNear);
  bool isLod = true;  // whether cuts decide on it

  // The mouth takes this shape, "000_Large_Smile_a", within so many seconds.
  void SetLipSync(int slot, std::string_view lip, float seconds);
  // Eyelids of a song's keys: 0 is open and 4 closed; type 1 smiles, type 2 opens wide.
  void SetEyeTexture(int slot, int leftIndex, int rightIndex, int type);
  int GetCharacterMicId(int slot) const;
  void SetBipedSolverEnable(bool isEnable);  // whether hands and feet do more than the motion
  // How much taller than usual these characters are on average, in metres. `isCounted` goes by slots.
  float GetHeightDifference(std::span<const int> isCounted) const;

  void Awake() override;
  void OnEnable() override;
  void Update() override;

 protected:
  // Loads the character that the unit names, with her face and her hair. She stands and breathes until another motion
  // begins.
  static Task Assemble(Ref<CharacterUnit> unit);
  static constexpr std::string_view idleMotion = "03idle_01front_normal1";

 private:
  ResourceLoader homeMotions_;
  Own<CharacterTables> tables_{new CharacterTables};
  bool isStarted_ = false;
};
}  // namespace Live
