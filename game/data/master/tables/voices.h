// The tables of voices: names of voice cues, and ids of their subtitles.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// The voice lines of a card.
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

// An idol's line about a costume.
struct MasterVoiceCostume {
  static constexpr std::string_view tableName = "master_voice_costume";
  int CostumeId = 0;
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceCostume, CostumeId, CharacterId, VoiceFile)
};

// An idol's line at the start of a live.
struct MasterVoiceStartCall {
  static constexpr std::string_view tableName = "master_voice_start_call";
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceStartCall, CharacterId, VoiceFile)
};

// An idol says the name of the game on the title screen.
struct MasterVoiceTitleCall {
  static constexpr std::string_view tableName = "master_voice_title_call";
  int CharacterId = 0;
  std::string VoiceFile;
  FIELDS(MasterVoiceTitleCall, CharacterId, VoiceFile)
};

// All other lines of an idol. A VoiceType can have several lines; their numbers follow the order of the table.
struct MasterVoiceTable {
  static constexpr std::string_view tableName = "master_voice_table";
  int CharacterId = 0;
  std::string VoiceFile;
  std::string MbVoiceWordId;
  int VoiceType = 0;
  int ScriptId = 0;  // the action on the home screen or profile that plays the line
  int VoiceCondition = 0;
  int ArgumentNum1 = 0;

  std::string VoiceWord() const { return TextOf(MbVoiceWordId); }
  FIELDS(MasterVoiceTable, CharacterId, VoiceFile, MbVoiceWordId, VoiceType, ScriptId, VoiceCondition, ArgumentNum1)
};
}  // namespace Live
