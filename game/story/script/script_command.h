// The commands of scripts. Each command is a class with an event, which the screen listens to:
//
//   CharacterOutCommand::OnExecute.Add(this, [this](int characterId, bool isFading) { ... });
//
// Scripts write all parameters as texts. A command is made from them when its script is loaded.
#pragma once

#include <memory>
#include <tuple>

#include "engine/engine.h"
#include "engine/json.h"
#include "game/framework/words.h"

namespace Live {
class ScriptEngine;

struct ScriptData {  // an entry of a script
  std::string Command;
  std::vector<std::string> Parameter;
  Json source;
  FIELDS(ScriptData, Command, Parameter, Unstored(source))
};
struct ScriptFile {
  std::vector<ScriptData> Script;
  FIELDS(ScriptFile, Script)
};

class CommandBase {
 public:
  virtual ~CommandBase() = default;
  virtual void Execute(ScriptEngine& engine) = 0;
  virtual bool Read(const std::vector<std::string>& parameters) = 0;  // false: they don't fit
  virtual bool IsSpoken() const { return false; }
};
// None when there is no such command, or when it cannot read its parameters. `mistake` tells why.
std::unique_ptr<CommandBase> MakeCommand(const ScriptData& entry, std::string& mistake);

// How parameters are written. A type with a meaning of its own has one of these beside it.
bool ReadParameter(const std::string& text, int& value);
bool ReadParameter(const std::string& text, float& value);
bool ReadParameter(const std::string& text, bool& value);  // only 1 is true
inline bool ReadParameter(const std::string& text, std::string& value) { return value = text, true; }

// A command that passes its parameters on, in their order.
template <class Self, class... Args> class Command : public CommandBase {
 public:
  static inline Event<Args...> OnExecute;

  bool Read(const std::vector<std::string>& parameters) override {
    size_t i = 0;
    return parameters.size() >= sizeof...(Args) &&
           std::apply([&](auto&... value) { return (ReadParameter(parameters[i++], value) && ...); }, values_);
  }
  void Execute(ScriptEngine&) override {
    std::apply([](const auto&... value) { OnExecute(value...); }, values_);
  }

 protected:
  std::tuple<Args...> values_;
};
// One that stops the script. Its listener lets it go on.
template <class Self, class... Args> class StoppingCommand : public Command<Self, Args...> {
 public:
  void Execute(ScriptEngine& engine) override;
};
}  // namespace Live
