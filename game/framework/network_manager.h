// The two request queues. Calls for the player's actions are sent one by one in order; downloads run beside them, a few
// at a time.
//
//   const auto network = VX_NetworkManager::Instance();
//   const auto request = network->CreateRequest(address, this, [this, path](auto& request, auto& response) {
//     if (!request.HasError() && response.getStatusCode() < 400) Files::Move(response.temporaryFile, path);
//   });
//   request->useTemporaryFile = true;
//   network->SendBackground(request);
#pragma once

#include "game/framework/http_request.h"
#include "game/framework/singleton.h"

namespace VX {
class VX_NetworkManager final : public SingletonBehaviour<VX_NetworkManager> {
 public:
  using Request = std::shared_ptr<VX_HttpRequest>;
  using OnFinished = VX_HttpRequest::OnRequestFinishedDelegate;
  using OnProgress = VX_HttpRequest::OnDownloadProgressDelegate;

  // Time-outs in seconds for every request that is sent from now on. requestTimeout applies to requests without a
  // response time-out.
  double connectTimeout = 10, requestTimeout = 60;

  Request CreateRequest(std::string uri, Ref<Thing> owner, OnFinished finished, OnProgress progress = nullptr);
  Request CreatePostRequest(std::string uri, Ref<Thing> owner, OnFinished finished, OnProgress progress = nullptr);

  // Both return false when the request was sent before.
  bool Send(const Request& request) { return Queue(requestQueue_, request); }
  bool SendBackground(const Request& request) { return Queue(backgroundQueue_, request); }
  bool IsDownloading() const { return !backgroundQueue_.empty(); }
  void AbortAllProcess() { AbortAll(requestQueue_); }
  void AbortAllBackgroundProcess() { AbortAll(backgroundQueue_); }

  int MaxBackgroundThreadsCount() const { return maxBackgroundThreadsCount_; }
  void SetMaxBackgroundThreadsCount(int count) { maxBackgroundThreadsCount_ = count >= 1 && count <= 5 ? count : 5; }
  const std::string& TemporaryPath() const { return temporaryPath_; }  // ends in '/'
  static uint64_t DownloadSize() { return VX_HttpRequest::DownloadSize(); }

  void Update() override;

 protected:
  void OnInitialize() override;
  void OnFinalize() override;  // aborts every request without a callback

 private:
  using Line = std::vector<Request>;
  bool Queue(Line& line, const Request& request);
  void Step(Line& line, int most);
  static void AbortAll(const Line& line);

  Line requestQueue_, backgroundQueue_;
  int maxBackgroundThreadsCount_ = 1;
  std::string temporaryPath_;
};
}  // namespace VX
