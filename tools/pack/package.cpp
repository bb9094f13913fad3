#include "tools/pack/package.h"

#include <filesystem>
#include <fstream>

#include "engine/files.h"
#include "engine/io/packed_format.h"

namespace pack {
void Package::Add(std::string_view kind, std::string_view name, std::string_view about, std::string_view bytes) {
  entries_.push_back({std::string(kind), std::string(name), std::string(about), std::string(bytes), source});
}

void Package::AddFile(std::string_view ending, std::string_view bytes) {
  files_.push_back({std::string(ending), std::string(bytes)});
}

static bool WriteChanged(const std::string& path, std::string_view bytes) {
  return (engine::Files::Exists(path) && engine::Files::Read(path) == bytes) || engine::Files::Write(path, bytes);
}
std::string Package::Bytes() const {
  engine::PackedDirectory directory{needs, {}};
  size_t end = 0;
  for (const Entry& entry : entries_) {
    directory.entries.push_back({entry.kind, entry.name, entry.source,
                                 engine::Json(entry.about.empty() ? "null" : entry.about), end, entry.bytes.size()});
    end = (end + entry.bytes.size() + 15) / 16 * 16;
  }
  std::string file = engine::BeginPacked(directory);
  file.reserve(file.size() + end);
  for (const Entry& entry : entries_) {
    file += entry.bytes;
    file.append((16 - entry.bytes.size() % 16) % 16, '\0');
  }
  return file;
}
bool Package::Write(const std::string& path) const {
  std::error_code error;
  std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
  bool isWritten = WriteChanged(path, Bytes());
  for (const auto& [ending, bytes] : files_)
    isWritten &= WriteChanged(std::filesystem::path(path).replace_extension(ending), bytes);
  return isWritten;
}

bool Package::ReadEntries(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return ReadEntries(file);
}
bool Package::ReadEntries(std::istream& file) try {
  const engine::PackedDirectory directory = engine::ReadPackedDirectory(file);
  needs = packedNeeds = directory.needs;
  for (const engine::PackedEntry& entry : directory.entries) {
    source = entry.source;
    Add(entry.kind, entry.name, entry.about.Text(), "");
  }
  return true;
} catch (const std::exception&) {
  return false;
}
}  // namespace pack
