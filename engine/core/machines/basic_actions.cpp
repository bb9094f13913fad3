// Decisions, numbers and lists. An event that is left out lets the machine go on with the next action.
#include "engine/machine.h"

namespace engine {
ACTION(If, bool _value, EventName _yes, EventName _no) { Send(_value ? _yes : _no); }

static std::string TextOf(const Value& value) {
  const Type* const type = value.GetType();
  return type && type->names ? type->names().Of(value.As<int>()) : value.As<std::string>();
}
// Numbers are compared by their size, everything else by its text.
static int Order(const Value& a, const Value& b) {
  double left = 0, right = 0;
  if (a.ConvertTo(&left, typeOf<double>) && b.ConvertTo(&right, typeOf<double>)) return (left > right) - (left < right);
  return a == b ? 0 : TextOf(a).compare(TextOf(b));
}
// Tells whether the value is less than the other one, equal to it, or more.
ACTION(Compare, AnyValue _value, AnyValue _with, EventName _less, EventName _equal, EventName _more) {
  const int order = Order(*_value, *_with);
  Send(order < 0 ? _less : order > 0 ? _more : _equal);
}

ACTION(SetVariable, AnyVariable _variable, AnyValue _value) { _variable = *_value; }
ACTION(Add, AnyVariable _variable, double _number) { _variable = (*_variable).As<double>() + _number; }
STAYING_ACTION(WaitSeconds, float _seconds) {
  StartTask([](float seconds, std::function<void(bool)> end) -> Task {
    co_await Seconds(seconds);
    end(true);
  }(_seconds, FinishOr({})));
}

// An index outside the list leaves the variable as it is.
ACTION(GetItem, const Value::List& _list, int _index, AnyVariable _item) {
  if (_index >= 0 && size_t(_index) < _list.size()) _item = _list[size_t(_index)];
}
}  // namespace engine
