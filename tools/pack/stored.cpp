#include "tools/pack/stored.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <sstream>

#include "engine/archive.h"
#include "engine/files.h"
#include "engine/log.h"
#include "game/data/texts/message_manager.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/framework/sqlite_manager.h"
#include "game/framework/utility/string_utility.h"
#include "game/resources/loading/resource_manager_logic.h"
#include "tools/pack/media/painting.h"
#include "tools/pack/mistakes.h"
#include "tools/pack/names.h"

namespace fs = std::filesystem;

namespace pack {
using Live::LIVE_ServerAssetData;
using Live::ResourceManagerLogic;

// ---- pictures

namespace {
// The contents of a cuts.json, for each picture beside it: left, top, width, height.
struct Cuts {
  std::string picture;
  engine::vec4 upright{0}, square{0};
  FIELDS(Cuts, picture, upright, square)
};
// The face, which the square shows, is in the upper half.
engine::vec4 AroundFace(const engine::vec4& square) {
  constexpr float width = 591, height = 626;  // of pictures with 1280 × 720 pixels
  const engine::vec2 face(square.x + square.z / 2, square.y + square.w / 2);
  return {std::clamp(face.x - width / 2, 0.0f, 1280 - width), std::clamp(face.y - height / 3, 0.0f, 720 - height),
          width, height};
}
engine::vec4 CutOf(const fs::path& source, Cut cut) {
  const std::string file = source.parent_path() / kCuts;
  const auto all = ReadRules<std::vector<Cuts>>(file);
  const auto found = std::ranges::find(all, source.filename().string(), &Cuts::picture);
  if (found == all.end()) engine::Fail(file + " does not name it");
  if (cut == Cut::Bust) return AroundFace(found->square);
  return cut == Cut::Square ? found->square : found->upright;
}
}  // namespace

PictureFile MakePicture(const std::string& source, const ServedRule& rule) {
  const fs::path path = source;
  const auto sizeFor = [&](engine::vec2 its) {
    engine::vec2 size = rule.size;
    if (!size.x) size.x = size.y ? its.x * size.y / its.y : its.x;
    return engine::vec2(size.x, size.y ? size.y : its.y * size.x / its.x);
  };
  Painting painting;
  if (path.extension() == ".svg") {
    const Drawing drawing(source);
    for (const std::string& link : drawing.Links())
      if (!fs::exists(path.parent_path() / link)) engine::Fail("it shows " + link + ", which is not there");
    painting = drawing.Draw(sizeFor);
  } else {
    painting = ReadPicture(source);
    const engine::vec4 whole(0, 0, painting.width, painting.height);
    const engine::vec4 from = rule.cut == Cut::Whole ? whole : CutOf(source, rule.cut);
    const engine::vec2 size = sizeFor({from.z, from.w});
    if (from == whole && size == engine::vec2(from.z, from.w))
      return {engine::Files::Read(source).value_or(""), painting.width, painting.height};
    painting = painting.Part(from, int(std::lround(size.x)), int(std::lround(size.y)));
  }
  return {path.extension() == ".jpg" ? painting.ToJpeg() : painting.ToPng(), painting.width, painting.height};
}

// ---- file formats

static void WriteFile(const std::string& path, const std::string& bytes) {
  if (!engine::Files::Write(path, bytes)) engine::Fail("its packed file cannot be written");
}
static void WriteHidden(const std::string& path, std::string bytes) {
  Live::CryptedValue::XORLenZebra(bytes);
  WriteFile(path, bytes);
}
// Archives of the same text differ each time, so the old one is kept if its text has not changed.
void Stored::WriteText(const std::string& source, const std::string& path) const {
  if (fs::exists(path) &&
      engine::Archive::ReadFirst(engine::Files::Read(path).value_or(""), password_) == engine::Files::Read(source))
    return;
  if (engine::Archive::Pack({source}, path, password_) != engine::Archive::Result::Good)
    engine::Fail("its packed file cannot be written");
}

void Stored::WriteMessages(const std::vector<std::string>& sources, const std::string& path) const {
  Live::MessageManager::MessageFile all;
  for (const std::string& source : sources) {
    Live::MessageManager::MessageFile file;
    if (!engine::FromJson(engine::Files::Read(source).value_or(""), file, source)) engine::Fail(source + " is no list");
    std::ranges::move(file.Messages, std::back_inserter(all.Messages));
  }
  WriteMade(engine::ToJson(all), path);
}
void Stored::WriteMade(const std::string& text, const std::string& path) const {
  const std::string source = path + ".json";
  WriteFile(source, text);
  WriteText(source, path);
  engine::Files::Remove(source);
}

LIVE_ServerAssetData Stored::RowOf(const std::string& key, int first) const {
  const std::string path = PathOf(key);
  LIVE_ServerAssetData row;
  row.key = key;
  row.hash = VX::Common::HashMisc::FileHash(VX::Common::HashMisc::Algorithm::SHA1, path);
  row.first = first;
  row.size = int(fs::file_size(path));
  return row;
}
FileRows Stored::Write(const std::string& key, const ServedFile& file, const Package& package) const {
  FileRows rows;
  const auto addRow = [&](const std::string& itsKey) { rows.push_back(RowOf(itsKey, file.rule.first)); };
  const std::string& source = file.sources[0];
  switch (file.form) {
    case Form::Text:
      if (package.Entries().empty()) WriteText(source, PathOf(key));
      else WriteMade(package.Entries()[0].bytes, PathOf(key));
      break;
    case Form::Messages: WriteMessages(file.sources, PathOf(key)); break;
    case Form::File: WriteFile(PathOf(key), engine::Files::Read(source).value_or("")); break;
    case Form::Picture: WriteHidden(PathOf(key), MakePicture(source, file.rule).bytes); break;
    case Form::Bundle:
      for (const auto& [ending, bytes] : package.Files()) {
        WriteFile(PathOf(key + ending), bytes);
        addRow(key + ending);
      }
      if (package.Entries().empty()) return rows;
      WriteHidden(PathOf(key), package.Bytes());
  }
  addRow(key);
  return rows;
}

bool Stored::ReadEntries(const std::string& key, Package& into) const {
  std::string bytes = engine::Files::Read(PathOf(key)).value_or("");
  Live::CryptedValue::XORLenZebra(bytes);
  std::istringstream packed(std::move(bytes));
  return into.ReadEntries(packed);
}

// ---- the list

void Stored::AddSame(FileRows& rows) const {
  std::map<std::string, LIVE_ServerAssetData> all;
  std::set<std::string> keys;
  for (const LIVE_ServerAssetData& row : rows) all[row.key] = row, keys.insert(row.key);
  for (const auto& [key, other] : FindSame(keys)) {
    fs::remove(PathOf(key));
    fs::create_hard_link(PathOf(other), PathOf(key));
    rows.push_back(all[other]);
    rows.back().key = key;
  }
}

void Stored::AddPackages(FileRows& rows) const {
  std::map<std::string, std::vector<std::string>> packages;
  for (const LIVE_ServerAssetData& row : rows)
    if (const std::string package = row.Package(); !package.empty()) packages[package].push_back(row.key);
  for (const auto& [package, keys] : packages) {
    if (keys.size() < 2) continue;
    std::string bytes;
    for (const std::string& key : keys) bytes += engine::Files::Read(PathOf(key)).value();
    WriteFile(PathOf(package), bytes);
    rows.push_back(RowOf(package, 0));  // the files in it are those of the first download
  }
}

namespace {
class FileList final : public Live::CryptDatabase {
 public:
  explicit FileList(std::string path) : path_(std::move(path)) { engine::Database::Remove(path_); }
  ~FileList() override { VX::VX_SQLiteManager::Instance()->Close(path_); }
  std::string DbFilePath() const override { return path_; }

 private:
  std::vector<const engine::Table*> Tables() const override { return {&engine::TableOf<LIVE_ServerAssetData>()}; }
  const std::string path_;
};
}  // namespace

void Stored::WriteList(const FileRows& rows) const {
  const std::string fresh = ListPath() + ".new";
  {
    FileList list(fresh);
    list.AllOrNothing([&] {
      for (const LIVE_ServerAssetData& row : rows) list.Insert(row);
    });
  }
  if (!engine::Files::Move(fresh, ListPath())) engine::Fail("the list of served files cannot be written");

  std::set<std::string> known{ListPath(), StatePath(), folder_ + "/" + ResourceManagerLogic::masterDataFileName};
  for (const LIVE_ServerAssetData& row : rows) known.insert(PathOf(row.key));
  for (const std::string& path : engine::Files::List(folder_))
    if (!known.contains(path)) engine::Files::Remove(path);
}
bool Stored::HasList() const {
  return fs::exists(ListPath()) &&
         (!fs::exists(kSameFiles) || fs::last_write_time(kSameFiles) < fs::last_write_time(ListPath()));
}
bool Stored::HasAll(const FileRows& rows) const {
  return std::ranges::all_of(rows, [&](const LIVE_ServerAssetData& row) { return fs::exists(PathOf(row.key)); });
}
std::string Stored::PathOf(const std::string& key) const {
  return folder_ + "/" + ResourceManagerLogic::GetResourceUrlFileName(key);
}
std::string Stored::ListPath() const { return folder_ + "/" + ResourceManagerLogic::GetResourceSqliteFileName(); }
}  // namespace pack
