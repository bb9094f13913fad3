// The stored records of a player. Each type of record has a table, whose columns are the fields. The first field is a
// number that identifies the record among those of the player. A new type only needs its record; a field that is added
// later is 0 or empty in older rows.
#pragma once

#include <map>
#include <ranges>
#include <set>
#include <vector>

#include "engine/fields.h"
#include "tools/server/game/account_file.h"

namespace server {
// Makes queries over all players fast, in the file that has the query:
//
//   static const Index ranking("PlayerLivePlay", "LivePlayId, MaxScore");
struct Index {
  Index(std::string_view table, std::string_view columns) { All().emplace_back(table, columns); }
  static std::vector<std::pair<std::string_view, std::string_view>>& All();
};

void ReadCell(std::string_view cell, const engine::Field& field, void* record);

class AnyRecords {
 public:
  virtual ~AnyRecords() = default;
  void Load(AccountFile& file, int player);
  void Save(AccountFile& file, int player);  // writes the changes since the last call
  bool IsChanged() const { return !changed_.empty() || !removed_.empty(); }

  static void MakeTable(AccountFile& file, const engine::Table& table);

 protected:
  virtual const engine::Table& TableOfAll() const = 0;
  virtual void* At(int number) = 0;  // created if it is missing
  std::set<int> changed_, removed_;
};

template <class T> class Records : public AnyRecords {
 public:
  const T* Find(int number) const {
    const auto found = all_.find(number);
    return found == all_.end() ? nullptr : &found->second;
  }
  T& Change(int number) {  // created if it is missing
    removed_.erase(number);
    changed_.insert(number);
    return *static_cast<T*>(At(number));
  }
  T& Keep(int number) { return *static_cast<T*>(At(number)); }  // like Change, but not added to the answer
  void Remove(int number) {
    if (!all_.erase(number)) return;
    changed_.erase(number);
    removed_.insert(number);
  }
  void Hide(auto isHidden) {  // they stay in the file
    std::erase_if(all_, [&](const auto& one) { return isHidden(one.second); });
  }
  auto begin() const { return std::views::values(all_).begin(); }  // sorted by number
  auto end() const { return std::views::values(all_).end(); }
  size_t size() const { return all_.size(); }

  // The records in the form that answers use.
  std::vector<T> List() const { return {begin(), end()}; }
  std::vector<T> Changed() const {
    std::vector<T> list;
    for (const int number : changed_) list.push_back(all_.at(number));
    return list;
  }
  std::vector<int> Removed() const { return {removed_.begin(), removed_.end()}; }

 private:
  const engine::Table& TableOfAll() const override { return engine::TableOf<T>(); }
  void* At(int number) override {
    const auto [at, isNew] = all_.try_emplace(number);
    if (isNew) *static_cast<int*>(engine::TableOf<T>().fields[0].In(&at->second)) = number;
    return &at->second;
  }
  std::map<int, T> all_;
};
}  // namespace server
