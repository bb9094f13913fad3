#include "engine/archive.h"

#include <sys/stat.h>
#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <functional>
#include <list>
#include <memory>

#include "engine/io/new_file.h"
#include "engine/log.h"

namespace engine::Archive {
namespace fs = std::filesystem;
namespace {
struct Failure {
  Result result;
  std::string reason;
};
[[noreturn]] void Stop(zip_error_t* error) {
  const auto result = [&] {
    switch (zip_error_code_zip(error)) {
      case ZIP_ER_OPEN:
      case ZIP_ER_NOENT: return Result::CannotOpen;
      case ZIP_ER_TMPOPEN: return Result::CannotMake;
      case ZIP_ER_WRITE:
      case ZIP_ER_RENAME:
      case ZIP_ER_CLOSE: return Result::CannotWrite;
      default: return Result::CannotRead;
    }
  }();
  throw Failure{result, zip_error_strerror(error)};
}
Result Try(const std::string& archive, const std::function<void()>& work) try {
  work();
  return Result::Good;
} catch (const Failure& failure) {
  LogError("{0}: {1}", archive, failure.reason);
  return failure.result;
}

// Discards the changes unless the archive was closed successfully.
using Zip = std::unique_ptr<zip_t, void (*)(zip_t*)>;
Zip Open(const std::string& path, int flags) {
  int code = 0;
  if (zip_t* zip = zip_open(path.c_str(), flags, &code)) return {zip, zip_discard};
  zip_error_t error;
  zip_error_init_with_code(&error, code);
  const std::unique_ptr<zip_error_t, void (*)(zip_error_t*)> owned(&error, zip_error_fini);
  Stop(&error);
}

// `left` is the number of bytes in the archive that no entry has used yet.
zip_stat_t Describe(zip_t* zip, zip_uint64_t index, zip_uint64_t& left) {
  zip_stat_t entry;
  if (zip_stat_index(zip, index, 0, &entry)) Stop(zip_get_error(zip));
  // Nothing can be compressed to less than a thousandth. This detects zip bombs.
  if (entry.comp_size > left || entry.size / 1100 > entry.comp_size)
    throw Failure{Result::CannotRead, "it announces more than can be in it"};
  left -= entry.comp_size;
  return entry;
}
void ReadEntry(zip_t* zip, const zip_stat_t& entry, const std::string& password,
               const std::function<void(std::string_view)>& take) {
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
      zip_fopen_index_encrypted(zip, entry.index, 0, password.empty() ? nullptr : password.c_str()), zip_fclose);
  if (!file) Stop(zip_get_error(zip));
  std::string piece(1 << 16, 0);
  zip_uint64_t size = 0;
  while (const zip_int64_t read = zip_fread(file.get(), piece.data(), piece.size())) {
    if (read < 0) Stop(zip_file_get_error(file.get()));
    size += zip_uint64_t(read);
    if (size > entry.size) break;
    take({piece.data(), size_t(read)});
  }
  if (size != entry.size) throw Failure{Result::CannotRead, "a file in it has another size than announced"};
}

void CheckName(zip_t* zip, const zip_stat_t& entry) {
  const fs::path name(entry.name);
  zip_uint32_t rights = 0;
  if (zip_file_get_external_attributes(zip, entry.index, 0, nullptr, &rights)) Stop(zip_get_error(zip));
  if (name.empty() || name.is_absolute() || std::find(name.begin(), name.end(), "..") != name.end() ||
      S_ISLNK(rights >> 16))
    throw Failure{Result::CannotRead, "it holds \"" + name.string() + "\", which may lead out of its folder"};
}
}  // namespace

Result Pack(const std::vector<std::string>& files, const std::string& archive, const std::string& password) {
  return Try(archive, [&] {
    if (files.empty()) throw Failure{Result::CannotOpen, "nothing is to be packed"};
    std::error_code ignored;  // writing reports the error
    fs::create_directories(fs::path(archive).parent_path(), ignored);
    Zip zip = Open(archive, ZIP_CREATE | ZIP_TRUNCATE);
    for (const std::string& file : files) {
      zip_source_t* source = zip_source_file(zip.get(), file.c_str(), 0, -1);
      const std::string name = fs::path(file).filename();
      const zip_int64_t index = source ? zip_file_add(zip.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
      if (index < 0) zip_source_free(source);
      if (index < 0 || (!password.empty() &&
                        zip_file_set_encryption(zip.get(), zip_uint64_t(index), ZIP_EM_AES_256, password.c_str())))
        Stop(zip_get_error(zip.get()));
    }
    if (zip_close(zip.get())) Stop(zip_get_error(zip.get()));
    zip.release();
  });
}

Result Unpack(const std::string& archive, const std::string& folder, const std::string& password) {
  return Try(archive, [&] {
    const Zip zip = Open(archive, ZIP_RDONLY);
    std::error_code unknown;
    zip_uint64_t left = fs::file_size(archive, unknown);
    std::vector<zip_stat_t> entries;
    for (zip_int64_t i = 0; i < zip_get_num_entries(zip.get(), 0); ++i) {
      entries.push_back(Describe(zip.get(), zip_uint64_t(i), left));
      CheckName(zip.get(), entries.back());
    }
    // All files are written completely before the first one replaces an old file.
    std::list<NewFile> files;
    for (const zip_stat_t& entry : entries) {
      const fs::path path = fs::path(folder) / entry.name;
      if (!path.has_filename()) {
        std::error_code error;
        fs::create_directories(path, error);
        if (error) throw Failure{Result::CannotMake, error.message()};
        continue;
      }
      NewFile& file = files.emplace_back(path);
      const auto check = [&](bool isGood, Result result) {
        if (!isGood) throw Failure{result, path.string() + " cannot be written: " + file.Reason()};
      };
      check(file.Open(), Result::CannotMake);
      check(file.Reserve(int64_t(entry.size)), Result::CannotWrite);
      ReadEntry(zip.get(), entry, password,
                [&](std::string_view piece) { check(file.Write(piece), Result::CannotWrite); });
      check(file.Settle(), Result::CannotWrite);
    }
    for (NewFile& file : files)
      if (!file.Finish()) throw Failure{Result::CannotWrite, "a file cannot take its place: " + file.Reason()};
  });
}

std::optional<std::string> ReadFirst(std::string_view archive, const std::string& password) {
  std::string bytes;
  const Result result = Try("an archive in memory", [&] {
    if (archive.empty()) throw Failure{Result::CannotRead, "it is empty"};
    zip_error_t error;
    zip_error_init(&error);
    const std::unique_ptr<zip_error_t, void (*)(zip_error_t*)> owned(&error, zip_error_fini);
    zip_source_t* source = zip_source_buffer_create(archive.data(), archive.size(), 0, &error);
    const Zip zip(source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr, zip_discard);
    if (!zip) {
      zip_source_free(source);
      Stop(&error);
    }
    if (!zip_get_num_entries(zip.get(), 0)) return;
    zip_uint64_t left = archive.size();
    const zip_stat_t entry = Describe(zip.get(), 0, left);
    bytes.reserve(entry.size);
    ReadEntry(zip.get(), entry, password, [&](std::string_view piece) { bytes += piece; });
  });
  if (result != Result::Good) return {};
  return bytes;
}
}  // namespace engine::Archive
