/*
 * Checks cue lists, reads banks and decodes the Opus streams in them. A list is checked against
 * the size of its bank before its numbers are used to find a stream. Each stream then shows
 * libsndfile its own part of the bank as if it were a whole file, and compares what it finds there
 * with the cue. Streams share the bank and keep it open, but each has its own position.
 */
#include "engine/sound/cue_sheet.h"

#include <fcntl.h>
#include <sndfile.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <unordered_set>

#include "engine/log.h"

namespace engine {
constexpr int64_t kLongest = int64_t(soundRate) * 3600;
constexpr int64_t kLongestEffect = int64_t(soundRate) * 30;  // 6 MB of samples

static const char* MistakeIn(const Cue& cue, int64_t bankSize) {
  if (cue.length <= 0 || cue.length > (cue.isEffect ? kLongestEffect : kLongest)) return "has no possible length";
  // Without loop points both must be 0. Otherwise the loop needs at least one sample: 100 to 100
  // is refused, 100 to 101 is not.
  if (cue.loopStart < 0 || cue.loopEnd > cue.length ||
      (cue.loopEnd ? cue.loopEnd <= cue.loopStart : cue.loopStart != 0))
    return "loops outside of itself";
  // Written as a negation so that NaN, for which every comparison is false, is refused as well.
  if (!(cue.gain >= 0 && cue.gain <= 1)) return "has a gain that is not between 0 and 1";
  // Subtracts instead of adding offset and size, because a sum of huge values could overflow. In a
  // bank of 1000 bytes, a cue at 900 may have up to 100.
  if (cue.offset < 0 || cue.size <= 0 || cue.offset > bankSize || cue.size > bankSize - cue.offset)
    return "lies outside of the bank";
  return nullptr;
}
std::string MistakeIn(const CueList& list, int64_t bankSize) {
  std::unordered_set<std::string_view> names;
  for (const Cue& cue : list.cues) {
    if (cue.name.empty()) return "a cue has no name";
    if (!names.insert(cue.name).second) return Format("there are two cues {0}", cue.name);
    if (const char* mistake = MistakeIn(cue, bankSize)) return Format("the cue {0} {1}", cue.name, mistake);
  }
  return {};
}

std::shared_ptr<const Bank> Bank::Open(const std::string& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return nullptr;
  struct stat about {};
  // Directories and devices can be opened too, but only a regular file has a size that limits its
  // cues.
  if (fstat(file, &about) || !S_ISREG(about.st_mode)) {
    close(file);
    return nullptr;
  }
  return std::shared_ptr<const Bank>(new Bank(file, about.st_size));
}
Bank::~Bank() { close(file_); }
int64_t Bank::Read(int64_t from, int64_t bytes, void* into) const {
  // pread leaves the position of the file alone, so threads do not disturb each other. A failure
  // counts as 0 bytes, and fewer than requested can arrive.
  return std::max<int64_t>(pread(file_, into, size_t(bytes), from), 0);
}

// Presents a part of the bank to the decoder as a file.
struct Stream::Source {
  std::shared_ptr<const Bank> bank;
  // `at` counts from the start of the stream, not of the bank.
  int64_t offset, size, at = 0;

  static sf_count_t Size(void* self) { return static_cast<Source*>(self)->size; }
  static sf_count_t Tell(void* self) { return static_cast<Source*>(self)->at; }
  static sf_count_t Seek(sf_count_t to, int from, void* self) {
    auto& source = *static_cast<Source*>(self);
    const int64_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? source.at : source.size;
    // Stays within the stream, so the decoder cannot reach the neighbouring cues.
    return source.at = std::clamp<int64_t>(base + to, 0, source.size);
  }
  static sf_count_t Read(void* into, sf_count_t bytes, void* self) {
    auto& source = *static_cast<Source*>(self);
    const int64_t count = std::min<int64_t>(bytes, source.size - source.at);
    const int64_t got = count > 0 ? source.bank->Read(source.offset + source.at, count, into) : 0;
    source.at += got;
    return got;
  }
};

Stream::Stream(std::shared_ptr<const Bank> bank, const Cue& cue)
    : source_(new Source{std::move(bank), cue.offset, cue.size}) {
  SF_VIRTUAL_IO ways{Source::Size, Source::Seek, Source::Read, nullptr, Source::Tell};
  SF_INFO about{};
  file_ = sf_open_virtual(&ways, SFM_READ, &about, source_.get());
  if (!file_) Fail(Format("{0}: {1}", cue.name, sf_strerror(nullptr)));
  isMono_ = about.channels == 1;
  const bool isOpus = about.format == (SF_FORMAT_OGG | SF_FORMAT_OPUS);
  if (isOpus && about.samplerate == soundRate && about.channels <= 2 && about.frames == cue.length) {
    // Decoded peaks can exceed the range of 16 bits. Clipping holds them at the limit, where they
    // would otherwise wrap around and crackle.
    sf_command(file_, SFC_SET_CLIPPING, nullptr, SF_TRUE);
    return;
  }
  // The destructor does not run when a constructor throws, so the decoder is closed here.
  sf_close(file_);
  Fail(Format("{0}: the bank holds another stream than its directory says", cue.name));
}
// The decoder goes first, while the source it reads from still exists.
Stream::~Stream() { sf_close(file_); }

void Stream::Read(int64_t from, int64_t samples, int16_t* into) {
  // Reads that follow each other need no seek.
  if (from != next_) sf_seek(file_, from, SEEK_SET);
  next_ = from + samples;
  const int64_t got = std::max<int64_t>(sf_readf_short(file_, into, samples), 0);
  // Spreads mono samples to both sides in place. It runs backwards, since sample 1 goes to 2 and 3
  // and would overwrite sample 2 before that was copied. `into` needs room for two values per
  // sample in any case.
  if (isMono_)
    for (int64_t i = got; i-- > 0;) into[2 * i] = into[2 * i + 1] = into[i];
  std::fill(into + 2 * got, into + 2 * samples, int16_t(0));
}
}  // namespace engine
