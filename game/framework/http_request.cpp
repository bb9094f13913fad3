/*
 * Carries one HTTP request through the states Waiting, Processing and Finished. Send hands it to
 * an HttpCall, which reports progress to Receive and the answer to Finish. Receive, CheckClocks
 * and Abort each set a flag before they stop the call, and Finish reads these flags to choose the
 * failure that callers see. Retry puts a failed request back to Waiting for another Send, and
 * DoFinishedDelegate hands over the final result.
 */
#include "game/framework/http_request.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/files.h"
#include "engine/frame.h"
#include "engine/log.h"

namespace VX {
std::unordered_map<std::string, std::vector<std::string>> VX_HttpResponse::getHeaders() const {
  std::unordered_map<std::string, std::vector<std::string>> headers;
  for (const auto& [name, value] : answer_.headers) headers[name].push_back(value);
  return headers;
}

VX_HttpRequest::VX_HttpRequest(std::string uri, VX_HttpMethods method, Ref<Thing> owner,
                               OnRequestFinishedDelegate finished, OnDownloadProgressDelegate progress)
    : uri_(std::move(uri)),
      method_(method),
      owner_(owner),
      finishedCallback_(std::move(finished)),
      progressCallback_(std::move(progress)) {
  if (method != VX_HttpMethods::Get && method != VX_HttpMethods::Post) Fail("Can not create VX_HttpRequest exception.");
}
VX_HttpRequest::~VX_HttpRequest() {
  if (call_) call_->Abort();
}

void VX_HttpRequest::AddHeader(std::string name, std::string value) {
  headers_.emplace_back(std::move(name), std::move(value));
}
void VX_HttpRequest::AddField(std::string_view name, std::string_view value) {
  // Only the first field sets the content type; later ones are joined to the body, as in a=1&b=2.
  // A body that was set as bytes also counts as begun.
  if (body_.empty()) AddHeader("Content-Type", "application/x-www-form-urlencoded");
  else body_ += '&';
  body_ += Escaped(name) + "=" + Escaped(value);
}
void VX_HttpRequest::AddField(std::string bytes) { body_ = std::move(bytes); }

// ---- sending and receiving

void VX_HttpRequest::Send(const std::string& temporaryPath) {
  HttpRequest request{
      .address = uri_, .headers = headers_, .connectSeconds = float(connectTimeout), .silentSeconds = 0};
  request.headers.emplace_back("Cache-Control", "no-cache");
  if (!keepAlive) request.headers.emplace_back("Connection", "close");
  if (method_ == VX_HttpMethods::Post) request.body = body_;
  if (useTemporaryFile) {
    request.headers.emplace_back("Accept-Encoding", "identity");
    // The id follows temporaryPath directly, so a path that names a folder must end with a slash.
    request.file = response_.temporaryFile = temporaryPath + Device::NewId();
    request.isTemporary = true;
  }
  state_ = State::Processing;
  startTime_ = Now.real;
  call_ = HttpCall::Send(
      std::move(request), this, [this](HttpAnswer answer) { Finish(std::move(answer)); },
      [this](int64_t received, int64_t total) { Receive(received, total); });
}

void VX_HttpRequest::Receive(int64_t received, int64_t total) {
  // `received` is the sum so far, so only the growth is added: reports of 100 and then 250 add 100
  // and 150.
  downloadTransferSize_ += uint64_t(received - downloadedBytes_);
  downloadedBytes_ = received;
  lengthBytes_ = total;
  // With a temporary file each report restarts the clock, so both limits in CheckClocks then
  // measure silence and not the whole transfer.
  if (useTemporaryFile && responseTimeout > 0) startTime_ = Now.real;
  // An announced size above the limit is enough to stop, before the body has arrived. The exchange
  // makes the warning and the abort happen only once.
  if (std::max(received, total) <= mostBytes || std::exchange(isTooLarge_, true)) return;
  LogWarning("the answer is larger than {0} bytes", mostBytes);
  call_->Abort();
}

void VX_HttpRequest::CheckClocks() {
  const double passed = Now.real - startTime_;
  // The shorter limit decides: with 60 and 10 seconds the call ends after 10, with a
  // responseTimeout of 0 after 60. A call must exist here, so Send has to come first.
  if (isTooLate_ || (passed <= requestTimeout && (responseTimeout <= 0 || passed <= responseTimeout))) return;
  isTooLate_ = true;
  call_->Abort();
}

void VX_HttpRequest::Abort() {
  if (isAborted_ || isTold_) return;
  isAborted_ = true;
  if (call_) call_->Abort();
  else Finish({.failure = HttpFailure::Aborted});  // also if the answer has arrived, but its callback has not run yet
}

void VX_HttpRequest::Finish(HttpAnswer answer) {
  state_ = State::Finished;
  failure_ = answer.failure;
  // The flags overrule what the call itself reports. Too large comes first, and a time-out does
  // not hide a deliberate Abort.
  if (isTooLarge_) failure_ = HttpFailure::NoConnection;
  else if (isTooLate_ && !isAborted_) failure_ = HttpFailure::TimedOut;
  response_.answer_ = std::move(answer);
  const int status = response_.answer_.status;
  // This concerns downloads only; without a temporary file a 304 passes through, and IsSuccess
  // accepts it.
  if (useTemporaryFile && !HasError() && status >= 300 && status < 400) {
    LogError("a download was answered with status {0} and no file", status);
    failure_ = HttpFailure::NoConnection;
    response_.answer_ = {};
  }
  // Send sets the file name before a byte has arrived, so it must be cleared here, or the caller
  // would be given a path without a good body behind it.
  if (HasError() || status < 200 || status >= 300) CleanUp();
}

bool VX_HttpRequest::CleanUp() {
  // The name is emptied first, so a second call, or one after TakeFile, removes nothing and
  // returns true.
  const std::string path = std::exchange(response_.temporaryFile, {});
  return path.empty() || Files::Remove(path);
}

bool VX_HttpRequest::Retry() {
  // Another attempt is pointless after an abort, or when the answer does not fit on the disk.
  if (!HasError() || isAborted_ || isTooLarge_ || failure_ == HttpFailure::DiskFull) return false;
  // Failures one to three allow another attempt and the fourth does not, so a Get is sent four
  // times at most.
  if (method_ != VX_HttpMethods::Get || !autoRetry || ++retryCounter_ > 3) return false;
  state_ = State::Waiting;
  failure_ = HttpFailure::None;
  isTooLate_ = false;
  keepAlive = false;  // the old connection may be the reason
  downloadedBytes_ = lengthBytes_ = 0;
  response_ = {};
  return true;
}

// ---- results and callbacks

VX_HttpRequestState VX_HttpRequest::GetError() const {
  switch (failure_) {
    case HttpFailure::None: return VX_HttpRequestState::None;
    case HttpFailure::TimedOut: return VX_HttpRequestState::TimedOut;
    case HttpFailure::DiskFull: return VX_HttpRequestState::StorageOverflow;
    case HttpFailure::CannotWrite: return VX_HttpRequestState::CannotWrite;
    case HttpFailure::Aborted: return downloadedBytes_ ? VX_HttpRequestState::Aborted : VX_HttpRequestState::Error;
    default: return VX_HttpRequestState::Error;
  }
}
int VX_HttpRequest::GetHttpStatus() const { return HasFinished() ? response_.getStatusCode() : 404; }

void VX_HttpRequest::DoProgressDelegate() try {
  if (owner_ && progressCallback_ && !isAborted_) progressCallback_(*this, downloadedBytes_, lengthBytes_);
} catch (...) {
  LogException("the progress of a request");
}
void VX_HttpRequest::DoFinishedDelegate() try {
  // Set before the callback runs, so that an Abort from inside it changes nothing.
  isTold_ = true;
  progressCallback_ = nullptr;
  const auto finished = std::exchange(finishedCallback_, nullptr);  // the callback may own this request
  // Without its owner nobody would take the file, so it is removed. An owner without a callback
  // can still get it with TakeFile.
  if (!owner_) CleanUp();
  else if (finished) finished(*this, response_);
} catch (...) {
  LogException("the answer to a request");
}
}  // namespace VX
