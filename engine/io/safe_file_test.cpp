#include "engine/safe_file.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/job.h"
#include "engine/log.h"
#include "testing/folder.h"

using namespace engine;

namespace {
using enum SafeFile::State;

struct SafeFiles : testing::Test {
  const TestFolder folder;
  const std::string path = Files::Saved("deep/notes"), mirror = path + "2";
  const std::string words = "a text, and more of it";
  std::string text;

  SafeFile::State Read() {
    text.clear();
    return SafeFile(path).Read(text);
  }
};

TEST_F(SafeFiles, SurviveWhateverHappensToOneCopy) {
  if (Files::Exists("/dev/shm")) setenv("TMPDIR", "/dev/shm", 1);
  ASSERT_EQ(Read(), Missing);
  ASSERT_TRUE(SafeFile(path).Write(words));
  AwaitWrites();
  const std::string sound = *Files::Read(path);
  std::vector<std::string> damaged;
  for (size_t i = 0; i < sound.size(); ++i) {
    damaged.push_back(sound);
    damaged.back()[i] ^= 1;
    damaged.push_back(sound.substr(0, i));
  }
  logSink = [](LogLevel, std::string_view) {};
  for (const std::string& copy : {path, mirror}) {
    for (const std::string& bytes : damaged) {
      Files::Write(copy, bytes);
      EXPECT_EQ(Read(), Whole);
      EXPECT_EQ(text, words);
    }
    Files::Remove(copy);
    EXPECT_EQ(Read(), Whole);
    EXPECT_EQ(Files::Read(copy), sound) << "it is restored";

    Files::Remove(copy);
    Files::Write(copy + "/a folder", "cannot be read as a file");
    EXPECT_EQ(Read(), Whole);
    EXPECT_EQ(text, words);
    Files::Remove(copy);
    EXPECT_EQ(Read(), Whole);
  }
  logSink = nullptr;
}

TEST_F(SafeFiles, TellWhyThereIsNothing) {
  ASSERT_TRUE(SafeFile(path).Write(words));
  AwaitWrites();
  Files::Write(path, "?");
  Files::Remove(mirror);
  Files::Write(mirror + "/a folder", "");
  SafeFile file(path);
  EXPECT_EQ(file.Read(text), Unreadable);
  EXPECT_FALSE(file.Write("new"));
  EXPECT_EQ(Files::Read(path), "?");

  Files::Remove(mirror);
  EXPECT_EQ(file.Read(text), Damaged);
  EXPECT_TRUE(file.Write("new"));
  EXPECT_EQ(Files::Read(path + ".broken"), "?");
  EXPECT_EQ(Read(), Whole);
  EXPECT_EQ(text, "new");
}

TEST_F(SafeFiles, TakeOverFilesWithoutAChecksum) {
  Files::Write(path, "old");
  EXPECT_EQ(Read(), Damaged);
  SafeFile file(path, 0600, [](const std::string& bytes) { return bytes == "old"; });
  EXPECT_EQ(file.Read(text), Whole);
  EXPECT_EQ(text, "old");
  EXPECT_EQ(Read(), Whole) << "now it has one";
}
}  // namespace
