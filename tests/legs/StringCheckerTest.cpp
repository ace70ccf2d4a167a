/*
 * Runs sentences through the StringChecker of a World and compares both the verdict and the masked
 * text.
 */
#include "legs/StringChecker.h"

#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {
namespace {

TEST(StringChecker, FindsWholeForbiddenWordsInAnyCase) {
  ManualClock clock;
  GeneralRandom random{1};
  ConfigReader config;
  Strings strings;
  World world{clock, random, config, strings};
  const StringChecker& checker = world.get<StringChecker>();
  using Result = StringCheckResult;
  const struct {
    const char* text;
    Result result;
    const char* shown;
  } cases[] = {
      {"Good evening", Result::Clean, "Good evening"},
      {"", Result::Clean, ""},
      {"Oh SHIT, again", Result::SomeForbidden, "Oh ****, again"},
      {" Shit shit ", Result::AllOfCharForbidden, " **** **** "},
      {"Matsushita of Scunthorpe", Result::Clean, "Matsushita of Scunthorpe"},
      {"OldBastardHat", Result::SomeForbidden, "Old*******Hat"},
      {"fucking2good", Result::SomeForbidden, "*******2good"},
      {"\u00e9t\u00e9 www.spam.com/a now", Result::SomeForbidden, "\u00e9t\u00e9 ************** now"},
      {"https://spam.com", Result::AllOfCharForbidden, "****************"},
  };
  for (const auto& c : cases) {
    const auto checked = checker.checkString(c.text);
    EXPECT_EQ(checked.result, c.result) << c.text;
    EXPECT_EQ(checked.text, c.shown);
  }
}

}  // namespace
}  // namespace qel
