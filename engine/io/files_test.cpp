#include "engine/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>
#include <filesystem>

#include "testing/folder.h"

using namespace engine;

namespace {
TEST(Files, AreWrittenWholeOrNotAtAll) {
  const TestFolder folder;
  const std::string path = Files::Saved("songs/one.txt"), large(100'000, 'x');
  ASSERT_TRUE(Files::Write(path, "first, which is long"));
  ASSERT_TRUE(Files::Write(path, "second"));
  EXPECT_EQ(Files::Read(path), "second");

  std::signal(SIGXFSZ, SIG_IGN);  // a limit for the size of files simulates a full disk
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit full{50'000, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  const bool written = Files::Write(path, large);
  setrlimit(RLIMIT_FSIZE, &usual);
  EXPECT_FALSE(written);
  EXPECT_EQ(Files::Read(path), "second");
  EXPECT_EQ(Files::List(Files::Saved("songs")), std::vector{path});  // there is no temporary file

  ASSERT_TRUE(Files::Write(path, large));
  EXPECT_EQ(Files::Read(path), large);
}

TEST(Files, StayBelowTheirFolder) {
  const TestFolder folder;
  EXPECT_EQ(Files::Saved("a/b..c/d"), folder.path + "a/b..c/d");
  EXPECT_EQ(Files::Saved(""), folder.path);
  const std::vector<std::string> outside{"../x", "a/../../x", "..", "/etc/passwd", std::string("a\0b", 3)};
  for (const std::string& name : outside) {
    EXPECT_EQ(Files::Saved(name), "") << name;
    EXPECT_EQ(Files::BuiltIn(name), "") << name;
  }
  EXPECT_FALSE(Files::Write(Files::Saved("../x"), "x"));
  EXPECT_TRUE(Files::BuiltIn("scenes").ends_with("/content/scenes"));
}

TEST(Files, MoveListAndLeave) {
  const TestFolder folder;
  const std::string a = Files::Saved("a.json"), b = Files::Saved("new/b.json"), c = Files::Saved("new/c.txt");
  Files::Write(a, "a");
  Files::Write(b, "b");
  Files::Write(c, "c");
  EXPECT_FALSE(Files::Move(Files::Saved("missing"), b));
  EXPECT_EQ(Files::Read(b), "b");
  EXPECT_TRUE(Files::Move(a, b));
  EXPECT_EQ(Files::Read(b), "a");
  EXPECT_FALSE(Files::Exists(a));
  EXPECT_TRUE(Files::Copy(b, a));
  EXPECT_EQ(Files::Read(a), "a");
  EXPECT_FALSE(Files::Copy(folder.path, a));  // a folder cannot be copied
  EXPECT_EQ(Files::Read(a), "a");
  Files::Remove(a);
  EXPECT_EQ(Files::List(Files::Saved("new")), (std::vector{b, c}));
  EXPECT_EQ(Files::List(Files::Saved(""), ".json"), std::vector<std::string>());
  EXPECT_TRUE(Files::Remove(Files::Saved("new")));
  EXPECT_TRUE(Files::Remove(Files::Saved("new")));
  EXPECT_FALSE(Files::Exists(b));
  EXPECT_EQ(Files::Read(b), std::nullopt);
  EXPECT_EQ(Files::Read(folder.path), std::nullopt);
  EXPECT_GT(Files::FreeMegabytes(), 0);
}

TEST(Files, MoveToAnotherDisk) {
  const TestFolder folder;
  std::string other = "/dev/shm/gosen-XXXXXX";
  struct stat here, there;
  if (!mkdtemp(other.data())) GTEST_SKIP() << "there is no other disk";
  stat(folder.path.c_str(), &here);
  stat(other.c_str(), &there);
  const std::string path = Files::Saved("a"), moved = other + "/new/a";
  Files::Write(path, "a");
  EXPECT_TRUE(Files::Move(path, moved));
  EXPECT_EQ(Files::Read(moved), "a");
  EXPECT_FALSE(Files::Exists(path));
  Files::Remove(other);
  if (here.st_dev == there.st_dev) GTEST_SKIP() << "it is the same disk";
}
}  // namespace
