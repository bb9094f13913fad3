#include "game/story/script/script_engine.h"

#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
REGISTER(ScriptEngine)

std::optional<ScriptFile> ScriptEngine::Read(const std::string& assetKey) {
  return ResourceManagerLogic::GetJsonToClass<ScriptFile>(LocalFileManager::GetFilePath(assetKey));
}

bool ScriptEngine::Load(const ScriptParam& param) {
  StopMainLoopExecute();
  std::optional<ScriptFile> file = Read(param.scriptFileFullPath);
  if (!file) return LogError("the script {0} cannot be read", param.scriptFileFullPath), false;
  file->Script.push_back({"End", {}, {}});
  std::string mistake;
  for (const ScriptData& entry : file->Script)
    if (!commands_.emplace_back(MakeCommand(entry, mistake))) LogError("{0}{1}", entry.source.Place(), mistake);
  return true;
}

bool ScriptEngine::StartMainLoopExecute(const ScriptParam& param) {
  if (!Load(param)) return false;
  running_ = StartTask(MainLoopExecute());
  return true;
}
void ScriptEngine::StopMainLoopExecute() {
  running_.Stop();
  WaitFlag = false;
  WaitTime = 0;
  comingIn = std::make_shared<int>(0);
  commands_.clear();
  order_ = 0;
}

void ScriptEngine::ExecuteNext() {
  if (CommandBase* const command = commands_[order_].get()) command->Execute(*this);
  ++order_;
}
Task ScriptEngine::MainLoopExecute() {
  for (;; co_await NextFrame()) {
    while (!WaitFlag && WaitTime <= 0) {
      if (order_ >= commands_.size()) co_return;
      if (*comingIn > 0 && commands_[order_] && commands_[order_]->IsSpoken()) break;
      ExecuteNext();
    }
    WaitTime = std::max(WaitTime - Now.delta, 0.0f);
  }
}

bool ScriptEngine::CharacterScriptExecute(const ScriptParam& param, size_t first, size_t last) {
  if (!Load(param)) return false;
  for (order_ = first; order_ <= last && order_ < commands_.size();) ExecuteNext();
  return true;
}
}  // namespace Live
