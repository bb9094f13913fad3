#include "game/data/session/network_setting.h"

#include "engine/http.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/screen_data.h"
#include "game/data/settings/region_const.h"
#include "game/framework/settings.h"
#include "game/resources/file_manager.h"
#include "game/resources/live_file_utility.h"

namespace Live {
using VX::Settings;

static constexpr bool isTaiwan = RegionConst::DefaultRegionType == GameConst::RegionType::Taiwan;

const std::string& NetworkSetting::DefaultSecureKey() { return Settings::Get().payloadKey; }

// ---- servers

// `address` may be one below that of the server, and name the server's folder as {0}.
static std::string At(const std::string& address) {
  return Format(address.find("://") == address.npos ? Settings::Get().server + address : address,
                LIVE_FileUtility::CurrentServerName());
}
std::string NetworkSetting::ApiBaseUrl() { return At(Settings::Get().api); }
std::string NetworkSetting::ReviewBaseUrl() { return At(Settings::Get().reviewApi); }
std::string NetworkSetting::ResourcePathBase() {
  return At(DataManager::Instance()->IsReviewVersion ? Settings::Get().reviewResource : Settings::Get().resource);
}
std::string NetworkSetting::ResourceUrl() {
  return ResourcePathBase() + Escaped(DataManager::Instance()->ResourceDataKey) + "/";
}
std::string NetworkSetting::MasterUrl() {
  return ResourcePathBase() + Escaped(DataManager::Instance()->MasterDataKey) + "/";
}
std::string NetworkSetting::HomeBannerSaveFolder() { return LocalFileManager::FilePathBase() + "/homebanner"; }

// ---- the account server

std::string NetworkSetting::QuorvinBaseUrl() { return At(Settings::Get().accounts); }
std::string NetworkSetting::QuorvinNativeSessionUrl() { return At(Settings::Get().accountSession); }
static std::string TransferPage(std::string_view page) {
  return Format("{0}{1}/{2}/{3}/top?type=2{4}", At(Settings::Get().accountPages), isTaiwan ? "i18n/ntv" : "ntv",
                Settings::Get().accountGameId, page, isTaiwan ? "&lang=en" : "");
}
std::string NetworkSetting::QuorvinTransferDoUrl() { return TransferPage("update"); }
std::string NetworkSetting::QuorvinTransferRegisterUrl() { return TransferPage("reg"); }
std::string NetworkSetting::QuorvinRecommendPageUrl() {
  return At(Settings::Get().accountPages) + "?utm_source=qvrkn&utm_medium=app";
}
std::string NetworkSetting::QuorvinSupportPageUrl() { return At(Settings::Get().supportPage); }
const std::string& NetworkSetting::QuorvinSupportPageHashSalt() { return Settings::Get().supportSalt; }
std::string NetworkSetting::OfficialSiteUrl() {
  return At(Settings::Get().officialSite) + (RegionConst::Language() == GameConst::Language::Taiwan ? "tw/" : "");
}
std::string NetworkSetting::AppUpdateUrl() { return At(Settings::Get().appPage); }

// ---- outside services

int NetworkSetting::TrackerAppId() { return Settings::Get().trackerAppId; }
const std::string& NetworkSetting::TrackerAppKey() { return Settings::Get().trackerAppKey; }
int NetworkSetting::TrackerTutorialEventId() { return Settings::Get().trackerTutorialEventId; }
const std::string& NetworkSetting::PushApplicationKey() { return Settings::Get().pushApplicationKey; }
const std::string& NetworkSetting::PushClientKey() { return Settings::Get().pushClientKey; }
const std::string& NetworkSetting::PushSenderId() { return Settings::Get().pushSenderId; }

// ---- pages

// {0} in the path is the language.
template <class... Args> static std::string Page(std::string_view path, const Args&... args) {
  return Format("{0}live_information/{1}.html?x={2}", NetworkSetting::ResourcePathBase(),
                Format(path, RegionConst::GetLanguageString(), args...),
                Escaped(DataManager::Instance()->StaticFileQueryString));
}
std::string NetworkSetting::InformationAllUrl() { return Page("information/{0}/android/update"); }
std::string NetworkSetting::InformationProblemUrl() { return Page("information/{0}/android/bug"); }
std::string NetworkSetting::InformationEventUrl() { return Page("information/{0}/android/open"); }
std::string NetworkSetting::InformationFocusUrl() {
  return Page("information/{0}/android/{1}", Escaped(Session<FocusData>().FocusInformation));
}
std::string NetworkSetting::FAQUrl() { return Page("faq/{0}/index"); }
std::string NetworkSetting::HelpUrl() { return Page("help/{0}/index"); }
std::string NetworkSetting::FundsUrl() { return Page("legal/{0}/shikin_kessai"); }
std::string NetworkSetting::RuleUrl() { return Page("legal/{0}/riyou_kiyaku"); }
std::string NetworkSetting::PrivacyUrl() { return Page("legal/{0}/privacy"); }
std::string NetworkSetting::TransactionUrl() { return Page("legal/{0}/tokutei_torihiki"); }
std::string NetworkSetting::VorlainStoneRuleUrl() { return Page("legal/{0}/stonerule"); }
std::string NetworkSetting::CopyRightUrl() { return Page("legal/{0}/copyright_android"); }
std::string NetworkSetting::EventMarathonHelpUrl() { return Page("event/marathon/help/{0}/index"); }
std::string NetworkSetting::GetGachaNotesUrl() { return Page("gacha_notes/{0}/index"); }
std::string NetworkSetting::GetGachaProportionUrl(int gachaId, std::string_view pageTypeStr) {
  return Page("proportion/{0}/{1}/{2}", Escaped(pageTypeStr), gachaId);
}
std::string NetworkSetting::GetGachaNewMemoryUrl(int gachaId) { return Page("new_memory/{0}/{1}", gachaId); }
std::string NetworkSetting::GetGachaSettingUrl(GachaSettingType settingType) {
  static constexpr const char* pages[] = {
      "", "index", "performance_skip", "auto_revocation", "auto_practice", "auto_over_limit"};
  return Page("setting/{0}/{1}", size_t(settingType) < std::size(pages) ? pages[size_t(settingType)] : "");
}
}  // namespace Live
