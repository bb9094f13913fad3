#include "game/framework/local_save_manager.h"

#include <algorithm>
#include <span>

#include "engine/value.h"
#include "game/framework/debug.h"

namespace VX {
std::vector<const Table*> LocalSaveStore::Tables() const {
  return {&TableOf<LocalSaveTableData>(), &TableOf<LocalSaveFlagData>()};
}

// What a member with a key has of LocalSaveData; none when it is not derived from it.
static LocalSaveData* SaveDataIn(const Field& field, void* container) {
  static const Field& first = TableOf<LocalSaveData>().fields[0];
  const Table* table = field.type->table ? &field.type->table() : nullptr;
  const bool isSaved = table && !table->fields.empty() && table->fields[0].name == first.name;
  if (!VX_Debug::Assert(isSaved,
                        "LocalSaveDataParamAttributeをつけれるのは、LocalSaveDataを継承したサブクラスで"
                        "member or fieldに限られる。それ以外は認められない。"))
    return nullptr;
  return static_cast<LocalSaveData*>(table->fields[0].In(field.In(container)));
}

void LocalSaveStore::Load(const Table& table, void* container, const void* fresh) {
  AllOrNothing([&] { LoadMembers(table, container, fresh); });
  stamp_ = Stamp<LocalSaveTableData>();
}
void LocalSaveStore::LoadMembers(const Table& table, void* container, const void* fresh) {
  for (const Field& field : table.fields) {
    LocalSaveData* data = field.mark == Mark::Key ? SaveDataIn(field, container) : nullptr;
    if (!data) continue;
    const Table& itsTable = field.type->table();
    void* record = field.In(container);
    const void* itsFresh = field.In(fresh);
    if (const auto row = FetchOne<LocalSaveTableData>({{"key", field.key}})) {
      CopyRecord(record, itsFresh, itsTable);
      if (!ReadJson(row->value, field.key, record, *field.type)) {
        VX_Debug::LogErrorFormat("{0} cannot be understood and begins anew", field.key);
        CopyRecord(record, itsFresh, itsTable);
      }
    } else {
      Insert(LocalSaveTableData{field.key, WriteJson(record, *field.type)});
    }
    data->isLoaded = true;
    LoadMembers(itsTable, record, itsFresh);
  }
}

namespace {
struct Saved {
  const Field* field;
  void* record;
  LocalSaveData* data;
};
void FindMembers(const Table& table, void* container, std::vector<Saved>& found) {
  for (const Field& field : table.fields) {
    LocalSaveData* data = field.mark == Mark::Key ? SaveDataIn(field, container) : nullptr;
    if (!data) continue;
    found.push_back({&field, field.In(container), data});
    FindMembers(field.type->table(), field.In(container), found);
  }
}
}  // namespace

void LocalSaveStore::Save(const Table& table, void* container) {
  std::vector<Saved> due;
  FindMembers(table, container, due);
  // When the file is another one than before, or what was written to it has been undone, it needs all of them.
  const bool isBehind = Stamp<LocalSaveTableData>() != stamp_;
  std::erase_if(due,
                [&](const Saved& saved) { return !saved.data->isSaveFlag && !(isBehind && saved.data->isLoaded); });
  const auto refused = std::find_if(due.begin(), due.end(), [](const Saved& saved) { return !saved.data->isLoaded; });
  const std::span sound(due.begin(), refused);
  if (!sound.empty())
    AllOrNothing([&] {
      for (const Saved& saved : sound) SaveByKey(saved.field->key, WriteJson(saved.record, *saved.field->type));
    });
  for (const Saved& saved : sound) saved.data->isSaveFlag = false;
  stamp_ = Stamp<LocalSaveTableData>();
  if (refused != due.end())
    Fail(
        "loadを通していない。このケースはやってはいけない。空データをセーブしている可能性がある。ロジックの見直しを。");
}
void LocalSaveStore::SaveByKey(const std::string& key, std::string value) {
  const LocalSaveTableData row{key, std::move(value)};
  if (Count<LocalSaveTableData>({{"key", key}})) Update(row, {{"key", key}});
  else Insert(row);
}
}  // namespace VX
