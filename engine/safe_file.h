// A small file that must not be lost, like the secrets of the player. It is saved twice, each time with a checksum. A
// copy that is damaged or missing is replaced by the other one. For one thread at a time.
//
//   SafeFile file(Files::Saved("notes"));
//   std::string text;
//   if (file.Read(text) == SafeFile::State::Missing) file.Write("my first note");
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {
class SafeFile {
 public:
  enum class State {
    Missing,     // it was never written
    Whole,       // at least one copy is
    Damaged,     // neither copy can be repaired
    Unreadable,  // the system does not let the program read it, maybe only for a moment
  };
  // `isValid` recognizes the contents of a file without a checksum, as older versions have written them.
  explicit SafeFile(std::string path, int rights = 0644, std::function<bool(const std::string&)> isValid = {});
  State Read(std::string& bytes);
  // False, with a log line, when the disk is full or fails; the old contents stay then. Damaged copies are kept beside
  // the new ones, with ".broken" behind their names. A file that could not be read is never overwritten.
  bool Write(std::string_view bytes);
  bool Remove();

 private:
  struct Copy;
  Copy Look(const std::string& path) const;
  bool WriteCopy(const std::string& path, const std::string& text) const;

  std::string path_, mirror_;
  int rights_;
  std::function<bool(const std::string&)> isValid_;
  State state_ = State::Missing;
};
}  // namespace engine
