// The file format of cue sheets: a .cue file is a list of sounds in JSON, and a .bank file contains their Ogg Opus
// streams.
#pragma once

#include <memory>

#include "engine/fields.h"

struct sf_private_tag;

namespace engine {
constexpr int soundRate = 48000;  // samples per second of all sounds; lengths and positions are in samples

struct Cue {
  std::string name;
  int64_t length = 0;
  int64_t loopStart = 0, loopEnd = 0;  // loopEnd is 0 if the cue has no loop points
  float gain = 1;                      // 0 to 1
  float bpm = 0, firstBeat = 0;        // beats a minute, 0 if it has no rhythm; the first one, in seconds
  bool isEffect = false;               // decoded at once and kept in memory; others are streamed
  int64_t offset = 0, size = 0;        // the place of its stream in the bank, in bytes
  FIELDS(Cue, name, length, loopStart, loopEnd, gain, bpm, firstBeat, isEffect, offset, size)
};
struct CueList {
  std::vector<Cue> cues;
  FIELDS(CueList, cues)
};
// Validates a list from an untrusted file. Returns an error message, or an empty text.
std::string MistakeIn(const CueList& list, int64_t bankSize);

class Bank {
 public:
  static std::shared_ptr<const Bank> Open(const std::string& path);  // null if it cannot be read
  ~Bank();
  Bank(const Bank&) = delete;
  int64_t Size() const { return size_; }
  int64_t Read(int64_t from, int64_t bytes, void* into) const;  // on any thread

 private:
  Bank(int file, int64_t size) : file_(file), size_(size) {}
  int file_;
  int64_t size_;
};

// Decodes a sound to stereo samples. Damaged parts become silence.
class SampleReader {
 public:
  virtual ~SampleReader() = default;
  virtual void Read(int64_t from, int64_t samples, int16_t* into) = 0;
};
class Stream : public SampleReader {
 public:
  Stream(std::shared_ptr<const Bank> bank, const Cue& cue);  // throws unless it is an Opus stream of the right length
  ~Stream() override;
  Stream(const Stream&) = delete;
  void Read(int64_t from, int64_t samples, int16_t* into) override;

 private:
  struct Source;
  std::unique_ptr<Source> source_;
  sf_private_tag* file_ = nullptr;
  bool isMono_ = false;
  int64_t next_ = 0;
};
}  // namespace engine
