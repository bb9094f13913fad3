// Shows the actions of the idols at home: one after the other, by all idols in the picture. The buttons step through
// them, and the log tells where one was touched.
#include "engine/button.h"
#include "engine/text.h"
#include "engine/world.h"
#include "game/resources/loading/resource_manager.h"
#include "game/screens/home/room/script_host.h"
#include "game/story/script/script_engine.h"

namespace Gallery {
using namespace engine;
using Live::CharacterUnit;

class Actions : public Live::ScriptHost {
  FIELDS_OF(Actions, ScriptHost, number_, back_, next_, camera_)

 public:
  void Start() override {
    back_->Clicked.Add(this, [this] { Step(int(actions_.size()) - 1); });
    next_->Clicked.Add(this, [this] { Step(1); });
    AnswerTouches(*camera_, [](Live::BodyTouch part, int person) {
      LogInfo("{0} Index:{1}", part == Live::BodyTouch::Head ? "Head" : "Body", person);
    });
    StartTask(Run());
  }

 private:
  Task Run() {
    constexpr std::string_view motion = "03idle_01front_normal1";
    co_await Until([] { return Live::RenderSystem::Exist(); });  // the figures make it when they are connected
    for (const int person : {1, 2, 3, 4, 5}) {
      co_await Until([=] {
        const Ref<CharacterUnit> unit = Characters()->GetCharacterUnit(person);
        return unit && unit->body && unit->HasMotion(motion);
      });
      Answer<std::string> script;
      VX::VX_ResourceManager::Instance()->Download(ScriptOf(person).scriptFileFullPath, this, script);
      co_await script;
    }
    if (const auto script = Live::ScriptEngine::Read(ScriptOf(1).scriptFileFullPath))
      for (const Live::ScriptData& entry : script->Script)
        if (entry.Command == "3DCharActionStart") actions_.push_back(std::stoi(entry.Parameter.at(0)));
    while (!isSteered_ && !actions_.empty()) {
      Show();
      co_await Seconds(6);
      if (!isSteered_) now_ = (now_ + 1) % actions_.size();
    }
  }
  void Step(int way) {
    if (actions_.empty()) return;
    isSteered_ = true;
    now_ = (now_ + size_t(way)) % actions_.size();
    Show();
  }
  void Show() {
    number_->text = std::to_string(actions_[now_]);
    for (const Ref<CharacterUnit>& unit : Characters()->characterUnits) {
      if (!unit->body) continue;
      Live::HomeCharacterScriptAction::Of(unit, 1);
      StartScript(unit, actions_[now_]);
    }
  }
  static Live::ScriptParam ScriptOf(int person) { return {Live::ScriptType::Character, {person}}; }
  static Ref<Live::CharacterManager> Characters() { return Live::RenderSystem::Instance()->GetCharacterManager(); }
  Ref<CharacterUnit> Speaker() const override { return nullptr; }  // five voices would be too many

  Ref<Text> number_;
  Ref<Button> back_, next_;
  Ref<Live::HomeCamera> camera_;
  std::vector<int> actions_;
  size_t now_ = 0;
  bool isSteered_ = false;
};
REGISTER(Actions)
}  // namespace Gallery
