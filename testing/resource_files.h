// Files as the resource server has them, for tests and benchmarks.
#pragma once

#include "engine/cipher.h"
#include "engine/io/packed_format.h"
#include "game/framework/crypt/hash_misc.h"
#include "game/resources/file_manager.h"
#include "game/resources/loading/resource_manager.h"
#include "game/resources/loading/resource_manager_logic.h"

namespace Live {
// Makes what a resource server hands out: contents, their hashes, and the database that lists
// them. A test builds contents with BundleOf or TwoPixels, may pass them through Hidden, and
// describes them in rows for WriteFileList.
inline std::string Sha1(std::string_view bytes) {
  return VX::Common::HashMisc::StrHash(VX::Common::HashMisc::Algorithm::SHA1, bytes);
}
// A bundle of texts, as it comes with the program or, hidden, lies on the server.
inline std::string BundleOf(const std::vector<std::pair<std::string, std::string>>& texts) {
  PackedDirectory directory;
  std::string all;
  for (const auto& [name, text] : texts) {
    // The offset counts within the texts alone, without the directory before them: "ab" and "cde"
    // get from 0 with size 2, and from 2 with size 3.
    directory.entries.push_back(
        {.kind = "text", .name = name, .about = Json("null"), .from = all.size(), .size = text.size()});
    all += text;
  }
  return BeginPacked(directory) + all;
}
inline std::string TwoPixels() {  // a PNG file
  return Cipher::FromHex(
      "89504e470d0a1a0a0000000d49484452000000020000000108020000007b40e8dd0000000d4944415478da63f8cf0004ff01070001ff3d7d"
      "8c490000000049454e44ae426082");
}
inline std::string Hidden(std::string bytes) {
  CryptedValue::XORLenZebra(bytes);
  return bytes;
}
struct WrittenFileList final : CryptDatabaseBase<WrittenFileList> {
  static inline std::string path;
  std::string DbFilePath() const override { return path; }
  std::vector<const Table*> Tables() const override { return {&TableOf<LIVE_ServerAssetData>()}; }
};
inline void WriteFileList(const std::string& path, const std::vector<LIVE_ServerAssetData>& files) {
  // Set before Instance is asked for, because DbFilePath takes the path from here.
  WrittenFileList::path = path;
  // Otherwise rows of an earlier list at this path could remain.
  Database::Remove(path);
  auto& list = *WrittenFileList::Instance();
  list.AllOrNothing([&] {
    for (const LIVE_ServerAssetData& file : files) list.Insert(file);
  });
}
}  // namespace Live
