#include "tools/pack/served.h"

#include <filesystem>
#include <ranges>
#include <sstream>

#include "engine/files.h"
#include "engine/format.h"
#include "game/framework/utility/string_utility.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/names.h"
#include "tools/pack/sources.h"

namespace fs = std::filesystem;

namespace pack {
using HXBase::Utility::StringUtility::Replace;

namespace {
struct RulesFile {
  std::vector<ServedRule> rules;
  std::vector<std::string> builtIn;  // the files that also come with the program
  FIELDS(RulesFile, rules, builtIn)
};

// The part of the path that matches the star of the pattern. Nothing: the path does not match. Only a star at the end
// goes over a dot, so that stage*.json is not stage1-moves.template.json.
std::optional<std::string> StarIn(const std::string& pattern, const std::string& path) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return path == pattern ? std::optional("") : std::nullopt;
  const std::string_view before(pattern.data(), star), after(pattern.data() + star + 1);
  if (path.size() < before.size() + after.size() || !path.starts_with(before) || !path.ends_with(after)) return {};
  std::string found = path.substr(star, path.size() - before.size() - after.size());
  return after.empty() || found.find('.') == found.npos ? std::optional(std::move(found)) : std::nullopt;
}

class Finder {
 public:
  Finder() {
    for (fs::recursive_directory_iterator at("."), end; at != end; ++at) {
      const std::string path = at->path().lexically_relative(".");
      const bool isAtlas = at->is_directory() && fs::exists(at->path() / "atlas.json");
      if (isAtlas || !at->is_directory()) all_.insert(path);
    }
    for (const std::string& path : all_)
      if (fs::path(path).filename() == kServedRules) Read(path);
    // A part of a picture, or one of another size, is only on the server.
    for (const auto& [key, file] : served.files)
      if (const std::string& source = file.sources[0]; file.sources.size() == 1 && !served.sources.contains(source) &&
                                                       file.rule.cut == Cut::Whole && file.rule.size == engine::vec2(0))
        served.builtIn[key] = NameOfPacked(source);
  }
  Served served;

 private:
  void Read(const std::string& file) {
    auto document = ReadRules<RulesFile>(file);
    const std::string folder = file.substr(0, file.size() - std::string_view(kServedRules).size());
    for (ServedRule& rule : document.rules) {
      rule.files = folder + rule.files;
      const std::string key = rule.key;
      for (const std::string& star : rule.each.empty() ? std::vector<std::string>{"+"} : StarsOf(rule.each)) {
        rule.key = Replace(key, "+", star);
        Follow(rule, file);
        served.rules.push_back(rule);
      }
    }
    for (const std::string& name : document.builtIn)
      if (!std::erase_if(served.sources, [&](const std::string& path) { return StarIn(folder + name, path); }))
        Mistake(file, name + " is not served, so it needs no mention");
  }
  std::vector<std::string> StarsOf(const std::string& pattern) const {
    std::vector<std::string> stars;
    for (const std::string& path : all_)
      if (const auto star = StarIn(pattern, path)) stars.push_back(*star);
    return stars;
  }
  void Follow(const ServedRule& rule, const std::string& file) {
    const std::string start = rule.files.substr(0, rule.files.find('*'));
    bool fits = false;
    for (auto at = all_.lower_bound(start); at != all_.end() && at->starts_with(start); ++at) {
      const auto star = StarIn(rule.files, *at);
      if (!star || fs::path(*at).filename() == kServedRules) continue;
      fits = true;
      const std::string key = Replace(Replace(rule.key, "*", *star), ".take.json", ".json");
      Add(key, *at, rule, file);
      // The game itself says so for its other language.
      if (const std::string other = Replace(*at, "_jp", "_tw"); key.find("_jp") != key.npos)
        Add(Replace(key, "_jp", "_tw"), all_.contains(other) ? other : *at, rule, file);
    }
    if (!fits) Mistake(file, rule.source.Place() + "there is no file " + rule.files);
  }
  void Add(const std::string& key, const std::string& source, const ServedRule& rule, const std::string& file) {
    ServedFile& made = served.files[ToLower(key)];
    const Form form = rule.form.value_or(IsTextFile(source) || IsTake(source) ? Form::Text : Form::Bundle);
    const bool isOneOfMany = form == Form::Bundle || form == Form::Messages;
    if (!made.sources.empty() && (!isOneOfMany || made.form != form))
      return Mistake(file, rule.source.Place() + key + " is there already, from " + made.sources[0]);
    made.name = key.substr(key.rfind('/') + 1);
    made.sources.push_back(source);
    made.form = form;
    made.rule = rule;
    served.sources.insert(source);
    if (fs::path(source).extension() == ".svg") AddParts(fs::path(source).parent_path());
  }
  // Pictures beside served drawings belong to the drawings.
  void AddParts(const fs::path& folder) {
    if (!drawn_.insert(folder).second || all_.contains(folder)) return;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder.empty() ? "." : folder))
      if (IsPictureFile(entry.path())) served.sources.insert(folder / entry.path().filename());
  }

  std::set<std::string> all_;  // files, and folders with an atlas
  std::set<fs::path> drawn_;
};
}  // namespace

Served FindServed() { return Finder().served; }

std::string Served::SourceFor(const std::string& key) const {
  for (const ServedRule& rule : rules)
    for (const std::string& name : {ToLower(key), Replace(ToLower(key), "_tw", "_jp")})
      if (const auto star = StarIn(ToLower(rule.key), name)) return Replace(rule.files, "*", *star);
  return key;
}

std::map<std::string, std::string> FindSame(const std::set<std::string>& keys) {
  struct Rule {
    std::string beginning, its, others;
  };
  std::vector<Rule> rules;
  std::istringstream text(fs::exists(kSameFiles) ? engine::Files::Read(kSameFiles).value_or("") : "");
  std::string line;
  std::getline(text, line);  // skips the names of the columns
  for (Rule rule; text >> rule.beginning >> rule.its >> rule.others;) rules.push_back(rule);

  std::map<std::string, std::string> all, same;
  for (const std::string& key : keys) all[key] = key;
  for (const Rule& rule : rules | std::views::reverse) {  // a key can share a file that a later rule makes
    const std::string beginning = ToLower(rule.beginning);
    for (auto at = all.lower_bound(beginning); at != all.end() && at->first.starts_with(beginning); ++at) {
      const std::string key = Replace(at->first, rule.others, rule.its);
      if (all.emplace(key, at->second).second) same[key] = at->second;
    }
  }
  return same;
}
}  // namespace pack
