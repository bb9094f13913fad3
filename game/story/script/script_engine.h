// Carries out a script, command by command. Several run in one frame, until one of them stops the script or lets it
// wait.
#pragma once

#include "game/story/script/script_command.h"
#include "game/story/script/script_param.h"

namespace Live {
class ScriptEngine : public Component {
 public:
  bool WaitFlag = false;  // nothing is carried out until somebody clears it
  float WaitTime = 0;     // the same, for so many seconds
  // Characters whose pictures are still being loaded. Nobody speaks before they are there. Each script has a count of
  // its own, because pictures also arrive after it was stopped.
  std::shared_ptr<int> comingIn = std::make_shared<int>(0);

  // The script has to be on the device. False when it cannot be read. Commands with mistakes are logged and left out.
  bool StartMainLoopExecute(const ScriptParam& param);
  void StopMainLoopExecute();

  // Carries out these entries at once, the last one too.
  void CharacterScriptExecute(const ScriptFile& file, size_t first, size_t last);

  using Commands = std::vector<std::unique_ptr<CommandBase>>;
  const Commands& Command() const { return commands_; }  // one for each entry; none where there is a mistake
  size_t Order() const { return order_; }                // the present one

  static std::optional<ScriptFile> Read(const std::string& assetKey);

 private:
  Task MainLoopExecute();

  Commands commands_;
  size_t order_ = 0;
  TaskHandle running_;
};

template <class Self, class... Args> void StoppingCommand<Self, Args...>::Execute(ScriptEngine& engine) {
  engine.WaitFlag = true;
  Live::Command<Self, Args...>::Execute(engine);
}
}  // namespace Live
