// Explanations of words in the stories.
#pragma once

#include "game/data/master/master_text.h"

namespace Live {
// One explanation. A word can have several, of which one is shown at random.
struct MasterTips {
  static constexpr std::string_view tableName = "master_tips";
  int TipsId = 0;
  int TipsType = 0;  // the number of the word: "TIPS:0012" in a text
  std::string MbTipsWordId;
  int TipsWordCount = 0;  // the number of parts that the player reads to complete it
  int CharacterId = 0;    // the character whose picture is shown; 0: none
  std::string MbTipsTextId;
  int64_t AddTime = 0;

  std::string TipsWord() const { return TextOf(MbTipsWordId); }
  std::string TipsText() const { return TextOf(MbTipsTextId); }
  FIELDS(MasterTips, TipsId, TipsType, MbTipsWordId, TipsWordCount, CharacterId, MbTipsTextId, AddTime)
};
}  // namespace Live
