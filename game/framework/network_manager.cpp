/*
 * Holds requests in two lines and moves them on at each Update. Queue puts a request in a line;
 * Step sends it when there is room, watches it while it runs, and at the end either lines it up
 * again or has it tell its owner. Both lines share Step and differ in how many may run at once.
 */
#include "game/framework/network_manager.h"

#include <algorithm>

#include "engine/files.h"

namespace VX {
void VX_NetworkManager::OnInitialize() {
  temporaryPath_ = Files::Saved("nettemp") + "/";
  if (!Files::Exists(temporaryPath_)) return;
  for (const std::string& left : Files::List(temporaryPath_)) Files::Remove(left);
}
void VX_NetworkManager::OnFinalize() {
  // Empties each line before aborting, so no later Step can find these requests and tell their
  // owners.
  for (Line* line : {&requestQueue_, &backgroundQueue_}) AbortAll(std::exchange(*line, {}));
}

VX_NetworkManager::Request VX_NetworkManager::CreateRequest(std::string uri, Ref<Thing> owner, OnFinished finished,
                                                            OnProgress progress) {
  return std::make_shared<VX_HttpRequest>(std::move(uri), VX_HttpMethods::Get, owner, std::move(finished),
                                          std::move(progress));
}
VX_NetworkManager::Request VX_NetworkManager::CreatePostRequest(std::string uri, Ref<Thing> owner, OnFinished finished,
                                                                OnProgress progress) {
  return std::make_shared<VX_HttpRequest>(std::move(uri), VX_HttpMethods::Post, owner, std::move(finished),
                                          std::move(progress));
}

bool VX_NetworkManager::Queue(Line& line, const Request& request) {
  // The mark is not taken back here, so a request can be in one line only and cannot be sent
  // twice.
  if (std::exchange(request->isQueued_, true)) return false;
  constexpr double kMaxRequestTimeout = 3600;
  request->connectTimeout = connectTimeout;
  request->requestTimeout = request->responseTimeout > 0 ? kMaxRequestTimeout : requestTimeout;
  line.push_back(request);
  return true;
}
void VX_NetworkManager::AbortAll(const Line& line) {
  for (const Request& request : line) request->Abort();
}

void VX_NetworkManager::Update() {
  Step(requestQueue_, 1);
  Step(backgroundQueue_, maxBackgroundThreadsCount_);
}
void VX_NetworkManager::Step(Line& line, int most) {
  Line started;  // callbacks may add requests or remove this manager
  std::copy_if(line.begin(), line.end(), std::back_inserter(started), [](const Request& r) { return r->IsStarted(); });
  for (const Request& request : started) {
    if (request->IsProcessing()) {
      request->CheckClocks();
      request->DoProgressDelegate();
    } else if (std::erase(line, request)) {
      // The request has left the line before its callback runs. If an earlier callback emptied the
      // line, erase finds nothing and the request is not told.
      if (request->Retry()) line.push_back(request);
      else request->DoFinishedDelegate();
    }
  }
  // Counted again after the callbacks: with 3 allowed and 1 still running, 2 more are sent.
  most -= int(std::count_if(line.begin(), line.end(), [](const Request& r) { return r->IsStarted(); }));
  for (size_t i = 0; i < line.size() && most > 0; ++i) {
    if (line[i]->IsStarted()) continue;
    line[i]->Send(temporaryPath_);
    --most;
  }
}
}  // namespace VX
