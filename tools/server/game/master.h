// The master tables, read from the file that the game downloads:
//
//   const MasterCard* card = master.One<&MasterCard::CardId>(10101);  // null: there is no such card
//   for (const MasterCard* card : master.All<&MasterCard::CharacterId>(3)) ...
//   for (const MasterExchange& offer : master.All<MasterExchange>()) ...
//   const int seconds = master.Setting("life_recovery_time");
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/files.h"
#include "game/data/master/master_index.h"

namespace engine {
struct Table;
template <class T> const Table& TableOf();
}  // namespace engine

namespace server {
class Master {
 public:
  explicit Master(const std::string& path);
  bool IsOld() const { return file_->HasMoved(); }  // the file was replaced

  template <class Row> const std::vector<Row>& All() const {
    return Kept<std::vector<Row>>([&] {
      std::vector<Row> rows;
      Read(engine::TableOf<Row>(), [&]() -> void* { return &rows.emplace_back(); });
      return rows;
    });
  }
  template <auto... Members> auto All(Live::MasterValue<Members>... values) const {
    using Index = Live::MasterIndex<Members...>;
    return Kept<Index>([&] { return Index(All<typename Index::Row>()); }).Find({values...});
  }
  template <auto... Members> auto One(Live::MasterValue<Members>... values) const {
    const auto rows = All<Members...>(values...);
    return rows.empty() ? nullptr : rows.front();
  }
  int Setting(std::string_view key) const;

 private:
  void Read(const engine::Table& table, const std::function<void*()>& add) const;

  template <class T> static constexpr char mark = 0;
  template <class T> const T& Kept(const std::function<T()>& make) const {
    if (const auto known = kept_.find(&mark<T>); known != kept_.end())
      return *static_cast<const T*>(known->second.get());
    auto made = std::make_shared<const T>(make());  // may call this function again
    return *static_cast<const T*>((kept_[&mark<T>] = std::move(made)).get());
  }

  std::unique_ptr<engine::Database> file_;
  mutable std::map<const void*, std::shared_ptr<const void>> kept_;
};
}  // namespace server
