// The master data: cards, songs, rewards, events. The server's file is read table by table into plain records
// (tables/), and queries search them in memory:
//
//   const MasterCard* card = MasterDataDatabase::FetchOne<&MasterCard::CardId>(1001);  // null if there is no such card
//   for (const MasterCard& card : MasterDataDatabase::FetchAll<MasterCard>()) ...
//   for (const MasterCard* card : MasterDataDatabase::FetchAll<&MasterCard::CharacterId>(3)) ...
//
// A query can compare several members: FetchOne<&MasterLivePlay::MusicId, &MasterLivePlay::Difficulty>(12, 4).
// queries/ contains queries with special rules, and queries that log missing rows.
//
// A row that the game could not use, like a card of a sixth idol, is left out and logged (master_rules.cpp).
//
// Results are in the order of the table. Rows stay valid until the game returns to the title screen, or until a new
// file replaces the old one. Use this class only on the main thread.
#pragma once

#include "game/data/master/master_index.h"
#include "game/data/master/master_rules.h"
#include "game/resources/crypted_value.h"
#include "game/resources/download_error.h"

namespace Live {
class MasterDataDatabase final : public CryptDatabaseBase<MasterDataDatabase> {
 public:
  template <class Row> static const std::vector<Row>& FetchAll() {
    constexpr bool isTable = requires { Row::tableName; };
    static_assert(isTable, "begin with a member of the table itself, not of its base");
    MasterDataDatabase& me = *Instance();
    return me.Kept<std::vector<Row>>([&] { return me.ReadTable<Row>(); });
  }
  template <auto... Members> static auto FetchAll(MasterValue<Members>... values) {
    using Index = MasterIndex<Members...>;
    return Instance()
        ->Kept<Index>([] { return std::make_shared<const Index>(FetchAll<typename Index::Row>()); })
        .Find({values...});
  }
  template <auto... Members> static auto FetchOne(MasterValue<Members>... values) {
    const auto rows = FetchAll<Members...>(values...);
    return rows.empty() ? nullptr : rows.front();  // the first one if there are several
  }

  template <class Row> static bool ExistTable() {  // false until the file has been downloaded
    return Instance()->isThere_ && Instance()->CryptDatabase::template ExistTable<Row>();
  }

  // Downloads the server's file if its hash differs from that of the current file. Returns false after a failure.
  static Task BringUpToDate(std::string hash, std::function<void(VX::DownloadError)> done);
  static std::string DB_FILEPATH();
  std::string DbFilePath() const override { return DB_FILEPATH(); }

 protected:
  void OnInitialize() override;
  const Field* FieldOf(const Table& table, std::string_view column) const override;

 private:
  // The loaded tables and indexes by type. They are created when they are first used.
  template <class T, class Make> const T& Kept(Make make) {
    static const size_t slot = slots_++;
    if (slot >= kept_.size() || !kept_[slot]) {
      std::shared_ptr<const T> made = make();  // `make` can create further entries
      kept_.resize(std::max(kept_.size(), slot + 1));
      kept_[slot] = std::move(made);
    }
    return *static_cast<const T*>(kept_[slot].get());
  }
  template <class Row> std::shared_ptr<const std::vector<Row>> ReadTable() {
    const auto rows = std::make_shared<std::vector<Row>>();
    Try(Row::tableName, [&] {
      for (const Row& row : CryptDatabase::FetchAll<Row>())
        if (KeepsRules(Row::tableName, &row)) rows->push_back(row);
        else LogError("{0} has a row that cannot be used: {1}", Row::tableName, ToJson(row));
    });
    return rows;
  }
  void Try(std::string_view table, const std::function<void()>& read) const;

  static inline size_t slots_ = 0;
  std::vector<std::shared_ptr<const void>> kept_;
  bool isThere_ = false;
};
}  // namespace Live
extern template void VX::Singleton<Live::MasterDataDatabase>::Create();
