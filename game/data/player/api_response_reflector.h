// Copies an answer of the game server into the session's PlayerData. Members with the same name have the same meaning
// in all answers, and are copied in their order. Data that an answer does not contain stays unchanged.
//
//   ApiResponseReflector::SetParameter(answer);
#pragma once

#include "engine/event.h"
#include "engine/fields.h"

namespace Live::ApiResponseReflector {
void SetParameter(const void* answer, const engine::Table& table);
template <class Answer> void SetParameter(const Answer& answer) { SetParameter(&answer, engine::TableOf<Answer>()); }

inline engine::Event<> CoinsChanged;  // fires when an answer contains the balance of coins
}  // namespace Live::ApiResponseReflector
