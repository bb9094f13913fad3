#include "tools/server/game/master.h"

#include <cstdlib>

#include "engine/log.h"
#include "game/data/master/master_column.h"
#include "game/data/master/tables/common.h"
#include "game/resources/crypted_value.h"
#include "tools/server/game/records.h"

namespace server {
using namespace Live::CryptedValue;

Master::Master(const std::string& path) {
  if (!engine::Files::Exists(path)) engine::Fail("there is no master data in " + path);
  file_ = std::make_unique<engine::Database>(path);
}

void Master::Read(const engine::Table& table, const std::function<void*()>& add) const {
  std::vector<const engine::Field*> fields;
  const std::string name = cryptString(table.name, Live::CryptDatabase::seed);
  file_->Each("select * from `" + name + "`", {}, [&](const engine::Database::Cells& cells) {
    for (size_t i = fields.size(); i < cells.Count(); ++i)
      fields.push_back(Live::FieldOfColumn(table, decryptString(cells.Name(i))));
    void* row = add();
    for (size_t i = 0; i < cells.Count(); ++i)
      if (fields[i]) ReadCell(decryptString(cells[i]), *fields[i], row);
  });
}

int Master::Setting(std::string_view key) const {
  const auto* row = One<&Live::MasterCommon::CommonKey>(key);
  if (!row) engine::Fail(engine::Format("there is no setting {0}", key));
  return std::atoi(row->CommonValue.c_str());
}
}  // namespace server
