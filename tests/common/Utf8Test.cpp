#include "common/Utf8.h"

#include <gtest/gtest.h>

namespace qel {
namespace {

TEST(Utf8, KnowsSmallLettersInEveryAlphabet) {
  const struct {
    const char *text, *small;
  } cases[] = {{"BadGer", "badger"}, {"ÉLODIE", "élodie"}, {"Жанна", "жанна"}, {"ΣΟΦΙΑ", "σοφια"}, {"ÄÖß Ÿ", "äöß ÿ"}};
  for (const auto& c : cases) EXPECT_EQ(inSmallLetters(c.text), c.small);
  EXPECT_EQ(inCapitals("Élodie, Жанна, ſ µ ÿ ß"), "ÉLODIE, ЖАННА, S Μ Ÿ ß");
  // The length must stay the same, because callers use positions in the result for the original text.
  for (const char* text : {"İstanbul", "\u212Aelvin", "broken \xC3", "\xFF\xFE"})
    EXPECT_EQ(inSmallLetters(text).size(), std::string_view(text).size()) << text;
}

TEST(Utf8, NamesThatLookAlikeHaveTheSameKey) {
  for (const char* copy :
       {"annabel", "ANNABEL", "Anna\U0001D173bel", "Anna\u200Bbel", "\u0410nnabel", "AnnabeI", "Annabe1",
        "\uFF21nnabel", "Annabe\u04C0", "Annabe\u01C0", "Annabe\u217C", "Ann\u0251bel", "Annabe\u0131"})
    EXPECT_EQ(lookalikeKey(copy), lookalikeKey("Annabel")) << copy;
  for (const char* other : {"Annabell", "Anabel", "Hannabel", "Annabél"})
    EXPECT_NE(lookalikeKey(other), lookalikeKey("Annabel")) << other;
  // Some keyboards write an accent as a letter of its own, and two in either order.
  for (const auto& [one, two] : {std::pair{"Müller", "MU\u0308LLER"},
                                 {"Nguyễn", "Nguye\u0302\u0303n"},
                                 {"Việt", "Vie\u0302\u0323t"},
                                 {"Việt", "Vie\u0323\u0302t"},
                                 {"Сергей", "Сергеи\u0306"},
                                 {"がく", "か\u3099く"},
                                 {"Zoé", "Zo\u0435\u0301"},
                                 {"Zoé", "Zoe\uFE0F\u0301"},
                                 {"Björn", "Bj\u04E7rn"}})
    EXPECT_EQ(lookalikeKey(one), lookalikeKey(two)) << one;
}

}  // namespace
}  // namespace qel
