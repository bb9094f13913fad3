#include "game/screens/member/model/profile_board.h"

#include "game/data/master/queries/characters.h"
#include "game/screens/idols.h"

namespace Live {
REGISTER(ProfileBoard)

void ProfileBoard::UpdateView(int characterId) {
  constexpr const char* words[] = {"akane", "komomo", "hina", "midori", "minato"};
  const MasterCharacter* const her = MasterCharacterUtility::FetchMasterCharacter(characterId);
  if (!her || characterId < 1 || size_t(characterId) > std::size(words)) return;
  name_->text = her->Name();
  instrument_->Say(Idols::InstrumentOf(characterId));
  letters_->sprite = BuiltIn<Sprite>(Format("look/words/{0}-white", words[characterId - 1]));
  letters_->color = Idols::LineOf(characterId);
  introduction_->text = her->Introduction();
  birthday_->text = her->Birthday();
  constellation_->text = her->Constellation();
  bloodType_->text = her->BloodType();
  height_->text = her->Height();
  measures_->text = her->Bwh();
  voiceBy_->text = her->Cv();
  hearts_->text = std::to_string(Idols::HeartsOf(characterId));
  const int abilities[] = {her->Studies, her->Sports, her->Sensibility, her->Life, her->Personality};
  for (size_t i = 0; i < gauges_.size() && i / 2 < std::size(abilities); ++i)
    gauges_[i]->anchorMax.x = float(abilities[i / 2]) / 5;
}
}  // namespace Live
