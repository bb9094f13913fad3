#include "engine/io/mapped_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/log.h"

namespace engine {
static std::span<const std::byte> Map(const std::string& path) {
  const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
  struct stat about = {};
  const bool isThere = file >= 0 && !::fstat(file, &about) && about.st_size;
  void* const at = isThere ? ::mmap(nullptr, size_t(about.st_size), PROT_READ, MAP_PRIVATE, file, 0) : MAP_FAILED;
  if (file >= 0) ::close(file);
  if (at == MAP_FAILED) Fail("it cannot be read");
  return {static_cast<const std::byte*>(at), size_t(about.st_size)};
}
MappedFile::MappedFile(const std::string& path) : bytes(Map(path)) {}
MappedFile::~MappedFile() { ::munmap(const_cast<std::byte*>(bytes.data()), bytes.size()); }

void MappedFile::Fetch(std::span<const std::byte> part) {
  static const auto page = uintptr_t(sysconf(_SC_PAGESIZE));
  const auto begin = uintptr_t(part.data()) / page * page, end = uintptr_t(part.data() + part.size());
  ::madvise(reinterpret_cast<void*>(begin), end - begin, MADV_POPULATE_READ);
}
}  // namespace engine
