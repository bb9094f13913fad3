/*
 * Checks the layout with real fonts, mostly by comparing where lines end, how wide texts are and
 * how far they shrink. Most sizes are 20, 40 or 100 and East Asian characters are as wide as the
 * font size, so the expected numbers can be counted by hand. The last tests exchange the fonts for
 * the whole program and have to put them back.
 */
#include "engine/text/layout.h"

#include <gtest/gtest.h>

#include "engine/log.h"
#include "engine/utf8.h"

namespace engine {
static std::vector<std::string> lines;

// The lines of a text of size 20, joined by '|'.
static std::string Lines(std::string_view text, float width, TextSettings settings = {}) {
  settings.text = text;
  settings.size = 20;
  // A width of 0 means a single line for each paragraph, as nothing wraps.
  settings.wraps = width > 0;
  TextLayout laid(settings);
  laid.Fill({width, 1000});
  std::string all;
  for (const TextLayout::Line& line : laid.lines) {
    if (&line != &laid.lines[0]) all += '|';
    for (size_t i = line.begin; i < line.end; ++i) {
      // The characters are copied from the source by their byte position, so the result has no
      // tags or line breaks, and a character that was left out is noticed.
      const uint32_t begin = laid.characters[i].begin;
      size_t end = begin;
      NextCharacter(text, end);
      all += text.substr(begin, end - begin);
    }
  }
  return all;
}

TEST(TextLayouts, BreakLinesAsReadersExpect) {
  // At size 20, a width of 60 holds three wide characters. In 五線譜、港。 the fourth is a comma that
  // cannot begin a line, so 譜 has to go down with it, and the first line keeps two.
  const struct {
    std::string_view text;
    float width;
    std::string_view lines;
  } cases[] = {
      {"五線譜の港", 60, "五線譜|の港"},
      {"五線譜、港。", 60, "五線|譜、|港。"},  // punctuation cannot begin a line
      {"五線「譜」港", 60, "五線|「譜」|港"},  // an opening bracket cannot end a line
      {"ゆっくりミュージック", 100, "ゆっくり|ミュージッ|ク"},
      {"港のWaterline号", 100, "港の|Waterline|号"},  // words are not broken
      {"go to the harbour", 80, "go to |the |harbour"},
      {"Waterlinewaterline", 60, "Waterl|inewa|terlin|e"},  // unless they are longer than a line
      {"共3,250個", 60, "共|3,250|個"},
      {"一\n二<br>三", 0, "一|二|三"},
      {"一\n", 0, "一|"},
      {"", 50, ""},
  };
  for (const auto& c : cases) EXPECT_EQ(Lines(c.text, c.width), c.lines) << c.text;
}

TEST(TextLayouts, KeepWordsWhole) {
  // The language matters, as it is passed on to the word search. Several rows could hold more in
  // the first line, but end it earlier at a word or a pause.
  const struct {
    Id language;
    std::string_view text;
    float width;
    std::string_view lines;
  } cases[] = {
      {"tw", "我們一起走出去吧！", 120, "我們一起|走出去吧！"},
      {"tw", "初次見面，請多指教。", 180, "初次見面，|請多指教。"},
      {"tw", "今天的聲音很好聽。", 120, "今天的聲音|很好聽。"},      // particles stay with their word
      {"tw", "在汐見港遇見樂隊長。", 160, "在汐見港遇見|樂隊長。"},  // one of the game's own words
      {"tw", "帽子上的羽毛", 80, "帽子上的|羽毛"},
      {"tw", "一個星期有七天，今天先跑兩天份！", 264, "一個星期有七天，|今天先跑兩天份！"},  // as one speaks them
      {"ja", "今日の魚は新鮮だよ", 160, "今日の魚は|新鮮だよ"},
      {"ja", "輪がマークに重なった瞬間に、タップ！", 240, "輪がマークに重なった|瞬間に、タップ！"},
      {"ja", "きみが新しい楽隊長だね！", 160, "きみが新しい|楽隊長だね！"},
      {"ja", "ごほうび、いちばん乗りで！", 160, "ごほうび、|いちばん乗りで！"},
      {"ja", "もう一度お試しください。", 200, "もう一度お試し|ください。"},
      {"ja", "ゆっくり、知り合いましょう。", 200, "ゆっくり、|知り合いましょう。"},  // endings of verbs, too
      {"ja", "わたしはもう着いちゃった！", 200, "わたしはもう|着いちゃった！"},
      {"ja", "ＡＢＣ𠮷野家のごはん", 160, "ＡＢＣ𠮷野家の|ごはん"},  // a character of two units
  };
  for (const auto& c : cases) EXPECT_EQ(Lines(c.text, c.width, {.language = c.language}), c.lines) << c.text;

  EXPECT_EQ(Lines("茜のなかよし度がレベル5になると開放。", 340, {.language = "ja"}),
            "茜のなかよし度がレベル5になると|開放。");
  // Both versions have two lines. The balanced one takes the narrowest width that still needs only
  // two, which moves the break forward.
  EXPECT_EQ(Lines("茜のなかよし度がレベル5になると開放。", 340, {.language = "ja", .isBalanced = true}),
            "茜のなかよし度が|レベル5になると開放。");

  // Five characters fit into 110, so twelve need at least three lines, and three lines of 20 fill
  // the height of 60 exactly. Whole words would need more.
  TextLayout tight({.text = "きみが新しい楽隊長だね！", .language = "ja", .size = 20, .lineHeight = 1, .wraps = true});
  tight.Fill({110, 60});  // three lines only if a word is broken
  EXPECT_EQ(tight.lines.size(), 3u);
}

TEST(TextLayouts, ReadTagsAndShowWhatIsNone) {
  // A color of 0 means that no tag gives one. It is expected after a closing tag and for a color
  // that cannot be read, such as one with two digits.
  const struct {
    std::string_view text, shown;
    uint32_t color;  // of the last character, with red in the lowest byte
    float size;
  } cases[] = {
      {"<color=#ff0033>5</color>", "5", 0xff3300ff, 20},
      {"<color=#ff003380>5", "5", 0x803300ff, 20},
      {"<color=red>E<color=yellow>W", "EW", 0xff00ffff, 20},
      {"<color=red>E<color=yellow>W</color>!", "EW!", 0xff0000ff, 20},
      {"<#58ACFA>海</color:0003>港", "海港", 0, 20},
      {"<size=30>大", "大", 0, 30},
      {"<size=30>大</size>小", "大小", 0, 20},
      {"<size=x>小<nobr></nobr>", "小", 0, 20},
      {"</color></size>1 < 2 <3 > <", "1 < 2 <3 > <", 0, 20},
      {"<color=#12>5", "5", 0, 20},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Lines(c.text, 0), c.shown);
    const TextLayout laid({.text = c.text, .size = 20});
    EXPECT_EQ(laid.characters.back().color, c.color) << c.text;
    EXPECT_EQ(laid.characters.back().size, c.size) << c.text;
  }
  EXPECT_EQ(Lines("<color=red>A<br>", 0, {.isPlain = true}), "<color=red>A<br>");
}

TEST(TextLayouts, ChangeTheCaseOfLetters) {
  const auto with = [](int effect) {
    std::u32string all;
    // The effect is the number of a bit, not a mask. The size of the second character is compared,
    // since b is the one that changes: small capitals give 20 * 0.8 = 16, a subscript 20 * 0.6 =
    // 12.
    const TextLayout laid({.text = "Ab港", .size = 20, .effects = 1u << effect});
    for (const TextLayout::Character& character : laid.characters) all += character.code;
    return std::pair(all, laid.characters[1].size);
  };
  EXPECT_EQ(with(TextEffects::LowerCase), std::pair(std::u32string(U"ab港"), 20.f));
  EXPECT_EQ(with(TextEffects::UpperCase), std::pair(std::u32string(U"AB港"), 20.f));
  EXPECT_EQ(with(TextEffects::SmallCaps), std::pair(std::u32string(U"AB港"), 16.f));
  EXPECT_EQ(with(TextEffects::SubScript), std::pair(std::u32string(U"Ab港"), 12.f));
}

TEST(TextLayouts, AreAsWideAsTheFontSays) {
  const auto width = [](std::string_view text, TextSettings settings = {}) {
    settings.text = text;
    settings.size = 100;
    return TextLayout(settings).Wanted(0).x;
  };
  EXPECT_FLOAT_EQ(width("港の五線譜"), 500);
  // Spacing counts only between characters: 100 + 10 + 100.
  EXPECT_FLOAT_EQ(width("港の", {.spacing = 10}), 210);
  // Digits are equally wide and are not kerned, so a changing number does not move.
  EXPECT_FLOAT_EQ(width("111"), width("808"));
  EXPECT_LT(width("AV"), width("A") + width("V") - 1);
  EXPECT_FLOAT_EQ(width("<size=50>港<size=200%>港"), 250);
  // Two lines with the default line height of 1.45 are 2 * 29 = 58 high.
  EXPECT_EQ(TextLayout({.text = "一\n二", .size = 20}).Wanted(0), vec2(20, 58));
}

TEST(TextLayouts, ShrinkAsFarAsTheyNeed) {
  TextLayout row({.text = "五線譜の港", .size = 40, .smallest = 10});
  row.Fill({100, 40});
  EXPECT_NEAR(row.scale, 0.5f, 0.01f);
  // Wanted ignores the shrinking: five characters of 40 are 200 wide.
  EXPECT_FLOAT_EQ(row.Wanted(0).x, 200);
  TextLayout least({.text = "五線譜の港", .size = 40, .smallest = 30});
  least.Fill({100, 40});
  // The room asks for 0.5, but `smallest` stops at 30 / 40.
  EXPECT_FLOAT_EQ(least.scale, 0.75f);
  TextLayout wrapped({.text = "きょうは、港です。", .size = 40, .smallest = 10, .lineHeight = 1, .wraps = true});
  EXPECT_EQ(wrapped.Wanted(200), vec2(200, 80));
  // At half the size, each line has room for five characters of 20, and the two lines are 40 high.
  // A larger scale would need a third line.
  wrapped.Fill({100, 45});
  EXPECT_EQ(wrapped.lines.size(), 2u);
  EXPECT_NEAR(wrapped.scale, 0.5f, 0.02f);
}

TEST(TextLayouts, BeginWhereTheFirstCharacterWillStand) {
  const auto begin = [](std::string_view text) {
    // At the default size of 24, the line is 34.8 high with its baseline at 26.04, so y is 100 -
    // 32.6 - 26.04 = 41.36. An empty text must give the same, or the caret would jump with the
    // first character.
    TextLayout laid({.text = text});
    laid.Fill({200, 100});
    return laid.Begin(laid.lines[0], {{0, 0}, {200, 100}}, {0, 0.5f}).y;
  };
  EXPECT_FLOAT_EQ(begin(""), begin("五"));
}

TEST(TextLayouts, BearAnyBytes) {
  // Each byte that belongs to no valid character counts as one character, so eight bytes give
  // eight.
  EXPECT_EQ(TextLayout({.text = "\xff\xc0\xaf\xed\xa0\x80\xf0\x9f"}).characters.size(), 8u);
  // Only a, the tab as a space and b remain. The length is given because the text contains a zero
  // byte.
  EXPECT_EQ(TextLayout({.text = std::string_view("a\0\x01\xe2\x80\x8b\tb", 8)}).characters.size(), 3u);
  std::string random(3000, ' ');
  // The fixed seed gives the same bytes in each run, so a failure can be repeated.
  uint32_t seed = 1;
  for (char& c : random) c = char((seed = seed * 1664525 + 1013904223) >> 24);
  TextLayout({.text = random, .smallest = 1, .wraps = true}).Fill({1, 1});
  std::string huge;
  for (int i = 0; i < 100000; ++i) huge += "<br>";
  // Reading stops at a limit, far below the 100000 line breaks given.
  EXPECT_LT(TextLayout({.text = huge}).characters.size(), 20000u);
}

TEST(Fonts, ThatAreMissingAreNamedAndLeaveBoxes) {
  // Static, so that the sink can count without capturing anything.
  static int errors = 0;
  logSink = [](LogLevel, std::string_view text) { errors += text.find("none.ttc") != text.npos; };
  FontDocument document;
  document.fonts = {{"Broken", "none.ttc", {}, {"Regular"}}, {"Regular", "NotoSansCJK-Regular.ttc", {}, {}}};
  const FontDocument usual = Fonts::Use(document);
  EXPECT_TRUE(Fonts::Find("Broken", {}, U'港').face);  // the fallback font has this character
  document.fonts.pop_back();
  Fonts::Use(document);
  EXPECT_FALSE(Fonts::Find("Broken", {}, U'港').face);
  // Without a face, the character still takes a box as wide as the font size.
  EXPECT_FLOAT_EQ(TextLayout({.text = "港", .font = "Broken", .size = 20}).Wanted(0).x, 20);
  EXPECT_EQ(errors, 1);
  // The fonts are shared by all tests, so the earlier document has to return.
  Fonts::Use(usual);
  logSink = nullptr;
}

TEST(Fonts, KnowHowEachLanguageWritesASign) {
  // The same sign has different glyphs in the two languages. Without a language, it is written as
  // for tw.
  const FontGlyph taiwan = Fonts::Find("Bold", "tw", U'海'), japan = Fonts::Find("Bold", "ja", U'海');
  EXPECT_NE(taiwan.glyph, japan.glyph);
  EXPECT_EQ(Fonts::Find("Bold", {}, U'海').glyph, taiwan.glyph);
}
}  // namespace engine
