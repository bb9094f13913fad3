// What the server keeps of one player: records of any kind, each kind in a table of its own. Its columns are the
// record's fields, and the first of them is the number by which the player has it once. A new kind needs nothing but
// its record; a field that is added later is 0 or empty in what was stored before.
#pragma once

#include <map>
#include <ranges>
#include <set>
#include <vector>

#include "engine/fields.h"
#include "engine/files.h"

namespace server {
class AnyRecords {
 public:
  virtual ~AnyRecords() = default;
  void Load(engine::Database& file, int player);
  void Save(engine::Database& file, int player);  // what was changed since the last time
  bool IsChanged() const { return !changed_.empty() || !removed_.empty(); }

  static void MakeTable(engine::Database& file, const engine::Table& table);

 protected:
  virtual const engine::Table& TableOfAll() const = 0;
  virtual void* At(int number) = 0;  // made when it is missing
  std::set<int> changed_, removed_;
};

template <class T> class Records : public AnyRecords {
 public:
  const T* Find(int number) const {
    const auto found = all_.find(number);
    return found == all_.end() ? nullptr : &found->second;
  }
  T& Change(int number) {  // made when it is missing
    removed_.erase(number);
    changed_.insert(number);
    return *static_cast<T*>(At(number));
  }
  T& Keep(int number) { return *static_cast<T*>(At(number)); }  // the same, for who tells of changes himself
  void Remove(int number) {
    if (!all_.erase(number)) return;
    changed_.erase(number);
    removed_.insert(number);
  }
  auto begin() const { return std::views::values(all_).begin(); }  // by their numbers
  auto end() const { return std::views::values(all_).end(); }
  size_t size() const { return all_.size(); }

  // As answers carry them.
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
