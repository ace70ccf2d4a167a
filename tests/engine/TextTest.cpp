#include <gtest/gtest.h>

#include "common/Utf8.h"
#include "engine/widgets/Label.h"

namespace qel {
namespace {

TEST(Utf8, CountsAndCutsCharacters) {
  EXPECT_EQ(utf8Length("灯a侧é"), 4u);
  EXPECT_EQ(utf8Part("灯a侧é", 1, 2), "a侧");
  EXPECT_EQ(utf8Part("灯a", 5), "");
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
}

TEST(Label, ShrinksToFit) {
  Label label("A rather long caption");
  label.setFit({100, 40});
  EXPECT_LE(label.textSize().width, 100.2f);
  label.setText("Ok");
  EXPECT_EQ(label.textSize().height, label.lineHeight()) << "a short text is as large as ever";
}

TEST(Label, PlacesTheCaret) {
  Label label("ab\ncd");
  EXPECT_EQ(label.caret(0).x, 0);
  EXPECT_GT(label.caret(1).x, 5);
  EXPECT_GT(label.caret(2).y, label.caret(3).y) << "before and after the line break";
  EXPECT_EQ(label.caret(3).x, 0);
  EXPECT_EQ(label.characterAt({1000, 1}), 5);
  EXPECT_EQ(label.characterAt({0, 1000}), 0);
}

}  // namespace
}  // namespace qel
