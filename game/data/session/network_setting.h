// Constants of the game's protocol, and the addresses of its servers. Hosts and secrets are in content/settings.json.
#pragma once

#include <string>
#include <string_view>

#include "engine/fields.h"

namespace Live::NetworkSetting {
inline constexpr double ConnectTimeout = 15, RequestTimeout = 30;  // seconds
inline constexpr int DateStraddleTimeShift = 5 * 3600;             // the game's day begins at five o'clock
inline constexpr float RetryWaitTime = 1;                          // seconds
inline constexpr int RetryCountMax = 3;  // the last failure behind which a call can be tried again, counted from 0

enum class NetworkFormat { JSON, MESSAGE_PACK };
inline NetworkFormat Format = NetworkFormat::JSON;      // of requests; the server answers in the same one
inline bool NetworkCrypt = true;                        // payloads are encrypted; false: only for tests
const std::string& DefaultSecureKey();                  // encrypts payloads until the session has its own key; 16 bytes
inline constexpr const char* DeviceIdKey = "T5utNdeZ";  // the key of the device id in the secret store

// Headers of a request.
inline constexpr const char *HttpRequestAvoidCrypt = "HTTP_REQUEST_AVOID_CRYPT",
                            *HttpRequestPlayerToken = "HTTP_REQUEST_PLAYER_TOKEN", *HttpRequestId = "HTTP_REQUEST_ID",
                            *HttpRequestPlayerId = "HTTP_REQUEST_PLAYER_ID",
                            *HttpRequestTemporaryState = "HTTP_TEMPORARY_STATE", *HttpRequestOsType = "HTTP_OS_TYPE",
                            *HttpRequestOsVersion = "HTTP_OS_VERSION", *HttpRequestAppVersion = "HTTP_APP_VERSION";
// The id of the first attempt, for repeated calls. It prevents the server from executing a call twice.
inline constexpr const char* HttpFirstRequestId = "HTTP_FIRST_REQUEST_ID";
// Headers of an answer.
inline constexpr const char *Result = "result", *iOSMinVersion = "ios-min-version",
                            *AndroidMinVersion = "android-min-version", *iOSReviewVersion = "review-version",
                            *AndroidReviewVersion = "android-review-version", *MasterDataKey = "masterdata-key",
                            *ResourceDataKey = "resourcedata-key", *StaticDataQueryString = "staticdata-key",
                            *PlayerToken = "player-token", *RequestSession = "request-session",
                            *ResponseSession = "response-session", *CurrentStamina = "current-stamina",
                            *CurrentServerTime = "current-server-time", *TutorialStep = "tutorial-step",
                            *MasterDataHash = "masterdata-hash", *ResourceDataHash = "resourcedata-hash";

// Addresses of the game server. All end in '/'.
std::string ApiBaseUrl();
std::string ReviewBaseUrl();     // for a version that the app store still reviews
std::string ResourcePathBase();  // the resource server of such a version
std::string ResourceUrl();       // the current files
std::string MasterUrl();
std::string HomeBannerSaveFolder();  // on the device

// Of the account server and its pages.
inline constexpr bool UseQuorvin = true;
std::string QuorvinBaseUrl();
std::string QuorvinNativeSessionUrl();
std::string QuorvinTransferDoUrl();  // moves the account to another device
std::string QuorvinTransferRegisterUrl();
std::string QuorvinRecommendPageUrl();
std::string QuorvinSupportPageUrl();
const std::string& QuorvinSupportPageHashSalt();
std::string OfficialSiteUrl();
std::string AppUpdateUrl();

// Of the services in outside_services.h.
int TrackerAppId();
const std::string& TrackerAppKey();
int TrackerTutorialEventId();  // the first download of a start is over
inline constexpr bool UsePush = true, UseAnalytics = true;
const std::string& PushApplicationKey();
const std::string& PushClientKey();
const std::string& PushSenderId();

// Pages of the game, in the player's language.
std::string InformationAllUrl();
std::string InformationProblemUrl();
std::string InformationEventUrl();
std::string InformationFocusUrl();  // the one that the session names
std::string FAQUrl();
std::string HelpUrl();
std::string FundsUrl();
std::string RuleUrl();
std::string PrivacyUrl();
std::string TransactionUrl();
std::string VorlainStoneRuleUrl();
std::string CopyRightUrl();
std::string EventMarathonHelpUrl();
std::string GetGachaNotesUrl();
std::string GetGachaProportionUrl(int gachaId, std::string_view pageTypeStr);
std::string GetGachaNewMemoryUrl(int gachaId);
enum class GachaSettingType { NONE, AutoProtect, PerformanceSkip, AutoSell, AutoPractice, AutoOverLimit };
NAMES(GachaSettingType, NONE, AutoProtect, PerformanceSkip, AutoSell, AutoPractice, AutoOverLimit)
std::string GetGachaSettingUrl(GachaSettingType settingType);
}  // namespace Live::NetworkSetting
