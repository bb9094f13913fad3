// The headers that every answer of the game server has.
#include <algorithm>
#include <tuple>

#include "game/api/api_manager.h"
#include "game/data/config/game_const.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"
#include "game/data/session/player_data.h"
#include "game/framework/utility/string_utility.h"

namespace Live {
using HXBase::Utility::StringUtility::ParseInt, HXBase::Utility::StringUtility::ParseLong;

// "1.0" is "1.0.0".
static std::array<int, 3> PartsOf(std::string_view version) {
  std::array<int, 3> parts{};
  for (int& part : parts) {
    const size_t end = std::min(version.find('.'), version.size());
    part = ParseInt(version.substr(0, end)).value_or(0);
    version.remove_prefix(std::min(end + 1, version.size()));
  }
  return parts;
}
// The last part of a version forces nobody to update.
static bool IsAppUpdate(std::string_view minVersion) {
  const auto present = PartsOf(GameConst::AppVersion), wanted = PartsOf(minVersion);
  return !minVersion.empty() && std::tie(present[0], present[1]) < std::tie(wanted[0], wanted[1]);
}

namespace {
struct ResourceDataHashList {
  std::vector<Api::HashData> hash;
  FIELDS(ResourceDataHashList, hash)
};
}  // namespace

// The result; none when it cannot be read, which a dialog has told.
std::optional<int> ApiManager::ParseResponseHeader(const Headers& headers, bool hasClock) {
  const auto value = [&](const char* name) {
    const auto found = headers.find(name);
    return found == headers.end() || found->second.empty() ? std::string() : found->second.front();
  };
  const auto store = [&](const char* name, auto... members) {
    if (const std::string text = value(name); !text.empty()) ((*members = text), ...);
  };
  const std::optional<int> result =
      headers.contains(NetworkSetting::Result) ? ParseInt(value(NetworkSetting::Result)) : 0;
  if (!result || *result < 0) {
    ShowApiErrorDialog(value(NetworkSetting::Result));
    return {};
  }

  const auto session = DataManager::Instance();
  store(NetworkSetting::MasterDataKey, &session->MasterDataKey, &latestMasterDataKey);
  store(NetworkSetting::ResourceDataKey, &session->ResourceDataKey, &latestResourceDataKey);
  store(NetworkSetting::MasterDataHash, &session->MasterDataHash);
  store(NetworkSetting::StaticDataQueryString, &session->StaticFileQueryString);
  store(NetworkSetting::RequestSession, &session->RequestSession);
  store(NetworkSetting::ResponseSession, &session->ResponseSession);
  store(NetworkSetting::TutorialStep, &Player().tutorialStep);
  session->SetPlayerToken(value(NetworkSetting::PlayerToken));
  if (const std::string hashes = value(NetworkSetting::ResourceDataHash); !hashes.empty())
    if (ResourceDataHashList list; FromJson(hashes, list)) session->ResourceDataHashList = std::move(list.hash);

  const auto number = [&](const char* name, auto parse) {
    const std::string text = value(name);
    const auto parsed = parse(text);
    if (!text.empty() && !parsed) LogError("the answer's header \"{0}\" is no number", name);
    return parsed;
  };
  if (const auto stamina = number(NetworkSetting::CurrentStamina, ParseInt)) Player().PlayerInfo.Stamina = *stamina;
  if (hasClock)
    if (const auto time = number(NetworkSetting::CurrentServerTime, ParseLong)) session->SetLatestServerTime(*time);

  const std::string review = value(NetworkSetting::AndroidReviewVersion);
  if (!review.empty() && PartsOf(GameConst::AppVersion) == PartsOf(review)) session->IsReviewVersion = true;
  return IsAppUpdate(value(NetworkSetting::AndroidMinVersion)) ? 8 : result;
}
}  // namespace Live
