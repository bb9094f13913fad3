#include <gtest/gtest.h>

#include <filesystem>

#include "engine/files.h"
#include "testing/folder.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/packing.h"

namespace {
using engine::Files::Write;

TEST(Tables, MistakesNameTableLineAndColumn) {
  const engine::TestFolder folder;
  Write(folder.path + "master/tables.txt",
        "# Stages\n"
        "stage: stage_id! mb_name$ attribute skill_id>skill next_id>stage\n"
        "skill: skill_id! level!\n"
        "effect: skill>skill:level\n"
        "nothing:\n");
  for (const char* const language : {"tw", "ja"})
    Write(folder.path + "messages/" + language + "/master_message.json",
          R"({"Messages": [{"I": "one", "M": ""}, {"I": "a", "M": ""}, {"I": "b", "M": ""}]})");
  const std::string stages = "stage_id\tmb_name\tattribute\tskill_id\tnext_id\n",
                    skills = "skill_id\tlevel\n1\t5\n1\t6\n";
  const auto mistakesOf = [&](const std::string& stageRows, const std::string& skillRows, const std::string& effects) {
    Write(folder.path + "master/master_stage.tsv", stageRows);
    Write(folder.path + "master/master_skill.tsv", skillRows);
    Write(folder.path + "master/master_effect.tsv", effects);
    Write(folder.path + "master/master_nothing.tsv", "\n");
    std::filesystem::current_path(folder.path);
    const bool isNew = pack::ServeTables(folder.path + "served");
    std::filesystem::current_path("/");
    std::string all;
    for (const std::string& mistake : pack::TakeMistakes()) all += mistake + "\n";
    EXPECT_EQ(isNew, all.empty());
    return all;
  };
  const std::string effects = "skill\n0\n6\n";
  EXPECT_EQ(mistakesOf(stages + "1\tone\t2\t1\t2\n2\t\t-3\t0\t0\n", skills, effects), "");
  const std::tuple<std::string, std::string, std::string, std::string> cases[] = {
      {stages + "1\tone\tred\t1\t0\n", skills, effects, "master_stage.tsv:2: attribute is no number: \"red\""},
      {stages + "1\tone\t\t1\t0\n", skills, effects, "master_stage.tsv:2: attribute is no number: \"\""},
      {stages + "1\tone\t2\t1\n", skills, effects, "master_stage.tsv:2: 4 cells for 5 columns"},
      {stages + "1\ta\t2\t1\t0\n1\tb\t2\t1\t0\n", skills, effects, "master_stage.tsv:3: it has the key of line 2"},
      {stages + "1\tone\t2\t7\t0\n", skills, effects, "master_stage.tsv:2: skill_id 7 is not in skill"},
      {stages + "1\tone\t2\t1\t0\n2\ttwo\t2\t1\t0\n", skills, effects,
       "master_stage.tsv:3: mb_name two is not in messages"},
      {stages, skills, "skill\n1\n", "master_effect.tsv:2: skill 1 is not in skill:level"},
      {stages, "skill_id\tlevels\n", effects, "master_skill.tsv:1: column 2 is \"levels\", not \"level\""}};
  for (const auto& [stageRows, skillRows, effectRows, expected] : cases)
    EXPECT_EQ(mistakesOf(stageRows, skillRows, effectRows), "master/" + expected + "\n");
  Write(folder.path + "master/master_new.tsv", "id\n");
  EXPECT_EQ(mistakesOf(stages, skills, "skill\n"), "master/master_new.tsv: tables.txt does not describe it\n");
  std::filesystem::remove(folder.path + "master/master_new.tsv");
  Write(folder.path + "master/master_hour_event_pattern.tsv", "start_hour\tend_hour\n5\t8\n20\t50\n");
  Write(folder.path + "master/tables.txt",
        *engine::Files::Read(folder.path + "master/tables.txt") + "hour_event_pattern: start_hour end_hour\n");
  EXPECT_EQ(mistakesOf(stages, skills, "skill\n"),
            "master/master_hour_event_pattern.tsv:3: EndHour is 50, and the game can use 0 to 48\n");
}
}  // namespace
