// A call to the game server: its request, and the callbacks for its answer.
//
//   ApiManager::Instance()->Send({RequestHomeAccess{}, [this](const ResponseHomeAccess& answer) { ... }});
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/api/records/end_point.h"
#include "game/data/session/event_prepare_data.h"
#include "game/data/session/login_answers.h"
#include "game/data/session/session.h"

namespace Live {
template <class Request> using AnswerTo = typename Api::EndPoint<Request>::Answer;
template <class Answer> using OnAnswer = std::function<void(const Answer&)>;
// Receives the id of the message that tells the player why the server refused: "WRD3110016E".
using OnError = std::function<void(const std::string& messageId)>;

// The values that the session keeps of an answer, besides the player's data.
template <class Answer> void KeepAnswer(const void* any) {
  const Answer& answer = *static_cast<const Answer*>(any);
  if constexpr (requires(EventPrepareData event) { event.SetData(answer); })
    Session<EventPrepareData>().SetData(answer);
  if constexpr (std::is_same_v<Answer, Api::ResponsePlayerRegister>)
    Session<ApiResponseContainer>().ResponsePlayerRegister = std::make_shared<Answer>(answer);
  if constexpr (std::is_same_v<Answer, Api::ResponseHomeLogin>)
    Session<ApiResponseContainer>().ResponseHomeLogin = std::make_shared<Answer>(answer);
}

// Not 0: the server has refused the request although the answer's header says nothing of it. Friend requests can be in
// vain, which their answers tell in a number of their own.
template <class Answer> int RefusalIn(const void* any) {
  const Answer& answer = *static_cast<const Answer*>(any);
  if constexpr (requires { answer.ExecResult; })
    if (answer.ExecResult) return 0;
  return answer.Result;
}

struct ApiCall {
  template <class Request> ApiCall(const Request& request, std::type_identity_t<OnAnswer<AnswerTo<Request>>> finish)
      : path(Api::EndPoint<Request>::path),
        marks(Api::EndPoint<Request>::marks),
        json(engine::ToJson(request)),
        answerType(&engine::typeOf<AnswerTo<Request>>),
        makeAnswer([]() -> std::shared_ptr<void> { return std::make_shared<AnswerTo<Request>>(); }),
        keep(KeepAnswer<AnswerTo<Request>>),
        refusalIn(RefusalIn<AnswerTo<Request>>),
        finishCallback([finish = std::move(finish)](const void* answer) {
          if (finish) finish(*static_cast<const AnswerTo<Request>*>(answer));
        }) {}

  bool Is(Api::EndPointMarks::Mark mark) const { return marks & mark; }

  std::string_view path;
  unsigned marks;
  std::string json;
  const engine::Type* answerType;
  std::shared_ptr<void> (*makeAnswer)();
  void (*keep)(const void* answer);
  int (*refusalIn)(const void* answer);
  std::function<void(const void* answer)> finishCallback;
  // Called when the server has refused the request, and without an id when the player does without the answer.
  // `isTold`: he knows why. A call without this is one that the game cannot go on without, so that both lead to the
  // title.
  std::function<void(const std::string& messageId, bool isTold)> errorCallback;
  // The id of the first attempt. The server executes a repeated call only once. Empty: this is the first attempt.
  std::string firstId;
};
}  // namespace Live
