/*
 * Stores marked members of a container as JSON rows, one for each save key. Load walks the fields,
 * takes a sound text from the main file or else from the mirror, and remembers the resulting text
 * in known_. Save walks the same fields and writes those that are flagged or differ from known_,
 * in one transaction. Both end by taking the table's stamp, from which the next Save sees whether
 * the file has changed in another way. A record has to be loaded before Save will write it.
 */
#include "game/framework/local_save_manager.h"

#include <algorithm>
#include <set>
#include <span>

#include "engine/cipher.h"
#include "engine/job.h"
#include "engine/log.h"
#include "engine/value.h"
#include "game/framework/sqlite_manager.h"

namespace VX {
std::vector<const Table*> LocalSaveStore::Tables() const {
  return {&TableOf<LocalSaveTableData>(), &TableOf<LocalSaveFlagData>()};
}

// The LocalSaveData part of a member with a save key; none when its class does not derive from LocalSaveData.
static LocalSaveData* SaveDataIn(const Field& field, void* container) {
  static const Field& first = TableOf<LocalSaveData>().fields[0];
  const Table* table = field.type->table ? &field.type->table() : nullptr;
  const bool isSaved = table && !table->fields.empty() && table->fields[0].name == first.name;
  if (!Assert(isSaved, "{0} has a save key, but is no LocalSaveData", field.name)) return nullptr;
  // isSaveFlag is the first member of LocalSaveData, so its address is also that of the struct.
  // The cast depends on it staying first.
  return static_cast<LocalSaveData*>(table->fields[0].In(field.In(container)));
}

// ---- damage

// SQLite does not notice damage inside a cell, so each saved text ends with a checksum. It is a member that no record
// has and every reader ignores.
static constexpr std::string_view kSumMark = ",\"sum\":\"";
// The sum is taken over the complete JSON and then put in before the closing brace, so {"a":1}
// becomes {"a":1,"sum":"..."}.
static std::string WithSum(std::string json) {
  if (json.size() <= 2) return json;  // a record without members
  const std::string sum = Cipher::Md5(json);
  json.pop_back();
  return json.append(kSumMark) + sum + "\"}";
}
static bool IsWhole(const std::string& text) {
  // Undoes WithSum by cutting at the last mark and restoring the brace, then builds the text anew.
  // Comparing whole texts also finds damage in the sum itself.
  const size_t end = text.rfind(kSumMark);
  return end == text.npos || WithSum(text.substr(0, end) + "}") == text;  // texts of older versions have no checksum
}

// Finds the comma or brace that ends the value starting at `at`, ignoring those inside strings and
// nested brackets. For [1,2],"b":3 the result is 5, because the comma at 2 is one level deep.
static size_t EndOfValue(std::string_view text, size_t at) {
  bool isInText = false;
  for (int depth = 0; at < text.size(); ++at) {
    const char c = text[at];
    if (isInText && c == '\\') ++at;
    else if (c == '"') isInText = !isInText;
    else if (isInText) continue;
    else if (c == '[' || c == '{') ++depth;
    else if (depth && (c == ']' || c == '}')) --depth;
    else if (!depth && (c == ',' || c == '}')) break;
  }
  // A backslash as the last character moves `at` one past the end.
  return std::min(at, text.size());
}
// Reads every member of a damaged text that is still valid. The text has its members in the order of the fields.
static void ReadWhatIsWhole(std::string_view text, void* record, const void* fresh, const Table& table) {
  std::set<const Field*> damaged;
  // One pass over the fields. A field that cannot be read joins `damaged`, and the next pass
  // starts again from fresh values without it, so nothing of the failed read remains. Each repeat
  // excludes one more field, so the loop ends.
  const auto read = [&] {
    CopyRecord(record, fresh, table);
    size_t end = 0;
    for (const Field& field : table.fields) {
      const std::string name = "\"" + field.name + "\":";
      // Searching from the end of the last value that was read avoids a member of the same name
      // inside it. A field that is not found leaves `end` alone, so later ones are still tried.
      const size_t found = text.find(name, end);
      if (field.mark != Mark::None || found == text.npos || damaged.contains(&field)) continue;
      const size_t from = found + name.size();
      end = EndOfValue(text, from);
      if (!ReadJson(text.substr(from, end - from), field.name, field.In(record), *field.type))
        return !damaged.insert(&field).second;
    }
    return true;
  };
  while (!read()) continue;
}

std::string LocalSaveStore::FetchText(const std::string& key) try {
  const auto row = FetchOne<LocalSaveTableData>({{"key", key}});
  return row ? row->value : "";
} catch (const DatabaseError&) {
  // A failure of the database must not look like an empty text: with no mirrored text either,
  // LoadMembers would take the record for one that was never saved.
  throw;
} catch (const std::exception&) {
  return {};
}
std::string LocalSaveStore::FetchMirroredText(const std::string& key) try {
  std::string text;
  ReadFrom(VX_SQLiteManager::Instance()->GetDbConnection(SlaveDbFilePath()), [&] { text = FetchText(key); });
  return text;
} catch (const std::exception&) {
  return {};
}

// ---- loading and saving

void LocalSaveStore::Load(const Table& table, void* container, const void* fresh) {
  AwaitWrites();  // to the mirror, which LoadMembers may read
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
    const auto read = [&](const std::string& text) {
      if (text.empty() || !IsWhole(text)) return false;
      // Resets the record only after the checksum has passed, so that members missing from the
      // text get their defaults.
      CopyRecord(record, itsFresh, itsTable);
      return ReadJson(text, field.key, record, *field.type);
    };
    if (const std::string text = FetchText(field.key); !read(text)) {
      const std::string mirrored = FetchMirroredText(field.key);
      // Empty in both files means never saved, so the present values become the first row. If only
      // one is empty, something was lost.
      if (text.empty() && mirrored.empty()) {
        SaveByKey(field.key, WithSum(WriteJson(record, *field.type)));
      } else {
        LogError("{0} is damaged", field.key);
        if (!read(mirrored)) {
          CopyRecord(record, itsFresh, itsTable);
          ReadWhatIsWhole(text.empty() ? mirrored : text, record, itsFresh, itsTable);
        }
        // known_ receives the repaired text below, so Save would see no change; the flag makes it
        // replace the damaged row.
        data->isSaveFlag = true;
      }
    }
    data->isLoaded = true;
    known_[field.key] = WithSum(WriteJson(record, *field.type));
    // Nested records come last, so that their own rows replace whatever the reset or the parent's
    // text has put into them.
    LoadMembers(itsTable, record, itsFresh);
  }
}

namespace {
struct Saved {
  const Field* field;
  LocalSaveData* data;
  std::string text;
};
void FindMembers(const Table& table, void* container, std::vector<Saved>& found) {
  for (const Field& field : table.fields) {
    LocalSaveData* data = field.mark == Mark::Key ? SaveDataIn(field, container) : nullptr;
    if (!data) continue;
    found.push_back({&field, data, WithSum(WriteJson(field.In(container), *field.type))});
    FindMembers(field.type->table(), field.In(container), found);
  }
}
}  // namespace

void LocalSaveStore::Save(const Table& table, void* container) {
  std::vector<Saved> due;
  FindMembers(table, container, due);
  // A file that was replaced, or whose last writes were undone, needs every record.
  const bool isBehind = Stamp<LocalSaveTableData>() != stamp_;
  std::erase_if(due, [&](const Saved& saved) {
    const bool isNew = isBehind || saved.text != known_[saved.field->key];
    // Keeps flagged records, and loaded ones whose text is new. One that is neither flagged nor
    // loaded is passed over silently; one that is flagged but not loaded stays, to be refused
    // below.
    return !saved.data->isSaveFlag && !(isNew && saved.data->isLoaded);
  });
  // Records before the first refused one are still written. That one and those after it are not,
  // and the error is raised only at the end.
  const auto refused = std::find_if(due.begin(), due.end(), [](const Saved& saved) { return !saved.data->isLoaded; });
  const std::span sound(due.begin(), refused);
  if (!sound.empty())
    AllOrNothing([&] {
      for (const Saved& saved : sound) SaveByKey(saved.field->key, saved.text);
    });
  // Done only after the transaction: if it throws, flags and known texts stay as they were, and
  // the next Save tries again.
  for (const Saved& saved : sound) {
    saved.data->isSaveFlag = false;
    known_[saved.field->key] = saved.text;
  }
  stamp_ = Stamp<LocalSaveTableData>();
  if (refused != due.end())
    Fail("a record is saved that was never loaded, so that defaults would replace what the player has");
}
void LocalSaveStore::SaveByKey(const std::string& key, std::string value) {
  const LocalSaveTableData row{key, std::move(value)};
  // Updating a row that exists keeps one row per key, which FetchText relies on.
  if (Count<LocalSaveTableData>({{"key", key}})) Update(row, {{"key", key}});
  else Insert(row);
}
}  // namespace VX
