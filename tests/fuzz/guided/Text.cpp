// Names and talk of other players, and whatever somebody types or pastes: letters of any alphabet, in any order.
#include "common/Json.h"
#include "common/Utf8.h"
#include "config/TextTemplate.h"
#include "engine/Atlas.h"
#include "engine/DrawList.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/RichText.h"
#include "fuzz/guided/Guided.h"
#include "legs/StringChecker.h"
#include "support/Tables.h"

namespace qel {
namespace {

void requireRules(std::string_view input) {
  require(bool(parseJson(writeJson(input))), "every text can be stored");
  const std::string clean = cleanText(input);
  // Taking something out may bring together letters that would have to be cleaned again, so one
  // pass must already reach the end.
  require(cleanText(clean) == clean, "a clean text stays as it is");
  // Sizes are in bytes. The Kelvin sign takes three bytes in UTF-8 but its small letter k only
  // one, so a plain exchange would shift all positions after it.
  require(inSmallLetters(input).size() == input.size(), "positions in the text stay valid");
  require(utf8Length(utf8Part(input, 1, 12)) <= 12, "a part is no longer than asked for");
  (void)inCapitals(input);
  (void)lookalikeKey(input);
  // Made once, as building it from the tables for each input would slow the fuzzer down.
  static const StringChecker checker(testConfig());
  (void)checker.checkString(clean);
}

}  // namespace

std::vector<std::string> seeds() {
  // Among them are an accent as one sign and as a mark after its letter, writing from right to
  // left, joined emoji, several marks on one letter, and markup.
  return {"\u00C9lodie, Zoe\u0308 & <b>Tom</b>",
          "\u96EA\u306E\u591C\uFF01",
          "\u0645\u0631\u062D\u0628\u0627 abc 12",
          "\u0928\u092E\u0938\u094D\u0924\u0947",
          "\U0001F469\u200D\U0001F467\uFE0F",
          "a\u202Eb\u0301\u0302\u0303\nc\td",
          "<font size='28' color='#ff0000'>a</font><a href='view://bagView'>b</a><img src='x'/>"};
}

void tryOut(std::string_view input) {
  requireRules(input);
  Stage stage;
  Label& label = stage.root().make<Label>(input);
  label.setWrapWidth(200);
  // Here the input is read as markup, while the escaped copy below has to show the same input as
  // plain letters.
  RichText& rich = stage.root().make<RichText>(input);
  rich.setWrapWidth(150);
  rich.setVisibleCharacters(3);
  stage.root().make<RichText>(escapeMarkup(input));
  EditBox& edit = stage.root().make<EditBox>("", 12);
  edit.setSize({200, 40});
  // Text and keys of the stage go to the focused box, so this comes before both.
  edit.focus();
  stage.text(input);
  // The input arrives in one piece, so the box has to cut it and not just refuse further letters
  // once it is full.
  require(utf8Length(edit.text()) <= 12, "nobody writes more than allowed");
  // The order lets Backspace work one place before the end and Delete at the very beginning. With
  // an empty input the keys meet an empty box.
  for (const Key key : {Key::Left, Key::Backspace, Key::Home, Key::Delete, Key::End}) stage.key(key);
  stage.step(0.1f);
  static const auto atlas = std::make_shared<Atlas>();
  DrawList list(atlas);
  list.begin({1136, 640}, 1136, 640, DrawList::SlowTextures::ShowNothing);
  stage.draw(list);
  atlas->takeUploads();
  static int number = 0;
  if (++number % 1000 == 0) Pictures::freeUnused();
}

}  // namespace qel
