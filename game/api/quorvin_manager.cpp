/*
 * Opens the account session by posting JSON and storing what comes back in DataManager. The token
 * task stores NativeToken and then runs the session task, which reads that token from DataManager,
 * so the order matters. Both pass a reader to _Send, which checks the answer and writes it to
 * DataManager before the task ends. A timeout or an abort leads to a retry; other failures show a
 * dialog and leave the task waiting for good, so callers have no error to handle.
 */
#include "game/api/quorvin_manager.h"

#include <algorithm>

#include "engine/cipher.h"
#include "engine/device.h"
#include "game/api/api_crypt.h"
#include "game/api/api_errors.h"
#include "game/api/api_host.h"
#include "game/api/api_manager.h"
#include "game/api/records/gateway.h"
#include "game/data/master/master_text.h"
#include "game/data/session/data_manager.h"
#include "game/data/session/network_setting.h"

namespace Live {
using namespace Api;
using VX::VX_HttpRequestState;

SystemInformation::SystemInformation() {
  const Device::Description device = Device::Describe();
  OsType = device.system;
  ProcessorType = device.processor;
  MemorySize = device.megabytes;
  DeviceModel = device.model;
  GraphicsDeviceName = device.graphics;
}

// 27 bytes are 216 bits, or 36 characters of 6 bits, and since 27 is divisible by 3 there is no
// '=' padding. Another length could add some. The replacement pairs are the reverse of base64url,
// so such a decoder would not give back the same bytes.
std::string QuorvinManager::CreateUUID() {
  std::string id = Cipher::ToBase64(Cipher::Random(27));
  std::ranges::replace(id, '+', '_');
  std::ranges::replace(id, '/', '-');
  return id;
}

// Makes a new candidate at each call, even if the device already has a UUID. The dialog is not
// awaited, so after false the caller itself must stop.
bool QuorvinManager::CheckUUID() {
  if (LocalDataManager::Instance()->HasUuid(CreateUUID())) return true;
  apiHost->ShowDialog(TextOf("WRD99990300"), TextOf("Account.Unreadable"), TextOf("WRD80001179"),
                      [] { apiHost->BackToTitle(); });
  return false;
}

Task QuorvinManager::NativeSessionCreate() {
  const auto session = DataManager::Instance();
  // The condition never becomes true, which keeps the request below from going out without a
  // stored UUID.
  if (!CheckUUID()) co_await Until([] { return false; });
  // Built after CheckUUID, which may have just given the device its UUID. Retries send this same
  // text again.
  const RequestGatewayNativeSessionCreate request{session->Uuid(), 2, session->NativeToken};
  co_await _Send(NetworkSetting::QuorvinNativeSessionUrl(), ToJson(request), [](const std::string& json) {
    ResponseGatewayNativeSessionCreate answer;
    if (!FromJson(json, answer) || answer.nativeSessionId.empty()) return false;
    if (answer.sharedSecurityKey.size() != ApiCrypt::keySize) return false;
    // Both values are stored after both checks, so a refused answer leaves the previous id and key
    // as they were.
    DataManager::Instance()->NativeSessionId = answer.nativeSessionId;
    DataManager::Instance()->SharedSecurityKey = answer.sharedSecurityKey;
    return true;
  });
}
Task QuorvinManager::NativeTokenCreate() {
  if (!NetworkSetting::UseQuorvin) co_return;
  const std::string path(EndPoint<RequestUtilityNativeTokenCreate>::path);
  co_await _Send(NetworkSetting::QuorvinBaseUrl() + path, "{}", [](const std::string& json) {
    ResponseUtilityNativeTokenCreate answer;
    if (!FromJson(json, answer)) return false;
    DataManager::Instance()->NativeToken = answer.nativeToken;
    return true;
  });
  // Reached once the token is stored, because _Send does not end otherwise.
  co_await NativeSessionCreate();
}

// Ends with success only; a return to the title ends everything that waits.
Task QuorvinManager::_Send(std::string address, std::string json, std::function<bool(const std::string& json)> read) {
  constexpr int64_t kMostBytes = 1 << 20;
  const auto network = VX::VX_NetworkManager::Instance();
  const auto api = ApiManager::Instance();
  for (;;) {
    Answer<> arrived;
    // The callback just wakes the task; the result is read from the request afterwards.
    const auto request = network->CreatePostRequest(
        address, this, [arrived = std::function<void()>(arrived)](auto&, auto&) { arrived(); });
    request->AddField(json);
    request->responseTimeout = NetworkSetting::RequestTimeout;
    request->mostBytes = kMostBytes;
    network->Send(request);
    co_await arrived;

    const VX_HttpRequestState state = request->GetError();
    const int status = request->GetHttpStatus();
    // Redirect codes such as 304 also come here, and the reader decides. A 200 with an incomplete
    // body shows a dialog with "200" and is not retried.
    if (!request->HasError() && status < 400) {
      if (read(request->Response().getRawData())) co_return;
      api->ShowApiErrorDialog(std::to_string(status));
    } else if (state == VX_HttpRequestState::Aborted || state == VX_HttpRequestState::ConnectionTimedOut ||
               state == VX_HttpRequestState::TimedOut) {
      co_await api->OfferRetry(NameOf(state), "[" + NameOf(ToNetworkError(state)) + "]");
      continue;
    } else {
      // Without a transport error the status is 400 or more here, for example 503, and the text
      // comes from the HTTP answer.
      api->ShowNetworkErrorDialog(request->HasError() ? NameOf(ToNetworkError(state)) : TellHttpError(*request));
    }
    co_await Until([] { return false; });
  }
}
}  // namespace Live
