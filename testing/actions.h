// For tests of actions.
#pragma once

#include <gtest/gtest.h>

#include "engine/machine.h"
#include "engine/world.h"

namespace engine {
// A machine that has just started, on an object of its own. Its document has no mistakes.
inline Ref<Machine> RunMachine(const std::string& document, const std::string& otherComponent = "") {
  EXPECT_EQ(CheckDocument<MachineDocument>(document, ""), Mistakes());
  ObjectDocument object;
  const std::string other = otherComponent.empty() ? "" : R"({"is": ")" + otherComponent + "\"}, ";
  ReadDocument(Json(R"({"components": [)" + other + R"({"is": "Machine", "with": {"document": )" + document + "}}]}"),
               object);
  const Ref<GameObject> model = MakeTemplate(object), made = Copy(model);
  model->Destroy();
  World::Step();
  return made->Get<Machine>();
}

// A machine that has done one thing:
//
//   const OneAction read("LIVE_MasterCard_GetMaxLevel", R"("cardId": 10101)", {"maxLevel"});
//   EXPECT_EQ(read.Get<int>("maxLevel"), 30);
class OneAction {
 public:
  // `gives`: parameters that get an empty variable of their name. Each event that it `sends` leads to a state.
  OneAction(const std::string& action, std::string with, const std::vector<std::string>& gives,
            const std::vector<std::string>& sends = {}) {
    const auto fill = [](std::string_view pattern, std::string_view name) {
      std::string text(pattern);
      for (size_t at; (at = text.find('?')) != text.npos;) text.replace(at, 1, name);
      return text;
    };
    std::string variables, on, states = R"({"name": "Done"})";
    const auto add = [](std::string& list, const std::string& item) { list += (list.empty() ? "" : ", ") + item; };
    for (const std::string& name : gives) {
      add(variables, fill(R"({"name": "?"})", name));
      add(with, fill(R"("?": {"variable": "?"})", name));
    }
    for (const std::string& event : sends) {
      add(with, fill(R"("?": "?")", event));
      add(on, fill(R"({"event": "?", "to": "?"})", event));
      add(states, fill(R"({"name": "?"})", event));
    }
    machine_ =
        RunMachine(R"({"variables": [)" + variables + R"(], "states": [{"name": "It", "finished": "Done", "on": [)" +
                   on + R"(], "actions": [{"is": ")" + action + R"(", "with": {)" + with + "}}]}, " + states + "]}");
  }
  ~OneAction() {
    machine_->Object()->Destroy();
    World::Step();
  }
  template <class T> T Get(std::string_view variable) const { return machine_->Get(Id(variable)).template As<T>(); }
  std::string State() const { return std::string(machine_->State().Text()); }

 private:
  Ref<Machine> machine_;
};
}  // namespace engine
