#include "game/framework/local_save_manager.h"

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

void LocalSaveStore::Save(const Table& table, void* container) {
  // When the file is another one than the records came from, what is missing there is written too.
  const bool isOtherFile = Stamp<LocalSaveTableData>() != stamp_;
  SaveMembers(table, container, isOtherFile);
  stamp_ = Stamp<LocalSaveTableData>();
}
void LocalSaveStore::SaveMembers(const Table& table, void* container, bool isOtherFile) {
  for (const Field& field : table.fields) {
    LocalSaveData* data = field.mark == Mark::Key ? SaveDataIn(field, container) : nullptr;
    if (!data) continue;
    void* record = field.In(container);
    if (data->isSaveFlag && !data->isLoaded)
      Fail(
          "loadを通していない。このケースはやってはいけない。空データをセーブしている可能性がある。ロジックの見直しを"
          "。");
    const auto isMissing = [&] { return !Count<LocalSaveTableData>({{"key", field.key}}); };
    if (data->isSaveFlag || (isOtherFile && data->isLoaded && isMissing()))
      SaveByKey(field.key, WriteJson(record, *field.type));
    data->isSaveFlag = false;
    SaveMembers(field.type->table(), record, isOtherFile);
  }
}
void LocalSaveStore::SaveByKey(const std::string& key, std::string value) {
  const LocalSaveTableData row{key, std::move(value)};
  AllOrNothing([&] {
    if (Count<LocalSaveTableData>({{"key", key}})) Update(row, {{"key", key}});
    else Insert(row);
  });
}
}  // namespace VX
