// Files and paths. A function that fails throws and leaves existing files unchanged. The tasks work on another thread,
// call back once, and never throw.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"
#include "game/framework/words.h"

namespace VX::Common::FileUtility {
std::string PersistentDataPath();   // the folder of all files that the game writes, without a '/' at the end
std::string StreamingAssetsPath();  // the folder of the files that come with the game

// Texts are UTF-8. A byte order mark at the beginning is removed.
std::string GetFileByte(const std::string& path);
std::string GetFileText(const std::string& path);
std::vector<std::string> GetFileLineTexts(const std::string& path);
inline std::string ReadAllBytes(const std::string& path) { return GetFileByte(path); }
inline std::string ReadTextFile(const std::string& path) { return GetFileText(path); }
// Receives nothing if the file cannot be read.
template <class T> using FileCallback = std::function<void(std::optional<T>)>;
Task GetFileByteAsync(std::string path, FileCallback<std::string> callback);
Task GetFileTextAsync(std::string path, FileCallback<std::string> callback);
Task GetFileLineTextsAsync(std::string path, FileCallback<std::vector<std::string>> callback);

// Functions that write create missing folders and replace existing files.
void WriteAllBytes(const std::string& path, std::string_view bytes);
void WriteTextFile(const std::string& path, std::string_view text);  // with a byte order mark
// Writes on another thread, and then calls `done` on the main thread if `owner` still exists.
void WriteAllBytesStream(Ref<Thing> owner, std::string path, std::string bytes,
                         std::function<void(bool isWritten)> done = nullptr);

void Copy(const std::string& source, const std::string& destination, bool isOverwrite = true);
void Move(const std::string& source, const std::string& destination);
void CopyStreamingAssetTo(const std::string& source, const std::string& destination);
// Receives an empty text after a success.
using ErrorCallback = std::function<void(std::string error)>;
Task CopyAsync(std::string source, std::string destination, ErrorCallback callback, bool isOverwrite = true);
Task AsyncCopyStreamingAssetTo(std::string source, std::string destination, ErrorCallback callback);

// Copies only files that differ. Returns false and logs the reason if `source` is missing or not a folder.
void CopyLookCache(const std::string& source, const std::string& destination);
bool CopyLookCacheForDirectory(const std::string& source, const std::string& destination, bool isIgnoreHidden = false);
void MoveDirectory(const std::string& source, const std::string& destination);  // merges it into an existing folder

void CreateDirectory(const std::string& path);
void CreateDirectoryFromFilePath(const std::string& path);  // creates the folder of this file
// Both ignore a path that does not exist.
void Delete(const std::string& path);  // a file
void DeleteDirectory(const std::string& path, bool isRecursive = true);

// The path of the target relative to the folder; nothing if the target is outside of the folder.
std::optional<std::string> ConvertRelativePath(const std::string& targetPath, const std::string& baseDirectoryPath);
// The nearest parent folder of the file with this name. The search ends at a folder with the name "Assets".
std::optional<std::string> GetNearDirectoryByFolderName(const std::string& filePath, std::string_view folderName);
}  // namespace VX::Common::FileUtility

namespace HXBase::Utility {
namespace FileUtility {
using VX::Common::FileUtility::CreateDirectory;
using VX::Common::FileUtility::ReadAllBytes;
using VX::Common::FileUtility::ReadTextFile;
using VX::Common::FileUtility::WriteAllBytes;

bool IsExists(const std::string& path);  // also for folders
inline void DeleteFile(const std::string& path) { VX::Common::FileUtility::Delete(path); }
inline void BeginWriteAllBytes(Ref<Thing> owner, std::string path, std::string bytes,
                               std::function<void(bool isWritten)> done = nullptr) {
  VX::Common::FileUtility::WriteAllBytesStream(owner, std::move(path), std::move(bytes), std::move(done));
}
// Without a byte order mark.
inline void WriteTextFile(const std::string& path, std::string_view text) { WriteAllBytes(path, text); }

std::string GetFileName(const std::string& path);
std::string GetExtension(const std::string& path);  // with the dot
std::string GetFileNameWithoutExtension(const std::string& path);
std::string GetDirectoryName(const std::string& path);
// With a pattern like "*.txt", the matching files in the folder; without one, its subfolders.
std::vector<std::string> GetDirectoryFiles(const std::string& folder, const std::string& pattern);
std::vector<std::string> GetDirectoryFiles(const std::string& folder);
}  // namespace FileUtility

namespace PathUtility {
inline std::string GetStreamingAssetsPath() { return VX::Common::FileUtility::StreamingAssetsPath(); }
inline std::string GetPersistentDataPath() { return VX::Common::FileUtility::PersistentDataPath(); }
std::string ProjectDirectory();  // the working directory
// Empty parts are ignored. An absolute part replaces everything before it.
std::string CombinePath(const std::string& first, const std::string& second);
std::string CombinePaths(const std::vector<std::string>& parts);
}  // namespace PathUtility
}  // namespace HXBase::Utility
