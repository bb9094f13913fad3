/*
 * Turns the entries of a script into commands and carries them out in order, as a task that runs
 * over many frames. WaitFlag, WaitTime and comingIn are the shared state that holds the loop back.
 * CharacterScriptExecute bypasses all three and runs a range at once.
 */
#include "game/story/script/script_engine.h"

#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
REGISTER(ScriptEngine)

std::optional<ScriptFile> ScriptEngine::Read(const std::string& assetKey) {
  return ResourceManagerLogic::GetJsonToClass<ScriptFile>(LocalFileManager::GetFilePath(assetKey));
}

// A bad entry is logged and becomes null; both callers skip it, so the rest of the script still
// runs.
static std::unique_ptr<CommandBase> CommandOf(const ScriptData& entry) {
  std::string mistake;
  auto command = MakeCommand(entry, mistake);
  if (!command) LogError("{0}{1}", entry.source.Place(), mistake);
  return command;
}

// The running script is stopped first, even if the new one then cannot be read.
bool ScriptEngine::StartMainLoopExecute(const ScriptParam& param) {
  StopMainLoopExecute();
  std::optional<ScriptFile> file = Read(param.scriptFileFullPath);
  if (!file) return LogError("the script {0} cannot be read", param.scriptFileFullPath), false;
  // A script that lacks an End of its own still gets one.
  file->Script.push_back({"End", {}, {}});
  for (const ScriptData& entry : file->Script) commands_.push_back(CommandOf(entry));
  running_ = StartTask(MainLoopExecute());
  return true;
}
// The task stops before its commands are destroyed. The counter is replaced, not zeroed, so
// holders of the old one cannot change the next script's count.
void ScriptEngine::StopMainLoopExecute() {
  running_.Stop();
  WaitFlag = false;
  WaitTime = 0;
  comingIn = std::make_shared<int>(0);
  commands_.clear();
  order_ = 0;
}

// Commands run in the same frame until one asks to wait, or a spoken one comes up while comingIn
// is above zero.
Task ScriptEngine::MainLoopExecute() {
  for (;; co_await NextFrame()) {
    while (!WaitFlag && WaitTime <= 0) {
      if (order_ >= commands_.size()) co_return;
      if (*comingIn > 0 && commands_[order_] && commands_[order_]->IsSpoken()) break;
      if (CommandBase* const command = commands_[order_].get()) command->Execute(*this);
      ++order_;
    }
    // The frame that sets a wait already counts: at 0.04 seconds a frame, 0.1 becomes 0.06, 0.02
    // and 0, and the script goes on in the third frame after.
    WaitTime = std::max(WaitTime - Now.delta, 0.0f);
  }
}

// The last index is included and must lie within the script.
void ScriptEngine::CharacterScriptExecute(const ScriptFile& file, size_t first, size_t last) {
  for (size_t i = first; i <= last; ++i)
    if (const auto command = CommandOf(file.Script[i])) command->Execute(*this);
}
}  // namespace Live
