// Packs and unpacks zip archives.
//
//   std::string text;
//   if (VX_ArchiveFileUtil_Zip::DecompressMemoryToMemory(bytes, text, password).reason.empty()) Show(text);
//
// These functions block. The tasks work on another thread and call back when they have finished.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/task.h"
#include "game/framework/words.h"

namespace VX {
namespace ZipUtil {
enum class Status {
  Success = 0,
  Error_OpenInputFile = 1,
  Error_OpenOutputFile = 2,
  Error_ReadFile = 3,
  Error_WriteFile = 4,
  Error_Unknown = 100,
};
Status Zip(const std::string& zipFileName, const std::vector<std::string>& files, const std::string& password = {});
Status Unzip(const std::string& zipFilePath, const std::string& location, const std::string& password = {});
// Reads the contents of the first file in the archive. After a failure `result` is empty.
Status UnzipToMemory(const std::string& zipFilePath, std::string& result, const std::string& password = {});
Status UnzipMemoryToMemory(std::string_view zipFileBytes, std::string& result, const std::string& password = {});
std::string StatusCodeToReasonString(int statusCode);  // empty for success
}  // namespace ZipUtil

namespace VX_ArchiveFileUtil_Zip {
inline constexpr std::string_view reasonInputFileWasNotFound = "Input file was not found";
struct Status {
  std::string reason;  // of a failure; empty after a success
};
using CallbackDelegate = std::function<void(Status)>;
using CallbackDelegateBytes = std::function<void(Status, std::string)>;

Status Compress(const std::vector<std::string>& inputFiles, const std::string& outputFile,
                const std::string& passKey = {});
Status Decompress(const std::string& inputFile, const std::string& outputPath, const std::string& passKey = {});
// Reads the contents of the first file in the archive.
Status DecompressToMemory(const std::string& inputFile, std::string& result, const std::string& passKey = {});
Status DecompressMemoryToMemory(std::string_view inputBytes, std::string& result, const std::string& passKey = {});

Task AsyncCompressCoroutine(std::vector<std::string> inputFiles, std::string outputFile, std::string passKey,
                            CallbackDelegate callbackFunc);
Task AsyncDecompressCoroutine(std::string inputFile, std::string outputPath, std::string passKey,
                              CallbackDelegate callbackFunc);
Task AsyncDecompressToMemoryCoroutine(std::string inputFile, std::string passKey, CallbackDelegateBytes callbackFunc);
Task AsyncDecompressMemoryToMemoryCoroutine(std::string inputBytes, std::string passKey,
                                            CallbackDelegateBytes callbackFunc);
}  // namespace VX_ArchiveFileUtil_Zip
}  // namespace VX
