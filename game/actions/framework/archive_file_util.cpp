/*
 * Packs files into an archive and unpacks archives to a folder or into memory, in three layers.
 * The lowest one calls the archive engine and turns its results into status codes. The middle one
 * turns the codes into a status with a readable reason, which is empty on success, and for files
 * on disk it mostly checks first that they exist. The coroutines on top run the middle layer's
 * functions in the background and hand the outcome to a callback. No changing state is shared
 * between calls.
 */
#include "game/actions/framework/archive_file_util.h"

#include <algorithm>

#include "engine/archive.h"
#include "engine/files.h"
#include "engine/job.h"

namespace VX {
namespace ZipUtil {
// The switch has no default, so a result that is not listed falls through to Error_Unknown.
static Status StatusOf(Archive::Result result) {
  switch (result) {
    case Archive::Result::Good: return Status::Success;
    case Archive::Result::CannotOpen: return Status::Error_OpenInputFile;
    case Archive::Result::CannotMake: return Status::Error_OpenOutputFile;
    case Archive::Result::CannotRead: return Status::Error_ReadFile;
    case Archive::Result::CannotWrite: return Status::Error_WriteFile;
  }
  return Status::Error_Unknown;
}

Status Zip(const std::string& zipFileName, const std::vector<std::string>& files, const std::string& password) {
  return StatusOf(Archive::Pack(files, zipFileName, password));
}
Status Unzip(const std::string& zipFilePath, const std::string& location, const std::string& password) {
  return StatusOf(Archive::Unpack(zipFilePath, location, password));
}
Status UnzipToMemory(const std::string& zipFilePath, std::string& result, const std::string& password) {
  // Cleared first, so that the caller does not keep old contents when the file cannot be read.
  // That failure is reported as Error_Unknown, just like an archive that cannot be unpacked.
  result.clear();
  const std::optional<std::string> bytes = Files::Read(zipFilePath);
  return bytes ? UnzipMemoryToMemory(*bytes, result, password) : Status::Error_Unknown;
}
Status UnzipMemoryToMemory(std::string_view zipFileBytes, std::string& result, const std::string& password) {
  std::optional<std::string> first = Archive::ReadFirst(zipFileBytes, password);
  // Moving takes the text out of `first`, but the optional still counts as filled. The test in the
  // next line therefore still tells success from failure.
  result = std::move(first).value_or("");
  return first ? Status::Success : Status::Error_Unknown;
}

// Takes a plain number, which need not be one of the codes. Such a number passes the switch and is
// named in the last text. Success has to stay the empty text, as the layer above builds its status
// from this reason.
std::string StatusCodeToReasonString(int statusCode) {
  switch (Status(statusCode)) {
    case Status::Success: return "";
    case Status::Error_OpenInputFile: return "input file open error";
    case Status::Error_OpenOutputFile: return "output file open error";
    case Status::Error_ReadFile: return "file read error";
    case Status::Error_WriteFile: return "file write error";
    case Status::Error_Unknown: return "unknown";
  }
  return "UnKnown Error, statusCode : " + std::to_string(statusCode);
}
}  // namespace ZipUtil

namespace VX_ArchiveFileUtil_Zip {
static Status StatusOf(ZipUtil::Status status) { return {ZipUtil::StatusCodeToReasonString(int(status))}; }
static const Status notFound{std::string(reasonInputFileWasNotFound)};

Status Compress(const std::vector<std::string>& inputFiles, const std::string& outputFile, const std::string& passKey) {
  // One missing file is enough to stop before an output is begun. An empty list passes this test,
  // as all_of is true for it, and goes on to the packing.
  if (!std::all_of(inputFiles.begin(), inputFiles.end(), Files::Exists)) return notFound;
  return StatusOf(ZipUtil::Zip(outputFile, inputFiles, passKey));
}
Status Decompress(const std::string& inputFile, const std::string& outputPath, const std::string& passKey) {
  if (!Files::Exists(inputFile)) return notFound;
  return StatusOf(ZipUtil::Unzip(inputFile, outputPath, passKey));
}
Status DecompressToMemory(const std::string& inputFile, std::string& result, const std::string& passKey) {
  // There is no check for the file here. One that cannot be read comes back with the reason
  // "unknown" and not with `notFound`.
  return StatusOf(ZipUtil::UnzipToMemory(inputFile, result, passKey));
}
Status DecompressMemoryToMemory(std::string_view inputBytes, std::string& result, const std::string& passKey) {
  return StatusOf(ZipUtil::UnzipMemoryToMemory(inputBytes, result, passKey));
}

namespace {
// What the background work brings back. `bytes` stays empty for work that writes its result to
// disk.
struct Outcome {
  Status status = {ZipUtil::StatusCodeToReasonString(int(ZipUtil::Status::Error_Unknown))};  // when the work throws
  std::string bytes;
};
// The parameters are values on purpose: they are kept in the coroutine's frame, while the caller's
// own are gone before the work is done. The callback runs after the await, in this coroutine and
// not within the work, and it may be empty.
Task Run(std::function<Outcome()> work, CallbackDelegateBytes callbackFunc) {
  Answer<Outcome> answer;
  InBackground(&answer, std::move(work), answer);
  Outcome outcome = co_await answer;
  if (callbackFunc) callbackFunc(std::move(outcome.status), std::move(outcome.bytes));
}
// Lets a callback without bytes be used with Run. An empty callback has to be tested inside,
// because the wrapper around it is never empty and so passes Run's own test.
CallbackDelegateBytes WithoutBytes(CallbackDelegate callbackFunc) {
  return [callbackFunc](Status status, const std::string&) {
    if (callbackFunc) callbackFunc(std::move(status));
  };
}
}  // namespace

Task AsyncCompressCoroutine(std::vector<std::string> inputFiles, std::string outputFile, std::string passKey,
                            CallbackDelegate callbackFunc) {
  // This is no coroutine itself but returns the one of Run, so its parameters end with the return.
  // The lambda has to capture them by copy; references would dangle while the work runs.
  return Run([=] { return Outcome{Compress(inputFiles, outputFile, passKey), ""}; }, WithoutBytes(callbackFunc));
}
Task AsyncDecompressCoroutine(std::string inputFile, std::string outputPath, std::string passKey,
                              CallbackDelegate callbackFunc) {
  return Run([=] { return Outcome{Decompress(inputFile, outputPath, passKey), ""}; }, WithoutBytes(callbackFunc));
}
Task AsyncDecompressToMemoryCoroutine(std::string inputFile, std::string passKey, CallbackDelegateBytes callbackFunc) {
  return Run(
      [=] {
        // The status and the bytes come out separately, one as the return value and one through
        // the reference, and are joined here. After a failure the bytes are empty.
        Outcome outcome;
        outcome.status = DecompressToMemory(inputFile, outcome.bytes, passKey);
        return outcome;
      },
      callbackFunc);
}
Task AsyncDecompressMemoryToMemoryCoroutine(std::string inputBytes, std::string passKey,
                                            CallbackDelegateBytes callbackFunc) {
  // The archive's bytes are moved into the work, which spares a copy of what may be a large text.
  return Run(
      [inputBytes = std::move(inputBytes), passKey] {
        Outcome outcome;
        outcome.status = DecompressMemoryToMemory(inputBytes, outcome.bytes, passKey);
        return outcome;
      },
      callbackFunc);
}
}  // namespace VX_ArchiveFileUtil_Zip
}  // namespace VX
