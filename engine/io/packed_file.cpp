#include "engine/io/packed_file.h"

#include <unordered_map>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {
static auto& Kinds() {
  static auto& kinds = *new std::unordered_map<std::string_view, AssetKind::Read>;
  return kinds;
}
AssetKind::AssetKind(std::string_view kind, Read read) { Kinds()[kind] = read; }

std::string BeginPacked(const PackedDirectory& directory) {
  std::string text = ToJson(directory);
  constexpr size_t begin = kPackedSign.size() + 4;
  text.append((16 - (begin + text.size()) % 16) % 16, ' ');  // aligns the data that follows to 16 bytes
  std::string file(kPackedSign);
  for (int i = 0; i < 4; ++i) file += char(text.size() >> 8 * i);
  return file += text;
}
PackedDirectory ReadPackedDirectory(std::istream& file) {
  std::string head(kPackedSign.size() + 4, '\0');
  if (!file.read(head.data(), std::streamsize(head.size())) || !head.starts_with(kPackedSign))
    Fail("it is no packed file of this version");
  size_t size = 0;
  for (size_t i = 0; i < 4; ++i) size |= size_t(uint8_t(head[kPackedSign.size() + i])) << 8 * i;
  constexpr size_t most = 64 << 20;
  std::string text(std::min(size, most), '\0');
  if (size > most || !file.read(text.data(), std::streamsize(size))) Fail("its directory is cut off");
  PackedDirectory directory;
  if (!FromJson(text, directory)) Fail("its directory is broken");
  return directory;
}
std::string Bundle::OfPicture(std::string_view pngOrJpeg) {
  return BeginPacked({{}, {{.kind = "texture", .about = Json("{}"), .size = pngOrJpeg.size()}}}).append(pngOrJpeg);
}

void PackedFile::Read() {
  std::call_once(once_, [this] {
    try {
      Unpack(Bytes());
      isSound = true;
    } catch (...) {
      LogException(path);
    }
    isRead_ = true;
  });
}

std::span<const std::byte> PackedFile::Bytes() {
  // Textures are uploaded directly from a mapped file, and only those whose turn it is take memory. This is safe: a
  // packed file is never changed, only replaced by a new one.
  if (!decode_) return mapped_.emplace(path).bytes;
  std::optional<std::string> stored = Files::Read(path);
  if (!stored) Fail("it cannot be read");
  decoded_ = decode_(std::move(*stored));
  return std::as_bytes(std::span(decoded_));
}

void PackedFile::Unpack(std::span<const std::byte> bytes) {
  struct Buffer : std::streambuf {
    explicit Buffer(std::span<const std::byte> bytes) {
      char* const begin = const_cast<char*>(reinterpret_cast<const char*>(bytes.data()));
      setg(begin, begin, begin + bytes.size());
    }
  } buffer(bytes);
  std::istream file(&buffer);
  PackedDirectory directory = ReadPackedDirectory(file);
  bytes = bytes.last(size_t(buffer.in_avail()));
  needs = std::move(directory.needs);
  for (const PackedEntry& entry : directory.entries) try {
      const auto kind = Kinds().find(entry.kind);
      if (kind == Kinds().end()) Fail("nobody knows this kind");
      if (entry.from > bytes.size() || entry.size > bytes.size() - entry.from) Fail("its bytes are cut off");
      contents.push_back({entry.kind, entry.name, kind->second(entry, bytes.subspan(entry.from, entry.size))});
      if (entry.kind == "template") contents.push_back({"object", entry.name, Kinds().at("object")(entry, {})});
    } catch (...) {
      LogException(Format("{0}, {1} {2}", path, entry.kind, entry.name));
    }
}
}  // namespace engine
