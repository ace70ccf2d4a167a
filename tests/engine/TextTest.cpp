/*
 * Checks text from its bytes up to its pixels: counting characters, measuring and wrapping lines,
 * shaping letters, reading markup and painting glyphs. Labels and rich texts answer questions
 * about size and caret without a stage; tests of time or touch put them on one and step it by
 * hand. Painting tests draw into a DrawList whose Atlas collects glyph images, so corners tell
 * where letters stand and uploads tell which had to be made. Heights are compared with y growing
 * upwards.
 */
#include <gtest/gtest.h>

#include <ctime>
#include <functional>

#include "common/Utf8.h"
#include "config/TextTemplate.h"
#include "engine/Atlas.h"
#include "engine/DrawList.h"
#include "engine/Fonts.h"
#include "engine/Markup.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "engine/widgets/ScrollView.h"

namespace qel {
namespace {

TEST(Utf8, CountsAndCutsCharacters) {
  EXPECT_EQ(utf8Length("灯a侧é"), 4u);
  // The arguments are the first character and a count, both in characters and not in bytes: 1 and
  // 2 skip the three bytes of the lamp and take the next two letters.
  EXPECT_EQ(utf8Part("灯a侧é", 1, 2), "a侧");
  EXPECT_EQ(utf8Part("灯a", 5), "");
  // The last two bytes begin a three-byte character that never ends, so they count as two: a, FF,
  // E7 and 81 make four.
  EXPECT_EQ(utf8Length("a\xFF\xE7\x81"), 4u) << "broken bytes count one by one";
}

TEST(Label, KnowsItsSizeAtOnce) {
  Label label("Lantern");
  const Size one = label.textSize();
  EXPECT_GT(one.width, 50);
  EXPECT_LT(one.width, 110);
  EXPECT_EQ(label.size(), one);
  label.setText("Lantern Lantern");
  EXPECT_GT(label.size().width, one.width * 2);
  EXPECT_EQ(label.size().height, one.height);
  label.setText("Lantern\nLantern");
  EXPECT_EQ(label.size().height, one.height * 2);
  label.setText("");
  EXPECT_EQ(label.size().width, 0);
  EXPECT_EQ(label.size().height, one.height) << "an empty text keeps the height of its line";
}

TEST(Label, BreaksLinesBetweenWords) {
  Label label("The theatre opens when the lamp is lit");
  label.setWrapWidth(160);
  EXPECT_LE(label.size().width, 160);
  EXPECT_GE(label.size().height, label.lineHeight() * 3);
  label.setText("台灯亮起时，剧院开门，演员们都准备好了。");
  EXPECT_LE(label.size().width, 160) << "Chinese has no blanks and breaks anywhere";
  EXPECT_GE(label.size().height, label.lineHeight() * 2);
  label.setText("Donaudampfschifffahrtsgesellschaftskapitän");
  EXPECT_LE(label.size().width, 160) << "a word longer than the line is cut";
  Label place("Gala 8-8");
  // Two pixels too narrow for one line, so a break has to come. Character 5 is the first 8 and
  // caret 8 is the end of the text; equal heights mean that the break was taken at the blank, not
  // at the hyphen.
  place.setWrapWidth(place.size().width - 2);
  EXPECT_EQ(place.caret(5).y, place.caret(8).y) << "the name of a point stays in one line";
}

TEST(Label, ShrinksToFit) {
  Label label("A rather long caption");
  label.setFit({100, 40});
  // The extra 0.2 leaves room for rounding when the letters are scaled.
  EXPECT_LE(label.textSize().width, 100.2f);
  label.setText("Ok");
  EXPECT_EQ(label.textSize().height, label.lineHeight()) << "a short text is as large as ever";
}

TEST(Label, PlacesTheCaret) {
  // The line break is a character of its own: a is 0, b is 1, the break 2, c 3, d 4, and 5 is the
  // end.
  Label label("ab\ncd");
  EXPECT_EQ(label.caret(0).x, 0);
  EXPECT_GT(label.caret(1).x, 5);
  EXPECT_GT(label.caret(2).y, label.caret(3).y) << "before and after the line break";
  EXPECT_EQ(label.caret(3).x, 0);
  // Points outside the text go to the nearest place: far right in the lower line is the end, far
  // above is the beginning.
  EXPECT_EQ(label.characterAt({1000, 1}), 5);
  EXPECT_EQ(label.characterAt({0, 1000}), 0);
}

/// Names and chat come in any alphabet.
TEST(Label, ReadsHebrewAndArabicLeftwards) {
  for (const char* word : {"אבג", "سلام"}) {
    Label label(word);
    EXPECT_GT(label.caret(0).x, label.caret(1).x) << word;
    EXPECT_GT(label.caret(1).x, label.caret(2).x) << word;
  }
  // Characters 3 and 4 are the Hebrew word, 6 and 7 the digits, and 9 is the c. The number belongs
  // to the leftward part, so it stands left of the word, while its digits keep their own order.
  Label mixed("ab אב 12 cd");
  EXPECT_LT(mixed.caret(0).x, mixed.caret(1).x);
  EXPECT_GT(mixed.caret(3).x, mixed.caret(4).x);
  EXPECT_LT(mixed.caret(6).x, mixed.caret(4).x) << "the number follows the word, on its left";
  EXPECT_LT(mixed.caret(6).x, mixed.caret(7).x) << "and is itself read rightwards";
  EXPECT_GT(mixed.caret(9).x, mixed.caret(3).x);
  Label lines("אבגד אבגד");
  const float whole = lines.size().width;
  // Seven tenths hold one of the two equal words but not both. Character 5 is the first letter of
  // the second word, which has to go to the lower line.
  lines.setWrapWidth(whole * 0.7f);
  EXPECT_GT(lines.caret(0).y, lines.caret(5).y) << "the first word stands in the first line";
}

TEST(Label, DrawsLettersThatSomeFontsListWithoutDrawingThem) {
  const std::string_view letters = "℃℉ⅤⅩ∼ǎǐǒǔˊ‾♩";
  for (const Font font : {Font::Text, Font::Title, Font::Number})
    for (const auto& glyph : Fonts::shape(font, letters)) {
      const bool isDrawn = Fonts::image({.face = glyph.face, .glyph = glyph.glyph, .pixels = 20})->texture != nullptr;
      EXPECT_TRUE(isDrawn && glyph.advance > 0) << letters.substr(glyph.at, 3) << " in font " << static_cast<int>(font);
    }
}

TEST(Label, TakesLettersThatTheTitleFontLacksFromTheTextFont) {
  // The same face from both fonts shows that the title font has passed the letter on.
  for (const char* letter : {"ệ", "ś", "Ж"})
    EXPECT_EQ(Fonts::shape(Font::Title, letter)[0].face, Fonts::shape(Font::Text, letter)[0].face) << letter;
}

TEST(Fonts, LettersLargerThanAnyScreenAreLeftOut) {
  const auto letter = Fonts::shape(Font::Text, "A").at(0);
  const auto isDrawn = [&](float pixels) {
    // An image without a texture stands for a letter that isn't drawn.
    return Fonts::image({letter.face, letter.glyph, pixels})->texture != nullptr;
  };
  EXPECT_TRUE(isDrawn(1000));
  EXPECT_FALSE(isDrawn(10'000));
}

/// A layout asks each text for several widths, again and again. Without remembering the lines an open chat froze.
TEST(RichText, RemembersItsLinesForEachWidth) {
  // Processor time instead of time on the clock, so waiting for other programs doesn't count.
  const auto spent = [](const std::function<void()>& work) {
    const std::clock_t before = std::clock();
    work();
    return std::clock() - before;
  };
  std::string words;
  for (int i = 0; i < 60; ++i) words += "the <b>lamp</b> is lit ";
  std::unique_ptr<RichText> text;
  const auto made = spent([&] {
    for (int i = 0; i < 20; ++i) text = std::make_unique<RichText>(words), text->setWrapWidth(300);
  });
  const Size wrapped = text->size();
  const auto asked = spent([&] {
    // Two widths in turn: remembering just the latest one would lay out the words again at each
    // call.
    for (int i = 0; i < 20; ++i) text->setWrapWidth(0), text->setWrapWidth(300);
  });
  EXPECT_EQ(text->size(), wrapped);
  // A ratio of the two times holds on slow and fast machines alike.
  EXPECT_LT(asked * 10, made);
}

TEST(Markup, ReadsStylesAndKeepsWhatIsNoMark) {
  // A tag that isn't known stays in the text as it was written. The entity becomes a plain
  // character and starts no tag, so "&lt;b>" ends up as the letters "<b>" in the default style.
  const auto spans = readMarkup(
      "1 < 2 <font face='asset/font/Title.ttf' size='30' color='#ff0000'>red<br/><u>line</u></font> &lt;b> <blink>x",
      {});
  ASSERT_EQ(spans.size(), 4u);
  EXPECT_EQ(spans[0].text, "1 < 2 ");
  EXPECT_EQ(spans[1].text, "red\n");
  EXPECT_EQ(spans[1].style.font, Font::Title);
  EXPECT_EQ(spans[1].style.size, 30);
  EXPECT_EQ(spans[1].style.color, Color::hex(0xFF0000));
  EXPECT_TRUE(spans[2].style.underlined);
  EXPECT_EQ(spans[3].text, " <b> <blink>x");
  EXPECT_EQ(spans[3].style, TextStyle{});

  const std::string hostile = "</font><a href='view://x'>&lt;";
  const auto escaped = readMarkup("<b>" + escapeMarkup(hostile) + "</b>", {});
  // One span with the whole string means that nothing in it closed the bold tag, opened a link or
  // was decoded twice.
  ASSERT_EQ(escaped.size(), 1u);
  EXPECT_EQ(escaped[0].text, hostile);
}

TEST(RichText, WrapsItsLinesAndAppearsLetterByLetter) {
  Stage stage;
  RichText& text = stage.root().make<RichText>("Light the <font size='30'>lamp</font>, then wait for the curtain");
  const float one = text.size().height;
  text.setWrapWidth(150);
  EXPECT_LE(text.size().width, 150);
  EXPECT_GT(text.size().height, one * 2);
  int done = 0;
  text.run(sequence({typeWriter(0.1f), call([&] { ++done; })}));
  // Thirty steps are one second, which is ten letters at 0.1 seconds each. The text has 41
  // characters, so the 120 steps below, five seconds in all, outlast it; -1 then means that
  // nothing is hidden.
  for (int i = 0; i < 30; ++i) stage.step(1 / 30.0f);
  EXPECT_EQ(text.visibleCharacters(), 10);
  EXPECT_EQ(done, 0);
  for (int i = 0; i < 120; ++i) stage.step(1 / 30.0f);
  EXPECT_EQ(text.visibleCharacters(), -1);
  EXPECT_EQ(done, 1);
}

/// Many different Chinese letters.
std::string letters(char32_t count) {
  std::string text;
  for (char32_t letter = 0x4E00; letter < 0x4E00 + count; ++letter)
    for (const char32_t byte : {0xE0 | letter >> 12, 0x80 | (letter >> 6 & 0x3F), 0x80 | (letter & 0x3F)})
      text += static_cast<char>(byte);
  return text;
}

/// What a clip leaves of a text is the same as when the whole text is drawn.
TEST(RichText, PaintsOnlyLettersInSight) {
  constexpr Rect kClip{400, 200, 300, 150};
  const std::string words = letters(1500);
  const struct {
    const char* marks;
    float turn = 0, scale = 1;
    bool isOneLine = false;
  } cases[] = {{""},
               {"<font size='60'><i>"},
               {"<outline size='12'><shadow x='30' y='-40' blur='8'>"},
               {"<u>", 30, 1.7f},
               {"<font size='30'>", 0, 0.5f, true}};
  for (const auto& one : cases) {
    Node root;
    RichText& text = root.make<RichText>(one.marks + words, TextStyle{});
    if (!one.isOneLine) text.setWrapWidth(1100);
    // The middle of the text lies in the middle of the clip, 400 + 300 / 2 and 200 + 150 / 2, so
    // turning and scaling keep letters in sight.
    text.setAnchor({0.5f, 0.5f}).setPosition(550, 275).setRotation(one.turn).setScale({one.scale, one.scale});
    // A new atlas for each case, so no image from the case before lowers the count of uploads.
    const auto atlas = std::make_shared<Atlas>();
    DrawList list(atlas);
    // The places of the quads in the clip, in pixels.
    const auto drawn = [&](bool isClipped) {
      list.begin({1136, 640}, 1136, 640);
      if (isClipped) list.pushClip(kClip, {});
      root.drawInParent(list, {}, {});
      if (isClipped) list.popClip();
      std::vector<std::pair<float, float>> quads;
      const auto corners = list.corners();
      for (std::size_t i = 0; i < corners.size(); i += 4) {
        // A quad has four corners in a row; the first and third are opposite and span its area.
        // Quads outside the clip are left out of both lists, which makes the two drawings
        // comparable.
        const DrawList::Corner &a = corners[i], &b = corners[i + 2];
        const Rect area{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
        if (area.meets(kClip)) quads.emplace_back(a.x, a.y);
      }
      return quads;
    };
    // The clipped drawing has to come first. After a full one the atlas would hold the images
    // already, and the uploads would tell nothing.
    const auto clipped = drawn(true);
    const std::size_t painted = atlas->takeUploads().size();
    EXPECT_GT(clipped.size(), 5u) << one.marks;
    EXPECT_EQ(drawn(false), clipped) << one.marks;
    // The full drawing still has to make images for letters out of sight. If the clipped one had
    // made them all, hardly any upload would be left here.
    EXPECT_GT(atlas->takeUploads().size(), painted / 2) << one.marks;
  }
}

/// A notice of 60 KB took several gigabytes.
TEST(RichText, LettersThatWereScrolledAwayAreFreed) {
  Stage stage;
  auto& list = stage.root().make<ScrollView>();
  list.setAnchor({0, 0}).setSize({1100, 600});
  RichText& text = list.content().make<RichText>("<font size='200'>" + letters(800), TextStyle{});
  text.setWrapWidth(1100);
  text.setAnchor({0, 0});
  list.setContentSize(text.size());
  const auto atlas = std::make_shared<Atlas>();
  DrawList draw(atlas);
  // Steps of 400 under a view of 600 overlap, so no line between two stops is skipped.
  for (float y = 0; y < list.range().y; y += 400) {
    list.scrollTo({0, y});
    stage.step(0.03f);
    draw.begin({1136, 640}, 1136, 640);
    stage.root().drawInParent(draw, {}, {});
    atlas->takeUploads();
  }
  // Hundreds of different letters of this size have passed by, so the few pages suffice only if
  // their room is used again.
  EXPECT_LE(atlas->pageCount(), 4);
}

TEST(RichText, OpensTheLinkThatIsTapped) {
  Stage stage;
  RichText& text = stage.root().make<RichText>("Go to <a href='view://bagView'>the bag</a>");
  text.setAnchor({0, 0});
  // Just inside the right end of the text, where the link is.
  const Vec2 link{text.size().width - 5, text.size().height / 2};
  const auto tap = [&](Vec2 at) {
    // The answer to the first phase tells whether anything took the touch.
    const bool taken = stage.touch({1, Touch::Phase::Began, at});
    stage.touch({1, Touch::Phase::Ended, at});
    return taken;
  };
  EXPECT_FALSE(tap(link)) << "without a listener a link takes no touch";
  std::string opened;
  const Connection connection = text.linkTapped().connect([&](const std::string& target) { opened = target; });
  EXPECT_FALSE(tap({5, 10}));
  EXPECT_TRUE(tap(link));
  EXPECT_EQ(opened, "view://bagView");
}

}  // namespace
}  // namespace qel
