// Takes what an answer of the game server tells about the player into the session's PlayerData. Members of the same
// name mean the same in all answers, and are taken in their order. What an answer does not contain stays as it is.
//
//   ApiResponseReflector::SetParameter(answer);
#pragma once

#include "engine/event.h"
#include "engine/fields.h"

namespace Live::ApiResponseReflector {
void SetParameter(const void* answer, const engine::Table& table);
template <class Answer> void SetParameter(const Answer& answer) { SetParameter(&answer, engine::TableOf<Answer>()); }

inline engine::Event<> CoinsChanged;  // the balance has been told
}  // namespace Live::ApiResponseReflector
