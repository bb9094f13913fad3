/*
 * Reads, writes, copies and finds files on top of the engine's file layer and std::filesystem. A
 * failed read, write, copy or move becomes an exception in the blocking functions; the
 * asynchronous reads and copies run those same functions on another thread and hand the outcome to
 * a callback. Moving a folder builds on the copy that skips identical files, and deletes the
 * source only after that copy succeeds. Whether one path lies in another is judged on normalised
 * absolute paths.
 */
#include "game/actions/framework/file_utility.h"

#include <fnmatch.h>

#include <algorithm>
#include <filesystem>

#include "engine/cipher.h"
#include "engine/files.h"
#include "engine/job.h"
#include "engine/log.h"

namespace fs = std::filesystem;

namespace VX::Common::FileUtility {
namespace {
constexpr std::string_view kMark = "\xEF\xBB\xBF";

// A lone "/" stays, because removing it would turn the root into an empty path.
std::string WithoutSlash(std::string path) {
  while (path.size() > 1 && path.ends_with('/')) path.pop_back();
  return path;
}
void Check(bool isDone, const std::string& path, const char* what) {
  if (!isDone) Fail(path + " cannot be " + what);
}
// Resolves ".." in the text and drops the last slash: "/r/new/../songs/" becomes "/r/songs". A
// slash left at the end would add an empty last part and upset the comparison in Holds.
fs::path Whole(const std::string& path) { return WithoutSlash(fs::absolute(path).lexically_normal()); }
// Compares whole path parts, so "/a/b" holds "/a/b/c.txt" but not "/a/bc.txt". A folder also holds
// itself.
bool Holds(const fs::path& folder, const fs::path& path) {
  return std::mismatch(folder.begin(), folder.end(), path.begin(), path.end()).first == folder.end();
}

// The answer lives in the coroutine, which waits here until the background work has filled it. The
// callback then runs where the task is stepped, not on the other thread.
template <class T> Task ReadAsync(std::function<T()> read, FileCallback<T> callback) {
  Answer<std::optional<T>> answer;
  InBackground(
      &answer, [read] { return std::optional<T>(read()); }, answer);
  std::optional<T> result = co_await answer;
  if (callback) callback(std::move(result));
}
}  // namespace

std::string PersistentDataPath() { return WithoutSlash(Files::Saved("")); }
std::string StreamingAssetsPath() { return WithoutSlash(Files::BuiltIn("")); }

std::string GetFileByte(const std::string& path) {
  // Assert reports and returns false instead of throwing, so the check after the read is what
  // stops the function.
  Assert(Files::Exists(path), "file is not exist.");
  std::optional<std::string> bytes = Files::Read(path);
  Check(bytes.has_value(), path, "read");
  return std::move(*bytes);
}
std::string GetFileText(const std::string& path) {
  std::string text = GetFileByte(path);
  if (text.starts_with(kMark)) text.erase(0, kMark.size());
  return text;
}
// Accepts "\r\n", "\r" and "\n" as line ends. A break at the very end adds no empty line:
// "a\r\n\nb\n" gives "a", "" and "b".
std::vector<std::string> GetFileLineTexts(const std::string& path) {
  const std::string text = GetFileText(path);
  std::vector<std::string> lines;
  for (size_t at = 0; at < text.size();) {
    // Without a further break the search gives npos, which the minimum turns into the end of the
    // text.
    const size_t end = std::min(text.find_first_of("\r\n", at), text.size());
    lines.push_back(text.substr(at, end - at));
    // Steps over "\r\n" as one break; counting it as two would add an empty line after each such
    // line.
    at = end + (text.compare(end, 2, "\r\n") ? 1 : 2);
  }
  return lines;
}
Task GetFileByteAsync(std::string path, FileCallback<std::string> callback) {
  return ReadAsync<std::string>([path] { return GetFileByte(path); }, std::move(callback));
}
Task GetFileTextAsync(std::string path, FileCallback<std::string> callback) {
  return ReadAsync<std::string>([path] { return GetFileText(path); }, std::move(callback));
}
Task GetFileLineTextsAsync(std::string path, FileCallback<std::vector<std::string>> callback) {
  return ReadAsync<std::vector<std::string>>([path] { return GetFileLineTexts(path); }, std::move(callback));
}

void WriteAllBytes(const std::string& path, std::string_view bytes) {
  Check(Files::Write(path, bytes), path, "written");
}
// GetFileText takes the mark off again, but GetFileByte returns it with the other bytes.
void WriteTextFile(const std::string& path, std::string_view text) {
  WriteAllBytes(path, std::string(kMark) + std::string(text));
}
// Path and bytes move into the work, which therefore doesn't depend on the caller's variables. A
// failure arrives as false in `done`, not as an exception.
void WriteAllBytesStream(Ref<Thing> owner, std::string path, std::string bytes,
                         std::function<void(bool isWritten)> done) {
  InBackground(
      owner, [path = std::move(path), bytes = std::move(bytes)] { return Files::Write(path, bytes); },
      [done = std::move(done)](bool isWritten) {
        if (done) done(isWritten);
      });
}

void Copy(const std::string& source, const std::string& destination, bool isOverwrite) {
  if (!isOverwrite && Files::Exists(destination)) Fail(destination + " is there already");
  Check(Files::Copy(source, destination), source, "copied");
}
void Move(const std::string& source, const std::string& destination) {
  Check(Files::Move(source, destination), source, "moved");
}
void CopyStreamingAssetTo(const std::string& source, const std::string& destination) {
  if (!Files::Copy(source, destination)) Fail("streaming assets copy failed.");
}
Task CopyAsync(std::string source, std::string destination, ErrorCallback callback, bool isOverwrite) {
  Answer<std::string> answer;
  // An exception must not leave the background work, so its message becomes the result. The lambda
  // captures copies because it runs on another thread.
  const auto copy = [=]() -> std::string {
    try {
      Copy(source, destination, isOverwrite);
      return "";
    } catch (const std::exception& e) {
      return e.what();
    }
  };
  InBackground(&answer, copy, answer);
  std::string error = co_await answer;
  if (callback) callback(std::move(error));
}
Task AsyncCopyStreamingAssetTo(std::string source, std::string destination, ErrorCallback callback) {
  return CopyAsync(std::move(source), std::move(destination), std::move(callback));
}

void CopyLookCache(const std::string& source, const std::string& destination) {
  // Goes from cheap to costly: the hashes are computed only if both files exist with equal sizes.
  // Dates play no part. If the source is missing, either file_size or Copy throws.
  if (!Files::Exists(destination) || fs::file_size(source) != fs::file_size(destination) ||
      Cipher::Sha1OfFile(source) != Cipher::Sha1OfFile(destination))
    Copy(source, destination);
}
bool CopyLookCacheForDirectory(const std::string& source, const std::string& destination, bool isIgnoreHidden) {
  if (!Assert(fs::is_directory(source), "is not directory : sourceDirectoryName : {0}", source)) return false;
  // A missing destination is fine, since copying creates the folders. A file in its place is
  // reported and gives false, without an exception.
  if (!Assert(!Files::Exists(destination) || fs::is_directory(destination), "{0} is a file, not a folder", destination))
    return false;
  std::vector<fs::path> files;  // listed before copying, because `destination` may be below `source`
  // Keeps paths relative to the source, so the same tree arises below the destination. The hidden
  // test looks at the file's own name, not at the folders above it.
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(source))
    if (entry.is_regular_file() && !(isIgnoreHidden && entry.path().filename().string().starts_with('.')))
      files.push_back(entry.path().lexically_relative(source));
  for (const fs::path& file : files) CopyLookCache(fs::path(source) / file, fs::path(destination) / file);
  return true;
}
void MoveDirectory(const std::string& source, const std::string& destination) {
  if (!Assert(Files::Exists(source), "sourceDirectory is not exist, Invalid. DirecotryPath: {0}", source)) return;
  // Two cases are refused: a destination in the source, and a source in the destination whose
  // copies would land in the source itself. Moving "/r/songs" to "/r" is such a case if
  // "/r/songs/songs" exists, because its files would go to "/r/songs", which is deleted
  // afterwards.
  const fs::path from = Whole(source), to = Whole(destination);
  // Deleting the source would also delete copies below it.
  if (Holds(from, to) || (Holds(to, from) && Files::Exists(from / from.lexically_relative(to))))
    Fail(source + " cannot be moved into itself");
  // A false result or an exception from the copy leaves the source in place.
  if (CopyLookCacheForDirectory(source, destination)) DeleteDirectory(source);
}

void CreateDirectory(const std::string& path) {
  // A bare file name such as "a.txt" has an empty parent path, and there is nothing to create for
  // it.
  if (!path.empty()) fs::create_directories(path);
}
void CreateDirectoryFromFilePath(const std::string& path) { CreateDirectory(fs::path(path).parent_path()); }
void Delete(const std::string& path) {
  // The test is needed because fs::remove would also delete an empty folder.
  if (!fs::is_directory(path)) fs::remove(path);
}
void DeleteDirectory(const std::string& path, bool isRecursive) {
  if (!fs::is_directory(path)) return;
  // Without isRecursive, a folder that still has entries makes fs::remove throw.
  if (isRecursive) fs::remove_all(path);
  else fs::remove(path);
}

std::optional<std::string> ConvertRelativePath(const std::string& targetPath, const std::string& baseDirectoryPath) {
  if (targetPath.empty()) LogError("targetPath is null or empty, Invalid.");
  else if (baseDirectoryPath.empty()) LogError("baseDirectoryPath is null or empty, Invalid.");
  if (targetPath.empty() || baseDirectoryPath.empty()) return {};
  const fs::path target = Whole(targetPath), base = Whole(baseDirectoryPath);
  if (!Holds(base, target)) return {};
  // For equal paths lexically_relative would give ".", but callers get an empty text.
  return target == base ? "" : target.lexically_relative(base).string();
}
std::optional<std::string> GetNearDirectoryByFolderName(const std::string& filePath, std::string_view folderName) {
  for (fs::path folder = fs::path(filePath).parent_path();; folder = folder.parent_path()) {
    const std::string name = folder.filename();
    // The root and the end of a relative path have an empty name; without this stop the loop would
    // go on at "/" for ever. "Assets" is tested before the match, so a search for "Assets" itself
    // finds nothing.
    if (name.empty() || name == "Assets") return {};
    if (name == folderName) return folder;
  }
}
}  // namespace VX::Common::FileUtility

namespace HXBase::Utility {
bool FileUtility::IsExists(const std::string& path) { return Files::Exists(path); }
std::string FileUtility::GetFileName(const std::string& path) { return fs::path(path).filename(); }
std::string FileUtility::GetExtension(const std::string& path) { return fs::path(path).extension(); }
std::string FileUtility::GetFileNameWithoutExtension(const std::string& path) { return fs::path(path).stem(); }
std::string FileUtility::GetDirectoryName(const std::string& path) { return fs::path(path).parent_path(); }

static std::vector<std::string> List(const std::string& folder, auto&& isMeant) {
  std::vector<std::string> found;
  for (const fs::directory_entry& entry : fs::directory_iterator(folder))
    if (isMeant(entry)) found.push_back(entry.path());
  // The iterator gives entries in no fixed order, so sorting makes the result repeatable.
  std::sort(found.begin(), found.end());
  return found;
}
std::vector<std::string> FileUtility::GetDirectoryFiles(const std::string& folder, const std::string& pattern) {
  return List(folder, [&](const fs::directory_entry& entry) {
    // fnmatch returns 0 for a match. With FNM_NOESCAPE a backslash in the pattern is an ordinary
    // character.
    return entry.is_regular_file() && !fnmatch(pattern.c_str(), entry.path().filename().c_str(), FNM_NOESCAPE);
  });
}
std::vector<std::string> FileUtility::GetDirectoryFiles(const std::string& folder) {
  return List(folder, [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

std::string PathUtility::ProjectDirectory() { return fs::current_path(); }
std::string PathUtility::CombinePath(const std::string& first, const std::string& second) {
  // Joining an empty second part with "/" would leave a slash at the end: "a" would become "a/".
  return second.empty() ? first : (fs::path(first) / second).string();
}
std::string PathUtility::CombinePaths(const std::vector<std::string>& parts) {
  std::string path;
  for (const std::string& part : parts) path = CombinePath(path, part);
  return path;
}
}  // namespace HXBase::Utility
