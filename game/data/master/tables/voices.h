// Who says what: the names of voice cues, and their subtitles.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// The lines of a card.
struct MasterVoiceSet {
  static constexpr std::string_view tableName = "master_voice_set";
  int VoiceSetId = 0;
  std::string HomeVoice1, MbTextHomeVoice1Id;
  std::string HomeVoice2, MbTextHomeVoice2Id;
  std::string HomeVoice3, MbTextHomeVoice3Id;
  std::string HomeVoice4, MbTextHomeVoice4Id;
  std::string HomeVoice5, MbTextHomeVoice5Id;
  std::string ProfileVoice, MbTextProfileVoiceId;
  std::string LiveStartVoice, MbTextLiveStartVoiceId;
  std::string LiveEndVoice, MbTextLiveEndVoiceId;
  std::string SkillVoice, MbTextSkillVoiceId;
  std::string GachaVoice, MbTextGachaVoiceId;

  std::string TextHomeVoice1() const { return TextOf(MbTextHomeVoice1Id); }
  std::string TextHomeVoice2() const { return TextOf(MbTextHomeVoice2Id); }
  std::string TextHomeVoice3() const { return TextOf(MbTextHomeVoice3Id); }
  std::string TextHomeVoice4() const { return TextOf(MbTextHomeVoice4Id); }
  std::string TextHomeVoice5() const { return TextOf(MbTextHomeVoice5Id); }
  std::string TextProfileVoice() const { return TextOf(MbTextProfileVoiceId); }
  std::string TextLiveStartVoice() const { return TextOf(MbTextLiveStartVoiceId); }
  std::string TextLiveEndVoice() const { return TextOf(MbTextLiveEndVoiceId); }
  std::string TextSkillVoice() const { return TextOf(MbTextSkillVoiceId); }
  std::string TextGachaVoice() const { return TextOf(MbTextGachaVoiceId); }
  FIELDS(MasterVoiceSet, VoiceSetId, HomeVoice1, MbTextHomeVoice1Id, HomeVoice2, MbTextHomeVoice2Id, HomeVoice3,
         MbTextHomeVoice3Id, HomeVoice4, MbTextHomeVoice4Id, HomeVoice5, MbTextHomeVoice5Id, ProfileVoice,
         MbTextProfileVoiceId, LiveStartVoice, MbTextLiveStartVoiceId, LiveEndVoice, MbTextLiveEndVoiceId, SkillVoice,
         MbTextSkillVoiceId, GachaVoice, MbTextGachaVoiceId)
};

// What an idol says about a dress that she wears.
struct MasterVoiceCostume {
  static constexpr std::string_view tableName = "master_voice_costume";
  int CostumeId = 0;
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceCostume, CostumeId, CharacterId, VoiceFile)
};

// "Let's start!"
struct MasterVoiceStartCall {
  static constexpr std::string_view tableName = "master_voice_start_call";
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceStartCall, CharacterId, VoiceFile)
};

// The name of the game, on its title.
struct MasterVoiceTitleCall {
  static constexpr std::string_view tableName = "master_voice_title_call";
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceTitleCall, CharacterId, VoiceFile)
};

// All other lines of an idol. A kind can have several, which count in the order of the table.
struct MasterVoiceTable {
  static constexpr std::string_view tableName = "master_voice_table";
  int CharacterId = 0;
  std::string VoiceFile;
  std::string MbVoiceWordId;
  int VoiceType = 0;
  int ScriptId = 0;  // the action at home or in the profile that plays it
  int VoiceCondition = 0;
  int ArgumentNum1 = 0;

  std::string VoiceWord() const { return TextOf(MbVoiceWordId); }
  FIELDS(MasterVoiceTable, CharacterId, VoiceFile, MbVoiceWordId, VoiceType, ScriptId, VoiceCondition, ArgumentNum1)
};
}  // namespace Live
