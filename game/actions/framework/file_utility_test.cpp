/*
 * Checks the file functions on real files in a test folder that stands in for the saved files.
 * Contents are written, one operation runs, and the files are read back, often through the
 * engine's own layer, so that a mistake in one function isn't hidden by another. The asynchronous
 * functions are stepped by hand until they end.
 */
#include "game/actions/framework/file_utility.h"

#include <gtest/gtest.h>

#include "engine/files.h"
#include "engine/world.h"
#include "testing/folder.h"

namespace VX::Common {
namespace {
using HXBase::Utility::PathUtility::CombinePaths;
namespace Hx = HXBase::Utility::FileUtility;
using Paths = std::vector<std::string>;

TEST(FileUtility, CopiesAndMovesWithoutLosingAnything) {
  const TestFolder folder;
  const std::string root = FileUtility::PersistentDataPath(), a = root + "/a.txt", b = root + "/new/b.txt";
  EXPECT_EQ(root + "/", folder.path);
  FileUtility::WriteAllBytes(a, "one");
  FileUtility::WriteAllBytes(b, "two");
  // Both failures must leave the destination as it was, which the read below confirms with "two".
  EXPECT_ANY_THROW(FileUtility::Move(root + "/missing", b));
  EXPECT_ANY_THROW(FileUtility::Copy(a, b, false));
  EXPECT_EQ(FileUtility::GetFileByte(b), "two");
  FileUtility::Move(a, b);
  EXPECT_EQ(FileUtility::GetFileByte(b), "one");
  EXPECT_FALSE(Hx::IsExists(a));

  const std::string songs = root + "/songs", moved = root + "/moved";
  Files::Write(songs + "/deep/x", "x");
  Files::Write(songs + "/.hidden", "y");
  Files::Write(moved + "/stays", "z");
  EXPECT_TRUE(FileUtility::CopyLookCacheForDirectory(songs, root + "/seen", true));
  EXPECT_EQ(Files::Read(root + "/seen/deep/x"), "x");
  EXPECT_FALSE(Files::Exists(root + "/seen/.hidden"));
  // The same mistake in three spellings: the folder itself, a subfolder with a slash at the end,
  // and a path that reaches it through "..".
  for (const std::string& into : {songs, songs + "/deep/", root + "/new/../songs/deeper"})
    EXPECT_ANY_THROW(FileUtility::MoveDirectory(songs, into)) << into;
  // With this file, moving "songs" into its parent would put "songs/songs/y" at "songs/y", in the
  // folder to be deleted, so the move must throw.
  Files::Write(songs + "/songs/y", "y");
  EXPECT_ANY_THROW(FileUtility::MoveDirectory(songs, root));
  EXPECT_EQ(Files::Read(songs + "/songs/y"), "y");
  // Unlike the cases above this doesn't throw: the copy reports the file and returns false, and
  // the source stays.
  FileUtility::MoveDirectory(songs, b);  // a file stands there
  EXPECT_EQ(Files::Read(songs + "/deep/x"), "x");
  FileUtility::MoveDirectory(songs, moved);
  EXPECT_EQ(Files::Read(moved + "/deep/x"), "x");
  EXPECT_EQ(Files::Read(moved + "/.hidden"), "y");
  EXPECT_EQ(Files::Read(moved + "/stays"), "z");
  EXPECT_FALSE(Files::Exists(songs));

  FileUtility::Delete(moved);  // no file
  // Only folders are listed, in sorted order. "songs" is the nested folder from above, now merged
  // into the destination.
  EXPECT_EQ(Hx::GetDirectoryFiles(moved), (Paths{moved + "/deep", moved + "/songs"}));
  EXPECT_EQ(Hx::GetDirectoryFiles(moved, "s*y?"), Paths{moved + "/stays"});
  EXPECT_ANY_THROW(FileUtility::DeleteDirectory(moved, false));
  FileUtility::DeleteDirectory(moved);
  // The second call meets a missing folder and must do nothing.
  FileUtility::DeleteDirectory(moved);
  EXPECT_FALSE(Files::Exists(moved));
}

TEST(FileUtility, LeavesAnIdenticalFileAlone) {
  const TestFolder folder;
  const std::string a = Files::Saved("a"), b = Files::Saved("b");
  Files::Write(a, "same");
  Files::Write(b, "same");
  // A copy would replace this fixed time, so finding it unchanged proves that nothing was written.
  const auto before = std::filesystem::file_time_type();
  std::filesystem::last_write_time(b, before);
  FileUtility::CopyLookCache(a, b);
  EXPECT_EQ(std::filesystem::last_write_time(b), before);
  // "else" is as long as "same", so only the hash can reveal the difference.
  Files::Write(a, "else");
  FileUtility::CopyLookCache(a, b);
  EXPECT_EQ(Files::Read(b), "else");
  EXPECT_ANY_THROW(FileUtility::CopyLookCache(Files::Saved("missing"), b));
}

TEST(FileUtility, ReadsAndWritesOnAnotherThread) {
  const TestFolder folder;
  const std::string path = Files::Saved("lines"), missing = Files::Saved("missing");
  FileUtility::WriteTextFile(path, "花\r\n\nlast\n");
  // The mark takes 3 bytes, the character 3, the three break characters 3, "last" 4 and the final
  // break 1.
  EXPECT_EQ(Files::Read(path)->size(), 14u);  // with the mark
  Paths told;
  const auto tell = [&](std::optional<std::string> text) { told.push_back(text.value_or("none")); };
  const auto tellError = [&](const std::string& error) { told.push_back(error.empty() ? "copied" : "failed"); };
  Paths lines;
  std::vector<Task> tasks;
  // Steps the world between the steps of the task, so that results from the other thread can
  // arrive.
  const auto run = [](Task task) {
    while (task.Step()) World::Step();
  };
  run(FileUtility::GetFileTextAsync(path, tell));
  run(FileUtility::GetFileByteAsync(missing, tell));
  run(FileUtility::GetFileLineTextsAsync(path, [&](std::optional<Paths> read) { lines = read.value(); }));
  run(FileUtility::CopyAsync(path, Files::Saved("copy"), tellError));
  // The copy exists since the call before, so with overwriting off this one must fail.
  run(FileUtility::CopyAsync(path, Files::Saved("copy"), tellError, false));
  run(FileUtility::AsyncCopyStreamingAssetTo(missing, path, tellError));
  EXPECT_EQ(told, (Paths{"花\r\n\nlast\n", "none", "copied", "failed", "failed"}));
  EXPECT_EQ(lines, (Paths{"花", "", "last"}));

  Answer<bool> isWritten;
  // The answer is both the owner that must still exist and the callback that receives the result.
  FileUtility::WriteAllBytesStream(&isWritten, path, "short", isWritten);
  while (!isWritten.IsOver()) World::Step();
  EXPECT_TRUE(isWritten.Result());
  // The old 14 bytes are replaced as a whole, with no remains after the shorter text.
  EXPECT_EQ(Files::Read(path), "short");
}

TEST(FileUtility, FindsItsWay) {
  EXPECT_EQ(FileUtility::ConvertRelativePath("/a/b/c.txt", "/a/b"), "c.txt");
  // Only the leading folder is cut off, although "a/b" occurs again later in the path.
  EXPECT_EQ(FileUtility::ConvertRelativePath("/a/b/x/a/b/c", "/a/b/"), "x/a/b/c");
  EXPECT_EQ(FileUtility::ConvertRelativePath("/a/bc.txt", "/a/b"), std::nullopt);
  EXPECT_EQ(FileUtility::ConvertRelativePath("", "/a/b"), std::nullopt);
  EXPECT_EQ(CombinePaths({"a", "", "b"}), "a/b");
  EXPECT_EQ(CombinePaths({"a", "/b", "c"}), "/b/c");
  EXPECT_EQ(CombinePaths({}), "");
  EXPECT_EQ(FileUtility::GetNearDirectoryByFolderName("/x/Resources/ui/a.png", "Resources"), "/x/Resources");
  // The search goes upwards and meets "Assets" before it could reach "Resources".
  EXPECT_EQ(FileUtility::GetNearDirectoryByFolderName("Resources/Assets/ui/a.png", "Resources"), std::nullopt);
  EXPECT_EQ(FileUtility::GetNearDirectoryByFolderName("/a/b", "x"), std::nullopt);
}
}  // namespace
}  // namespace VX::Common
