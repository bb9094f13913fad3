// Files of sounds: a directory (.cue, JSON) and the streams that it names (.bank, one Ogg Opus file behind the other).
#pragma once

#include <memory>

#include "engine/fields.h"

struct sf_private_tag;

namespace engine {
constexpr int soundRate = 48000;  // of all sounds; lengths and places are samples

struct Cue {
  std::string name;
  int64_t length = 0;
  int64_t loopStart = 0, loopEnd = 0;  // the end is 0: it does not loop by itself
  float gain = 1;                      // 0 to 1
  bool isEffect = false;               // decoded once and kept; what is long is read while it plays
  int64_t offset = 0, size = 0;        // of its stream in the bank, in bytes
  FIELDS(Cue, name, length, loopStart, loopEnd, gain, isEffect, offset, size)
};
struct CueList {
  std::vector<Cue> cues;
  FIELDS(CueList, cues)
};
// What is wrong with it, or nothing. The bank's size counts, too: both files come from outside.
std::string MistakeIn(const CueList& list, int64_t bankSize);

class Bank {
 public:
  static std::shared_ptr<const Bank> Open(const std::string& path);  // none when it cannot be read
  ~Bank();
  Bank(const Bank&) = delete;
  int64_t Size() const { return size_; }
  int64_t Read(int64_t from, int64_t bytes, void* into) const;  // from any thread

 private:
  Bank(int file, int64_t size) : file_(file), size_(size) {}
  int file_;
  int64_t size_;
};

// The samples of a cue, always in stereo.
class Stream {
 public:
  Stream(std::shared_ptr<const Bank> bank, const Cue& cue);  // throws when it is no Opus stream of the cue's length
  ~Stream();
  Stream(const Stream&) = delete;
  void Read(int64_t from, int64_t samples, int16_t* into);  // what a damaged file lacks is silence

 private:
  struct Source;
  std::unique_ptr<Source> source_;
  sf_private_tag* file_ = nullptr;
  bool isMono_ = false;
  int64_t next_ = 0;
};
}  // namespace engine
