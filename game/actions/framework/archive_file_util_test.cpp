#include "game/actions/framework/archive_file_util.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <zip.h>

#include <cstring>

#include "engine/files.h"
#include "engine/world.h"
#include "testing/folder.h"

namespace VX {
namespace {
namespace Zip = VX_ArchiveFileUtil_Zip;

// As a stranger makes it.
std::string Strange(const char* name, std::string_view text, uint32_t rights = 0) {
  const std::string path = Files::Saved("strange.zip");
  zip_t* zip = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  zip_file_add(zip, "good.txt", zip_source_buffer(zip, "good", 4, 0), 0);
  const auto index = zip_uint64_t(zip_file_add(zip, name, zip_source_buffer(zip, text.data(), text.size(), 0), 0));
  if (rights) zip_file_set_external_attributes(zip, index, 0, ZIP_OPSYS_UNIX, rights << 16);
  EXPECT_EQ(zip_close(zip), 0);
  return path;
}

TEST(Archives, GiveBackWhatWasPacked) {
  const TestFolder folder;
  const std::string a = Files::Saved("in/花.txt"), b = Files::Saved("in/b.bin"), zip = Files::Saved("new/all.zip");
  const std::string large(300'000, 'x');
  Files::Write(a, "first");
  Files::Write(b, large);
  EXPECT_EQ(Zip::Compress({a, Files::Saved("missing"), b}, zip).reason, "Input file was not found");
  EXPECT_FALSE(Files::Exists(zip));
  for (const std::string password : {"", "secret"}) {
    ASSERT_EQ(Zip::Compress({a, b}, zip, password).reason, "");
    const std::string out = Files::Saved("out" + password);
    EXPECT_EQ(Zip::Decompress(zip, out, password).reason, "");
    EXPECT_EQ(Files::Read(out + "/花.txt"), "first");
    EXPECT_EQ(Files::Read(out + "/b.bin"), large);
    std::string text;
    EXPECT_EQ(Zip::DecompressToMemory(zip, text, password).reason, "");
    EXPECT_EQ(text, "first");
  }
  std::string text = "old";
  EXPECT_EQ(Zip::DecompressToMemory(zip, text, "guessed").reason, "unknown");
  EXPECT_EQ(text, "");
  EXPECT_EQ(Zip::Decompress(zip, Files::Saved("guessed"), "guessed").reason, "file read error");
  EXPECT_TRUE(Files::List(Files::Saved("guessed")).empty());
  EXPECT_EQ(Zip::Decompress(Files::Saved("missing"), folder.path).reason, "Input file was not found");
  EXPECT_EQ(ZipUtil::StatusCodeToReasonString(7), "UnKnown Error, statusCode : 7");
}

TEST(Archives, OfStrangersAreRefusedWhole) {
  const TestFolder folder;
  const std::string out = Files::Saved("deep/out");
  EXPECT_EQ(Zip::Decompress(Strange("below/file.txt", "fine"), out).reason, "");
  EXPECT_EQ(Files::Read(out + "/below/file.txt"), "fine");
  Files::Remove(out);
  const std::string absolute = folder.path + "stolen";
  for (const std::string& name : {std::string("../stolen"), std::string("a/../../stolen"), absolute})
    EXPECT_EQ(Zip::Decompress(Strange(name.c_str(), "x"), out).reason, "file read error") << name;
  EXPECT_EQ(Zip::Decompress(Strange("link", "/etc", S_IFLNK | 0777), out).reason, "file read error");

  // One that says it is shorter, or a thousand times longer, than it is: the size stands 24 bytes into its entry of the
  // directory at the end.
  for (const uint32_t said : {10u, 4'000'000'000u}) {
    std::string bytes = *Files::Read(Strange("more.txt", std::string(100'000, 'x')));
    const size_t entry = bytes.rfind("PK\1\2");
    std::memcpy(bytes.data() + entry + 24, &said, 4);
    const std::string path = Files::Saved("lying.zip");
    Files::Write(path, bytes);
    EXPECT_EQ(Zip::Decompress(path, out).reason, "file read error") << said;
  }
  // One that claims more bytes than it has.
  std::string bytes = *Files::Read(Strange("more.txt", std::string(100'000, 'x')));
  const uint32_t packed = 1'000'000'000, whole = 4'000'000'000;
  std::memcpy(bytes.data() + bytes.find("PK\1\2") + 20, &packed, 4);
  std::memcpy(bytes.data() + bytes.find("PK\1\2") + 24, &whole, 4);
  std::string text;
  EXPECT_EQ(Zip::DecompressMemoryToMemory(bytes, text).reason, "unknown");
  Files::Write(Files::Saved("lying.zip"), bytes);
  EXPECT_EQ(Zip::Decompress(Files::Saved("lying.zip"), out).reason, "file read error");
  EXPECT_FALSE(Files::Exists(absolute));
  EXPECT_FALSE(Files::Exists(out + "/good.txt"));
  EXPECT_FALSE(Files::Exists(out + "/more.txt"));

  const std::string good = *Files::Read(Strange("a", "b"));
  for (const std::string& damaged : {std::string(), std::string("no archive"), good.substr(0, good.size() / 2)})
    EXPECT_EQ(Zip::DecompressMemoryToMemory(damaged, text).reason, "unknown");
  const std::string empty = "PK\5\6" + std::string(18, 0);
  EXPECT_EQ(Zip::DecompressMemoryToMemory(empty, text).reason, "");
  EXPECT_EQ(text, "");
}

TEST(Archives, AreReadOnAnotherThread) {
  const TestFolder folder;
  const std::string bytes = *Files::Read(Strange("second", "more"));
  std::vector<std::string> told;
  const auto tell = [&](Zip::Status status, std::string result) { told.push_back(status.reason + ":" + result); };
  Task good = Zip::AsyncDecompressMemoryToMemoryCoroutine(bytes, "", tell);
  Task bad = Zip::AsyncDecompressMemoryToMemoryCoroutine("nonsense", "", tell);
  while (good.Step()) World::Step();
  while (bad.Step()) World::Step();
  EXPECT_EQ(told, (std::vector<std::string>{":good", "unknown:"}));
}
}  // namespace
}  // namespace VX
