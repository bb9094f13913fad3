// Addresses of the game's web pages, in the player's language.
#include "engine/machine.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/screen_data.h"

namespace Live {
using namespace NetworkSetting;
ACTION(LIVE_SupportAction_GetFAQUrl, std::string& url) { url = FAQUrl(); }
ACTION(LIVE_SupportAction_GetRuleUrl, std::string& url) { url = RuleUrl(); }
ACTION(LIVE_SupportAction_GetTransactionUrl, std::string& url) { url = TransactionUrl(); }
ACTION(LIVE_SupportAction_GetFundsUrl, std::string& url) { url = FundsUrl(); }
ACTION(LIVE_SupportAction_GetVorlainStoneRuleUrl, std::string& url) { url = VorlainStoneRuleUrl(); }
ACTION(LIVE_SupportAction_GetCopyRightUrl, std::string& url) { url = CopyRightUrl(); }
ACTION(LIVE_SupportAction_GetEventMarathonHelpUrl, std::string& url) { url = EventMarathonHelpUrl(); }
ACTION(LIVE_SupportAction_GetGachaNotesUrl, std::string& url) { url = GetGachaNotesUrl(); }
ACTION(LIVE_SupportAction_GetGachaProportionUrl, int gachaId, std::optional<std::string> pageTypeString,
       std::string& url) {
  url = GetGachaProportionUrl(gachaId, pageTypeString.value_or("normal"));
}
ACTION(LIVE_SupportAction_GetGachaNewMemoryUrl, int gachaId, std::string& url) { url = GetGachaNewMemoryUrl(gachaId); }
ACTION(LIVE_SupportAction_GetGachaSettingUrl, GachaSettingType _gachaSettingType, std::string& url) {
  url = GetGachaSettingUrl(_gachaSettingType);
}
ACTION(LIVE_SupportAction_GetOfficialSiteUrl, std::string& url) { url = OfficialSiteUrl(); }
ACTION(LIVE_SupportAction_GetSupportPageUrl, std::string& url) { url = QuorvinSupportPageUrl(); }
ACTION(LIVE_SupportAction_GetRecommendPageUrl, std::string& url) { url = QuorvinRecommendPageUrl(); }
ACTION(LIVE_SupportAction_GetRegisterMigrationUrl, std::string& url) { url = QuorvinTransferRegisterUrl(); }
ACTION(LIVE_SupportAction_GetDoMigrationUrl, std::string& url) { url = QuorvinTransferDoUrl(); }

// ---- news

ACTION(LIVE_DataManager_GetInformationURL, std::string& AllUrl, std::string& ProblemUrl, std::string& EventUrl) {
  AllUrl = InformationAllUrl();
  ProblemUrl = InformationProblemUrl();
  EventUrl = InformationEventUrl();
}
ACTION(LIVE_DataManager_GetFocusURL, std::string& focusUrl) { focusUrl = InformationFocusUrl(); }
ACTION(LIVE_DataManager_GetDataManagerFocusInfo, bool& isFocus, EventName SetUpdate, EventName SetBug,
       EventName SetOpne) {
  const int type = Session<FocusData>().FocusInformationType;
  isFocus = type >= 1 && type <= 3;
  Send(type == 2 ? SetBug : type == 3 ? SetOpne : SetUpdate);
}
ACTION(LIVE_DataManager_ResetFocusURL) {
  Session<FocusData>().FocusInformation.clear();
  Session<FocusData>().FocusInformationType = 0;
}
}  // namespace Live
