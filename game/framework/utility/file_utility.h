// Files and paths. Failures are exceptions unless it is said otherwise; what a file held before is then still there.
// The tasks do the same on another thread, call back once, and never throw.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"
#include "game/framework/words.h"

namespace VX::Common::FileUtility {
std::string PersistentDataPath();   // of all that the game writes; without a '/' at its end
std::string StreamingAssetsPath();  // of what came with it

// Texts are UTF-8; a mark that says so at their beginning is left out.
std::string GetFileByte(const std::string& path);
std::string GetFileText(const std::string& path);
std::vector<std::string> GetFileLineTexts(const std::string& path);
inline std::string ReadAllBytes(const std::string& path) { return GetFileByte(path); }
inline std::string ReadTextFile(const std::string& path) { return GetFileText(path); }
// Nothing, when it cannot be read.
template <class T> using FileCallback = std::function<void(std::optional<T>)>;
Task GetFileByteAsync(std::string path, FileCallback<std::string> callback);
Task GetFileTextAsync(std::string path, FileCallback<std::string> callback);
Task GetFileLineTextsAsync(std::string path, FileCallback<std::vector<std::string>> callback);

// All that write make missing folders and replace what was there.
void WriteAllBytes(const std::string& path, std::string_view bytes);
void WriteTextFile(const std::string& path, std::string_view text);  // with the mark
// On another thread, also when `asking` ends; `done` follows on the main thread.
void WriteAllBytesStream(Ref<Thing> asking, std::string path, std::string bytes,
                         std::function<void(bool isWritten)> done = nullptr);

void Copy(const std::string& source, const std::string& destination, bool isOverwrite = true);
void Move(const std::string& source, const std::string& destination);
void CopyStreamingAssetTo(const std::string& source, const std::string& destination);
// What went wrong, empty when nothing did.
using ErrorCallback = std::function<void(std::string error)>;
Task CopyAsync(std::string source, std::string destination, ErrorCallback callback, bool isOverwrite = true);
Task AsyncCopyStreaminAssetTo(std::string source, std::string destination, ErrorCallback callback);

// Only what differs. False, with a log line, when there is no such folder or a file stands in its place.
void CopyLookCache(const std::string& source, const std::string& destination);
bool CopyLookCacheForDirectory(const std::string& source, const std::string& destination, bool isIgnoreHidden = false);
void MoveDirectory(const std::string& source, const std::string& destination);  // into what is there

void CreateDirectory(const std::string& path);
void CreateDirectoryFromFilePath(const std::string& path);  // the folder that the file lies in
// Nothing happens when there is none.
void Delete(const std::string& path);  // a file
void DeleteDirectory(const std::string& path, bool isRecursive = true);

// What leads from the folder to the target; nothing when it does not lie there.
std::optional<std::string> ConvertRelativePath(const std::string& targetPath, const std::string& baseDirectoryPath);
// The nearest folder of this name around the file. The search ends at one that is named "Assets".
std::optional<std::string> GetNearDirectoryByFolderName(const std::string& filePath, std::string_view folderName);
}  // namespace VX::Common::FileUtility

namespace HXBase::Utility {
namespace FileUtility {
using VX::Common::FileUtility::CreateDirectory;
using VX::Common::FileUtility::ReadAllBytes;
using VX::Common::FileUtility::ReadTextFile;
using VX::Common::FileUtility::WriteAllBytes;

bool IsExists(const std::string& path);  // a folder too
inline void DeleteFile(const std::string& path) { VX::Common::FileUtility::Delete(path); }
inline void BeginWriteAllBytes(Ref<Thing> asking, std::string path, std::string bytes,
                               std::function<void(bool isWritten)> done = nullptr) {
  VX::Common::FileUtility::WriteAllBytesStream(asking, std::move(path), std::move(bytes), std::move(done));
}
// Without the mark.
inline void WriteTextFile(const std::string& path, std::string_view text) { WriteAllBytes(path, text); }

std::string GetFileName(const std::string& path);
std::string GetExtension(const std::string& path);  // with its dot
std::string GetFileNameWithoutExtension(const std::string& path);
std::string GetDirectoryName(const std::string& path);
// The files in it that fit a pattern like "*.txt"; without a pattern the folders in it.
std::vector<std::string> GetDirectoryFiles(const std::string& folder, const std::string& pattern);
std::vector<std::string> GetDirectoryFiles(const std::string& folder);
}  // namespace FileUtility

namespace PathUtility {
inline std::string GetStreamingAssetsPath() { return VX::Common::FileUtility::StreamingAssetsPath(); }
inline std::string GetPersistentDataPath() { return VX::Common::FileUtility::PersistentDataPath(); }
std::string ProjectDirectory();  // where the program was started
// An absolute second part stands for itself; empty parts are passed over.
std::string CombinePath(const std::string& first, const std::string& second);
std::string CombinePaths(const std::vector<std::string>& parts);
}  // namespace PathUtility
}  // namespace HXBase::Utility
