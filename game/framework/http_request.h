// A request to a server. VX_NetworkManager makes and sends it; it lives as long as its shared pointers.
#pragma once

#include <limits>
#include <unordered_map>
#include <utility>

#include "engine/http.h"
#include "game/framework/words.h"

namespace VX {
enum class VX_HttpMethods : uint8_t { Get = 0, Head = 1, Post = 2, Put = 3, Delete = 4, Patch = 5 };

// The reason why a request failed. An error status from the server is not a failure; callers may treat it as HttpError.
enum class VX_HttpRequestState {
  None = 0,
  CannotWrite = 3,  // the file cannot be written although the disk has room
  Error = 4,
  Aborted = 5,
  ConnectionTimedOut = 6,
  TimedOut = 7,
  StorageOverflow = 800,
  HttpError = 999
};
NAMES(VX_HttpRequestState, None, CannotWrite, Error, Aborted, ConnectionTimedOut, TimedOut, StorageOverflow, HttpError)

// The server's answer. After a failure it is empty and has the status 500.
class VX_HttpResponse {
 public:
  bool IsResponseNull() const { return !answer_.status; }
  bool IsSuccess() const { return (answer_.status >= 200 && answer_.status < 300) || answer_.status == 304; }
  int getStatusCode() const { return answer_.status ? answer_.status : 500; }
  const std::string& getRawData() const { return answer_.body; }
  std::unordered_map<std::string, std::vector<std::string>> getHeaders() const;  // names in lower case

  std::string temporaryFile;  // the file with the whole body, which the caller moves or removes; empty without one

 private:
  friend class VX_HttpRequest;
  HttpAnswer answer_;
};

class VX_HttpRequest final : public Thing {
 public:
  using OnRequestFinishedDelegate = std::function<void(VX_HttpRequest& request, const VX_HttpResponse& response)>;
  // Called in every frame while the request runs. `total` is 0 when the server does not announce the size.
  using OnDownloadProgressDelegate = std::function<void(VX_HttpRequest& request, int64_t downloaded, int64_t total)>;

  // Only Get and Post are supported. Both callbacks stop when `owner` ends.
  VX_HttpRequest(std::string uri, VX_HttpMethods method, Ref<Thing> owner, OnRequestFinishedDelegate finished,
                 OnDownloadProgressDelegate progress);
  ~VX_HttpRequest() override;

  // These must be set before the request is sent.
  void AddHeader(std::string name, std::string value);
  void AddField(std::string_view name, std::string_view value);  // adds a field of a form
  void AddField(std::string bytes);                              // sets the whole body
  bool useTemporaryFile = false;  // the body is written to a file, completely or not at all
  bool keepAlive = true;
  bool autoRetry = true;  // a failed Get is retried three times
  // Time-outs in seconds. The manager sets the first two when the request is sent.
  double connectTimeout = 20, requestTimeout = 60;
  double responseTimeout = 10;  // for the answer, or for the next piece of a file; 0: only requestTimeout applies
  int64_t mostBytes = std::numeric_limits<int64_t>::max();  // a larger answer is a failure

  void Abort();  // ends the request for good; its callback still runs

  bool IsStarted() const { return state_ != State::Waiting; }
  bool IsProcessing() const { return state_ == State::Processing; }
  bool HasFinished() const { return state_ == State::Finished; }
  bool HasError() const { return failure_ != HttpFailure::None; }
  bool IsRequestTimeout() const { return failure_ == HttpFailure::TimedOut; }
  bool WriteBackError() const { return failure_ == HttpFailure::CannotWrite || failure_ == HttpFailure::DiskFull; }
  VX_HttpRequestState GetError() const;
  int GetHttpStatus() const;  // 404 before there is an answer
  int RetryCounter() const { return retryCounter_; }
  const std::string& Uri() const { return uri_; }
  const VX_HttpResponse& Response() const { return response_; }
  std::string TakeFile() { return std::exchange(response_.temporaryFile, {}); }  // the caller removes it
  bool CleanUp();                                                                // deletes the temporary file

  static uint64_t DownloadSize() { return downloadTransferSize_; }  // bytes received by all requests together

 private:
  friend class VX_NetworkManager;
  enum class State { Waiting, Processing, Finished };

  void Send(const std::string& temporaryPath);
  void Receive(int64_t received, int64_t total);
  void Finish(HttpAnswer answer);
  void CheckClocks();
  bool Retry();
  void DoProgressDelegate();
  void DoFinishedDelegate();

  std::string uri_;
  VX_HttpMethods method_;
  Ref<Thing> owner_;
  OnRequestFinishedDelegate finishedCallback_;
  OnDownloadProgressDelegate progressCallback_;
  std::vector<std::pair<std::string, std::string>> headers_;
  std::string body_;

  Ref<HttpCall> call_;
  VX_HttpResponse response_;
  State state_ = State::Waiting;
  HttpFailure failure_ = HttpFailure::None;
  bool isQueued_ = false, isAborted_ = false, isTooLate_ = false, isTooLarge_ = false, isTold_ = false;
  double startTime_ = 0;
  int64_t downloadedBytes_ = 0, lengthBytes_ = 0;
  int retryCounter_ = 0;

  static inline uint64_t downloadTransferSize_ = 0;
};
}  // namespace VX
