#include "engine/text/words.h"

#include <unicode/ubrk.h>

#include <memory>

#include "engine/job.h"
#include "engine/log.h"
#include "engine/text/fonts.h"

namespace engine::Words {
namespace {
class Dictionary {
 public:
  Dictionary(UBreakIteratorType type, const char* locale) {
    UErrorCode error = U_ZERO_ERROR;
    breaks_.reset(ubrk_open(type, locale, nullptr, 0, &error));
    if (U_FAILURE(error)) LogError("there are no words of {0}: {1}", locale, u_errorName(error));
    else Mark(U"五線譜の港", [](size_t) {});  // the first text opens the dictionary's file
  }
  template <class Function> void Mark(const std::u32string& text, Function mark) {
    if (!breaks_) {
      for (size_t i = 0; i < text.size(); ++i) mark(i);
      return;
    }
    std::u16string units;
    std::vector<uint32_t> characters;  // of each unit
    for (size_t i = 0; i < text.size(); ++i) {
      const char32_t c = text[i];
      if (c >= 0x10000) units += char16_t(0xd7c0 + (c >> 10));
      units += char16_t(c >= 0x10000 ? 0xdc00 | (c & 0x3ff) : c);
      characters.resize(units.size(), uint32_t(i));
    }
    UErrorCode error = U_ZERO_ERROR;
    ubrk_setText(breaks_.get(), units.data(), int32_t(units.size()), &error);
    if (U_FAILURE(error)) return;
    for (int32_t at = ubrk_first(breaks_.get()); at >= 0 && size_t(at) < characters.size();
         at = ubrk_next(breaks_.get()))
      mark(characters[size_t(at)]);
  }

 private:
  struct Close {
    void operator()(UBreakIterator* breaks) const { ubrk_close(breaks); }
  };
  std::unique_ptr<UBreakIterator, Close> breaks_;
};

bool IsJapanese(Id language) { return (language ? language : Fonts::language) == "ja"; }
Dictionary& DictionaryOf(bool isJapanese) {
  if (isJapanese) {
    static Dictionary phrases(UBRK_LINE, "ja@lw=phrase");
    return phrases;
  }
  static Dictionary words(UBRK_WORD, "zh_TW");
  return words;
}

// Words of one character that belong to the word before them.
constexpr std::u32string_view kParticles = U"的了嗎吧呢啊喔哦呀啦嘛們著過得裡上のをがはにでともへね";
constexpr bool IsLetter(char32_t c) {
  return (c >= U'ぁ' && c <= U'ヿ' && c != U'・') || (c >= 0x3400 && c < 0xa000) || c >= 0x20000;
}
// Endings of Japanese verbs, which the dictionary takes for words.
constexpr std::u32string_view kEndings[] = {U"ん", U"て", U"ちゃ", U"しょ", U"たん", U"たよ", U"たね"};
bool IsEnding(std::u32string_view text, size_t at) {
  if (at == 0 || !IsLetter(text[at - 1])) return false;
  return text[at - 1] == U'っ' ||
         std::ranges::any_of(kEndings, [&](const auto& one) { return text.substr(at).starts_with(one); });
}
}  // namespace

void Prepare(Id language) {
  RunInBackground(
      nullptr, [isJapanese = IsJapanese(language)] { DictionaryOf(isJapanese); }, nullptr);
}

std::vector<bool> FindIn(const std::u32string& text, Id language) {
  std::vector<bool> begins(text.size());
  const bool isJapanese = IsJapanese(language);
  DictionaryOf(isJapanese).Mark(text, [&](size_t i) { begins[i] = !IsEnding(text, i); });
  // A character alone looks lost at the end of a line, and more so as the last line.
  bool isLed = false;  // the character before belongs to this one
  for (size_t i = 0; i < text.size(); ++i) {
    const bool isAlone = (begins[i] || isLed) && (i + 1 == text.size() || begins[i + 1]);
    isLed = false;
    if (!isAlone || !IsLetter(text[i])) continue;
    const char32_t before = i > 0 ? text[i - 1] : U' ';
    const bool hasNext = i + 1 < text.size() && IsLetter(text[i + 1]);
    const bool isParticle = IsLetter(before) && (!hasNext || kParticles.find(text[i]) != kParticles.npos);
    if (isParticle || (before >= '0' && before <= '9')) begins[i] = false;  // or it counts something
    else if (hasNext) begins[i + 1] = !(isLed = true);
  }
  for (const std::u32string& word : Fonts::OwnWords())
    for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + word.size()))
      std::fill_n(begins.begin() + std::ptrdiff_t(at) + 1, word.size() - 1, false);
  return begins;
}
}  // namespace engine::Words
