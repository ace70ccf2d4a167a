/*
 * Compiles short texts into formulas and compares what they compute, then feeds in broken texts
 * and checks the logged error. A formula that failed to compile tests as false but can still be
 * called, and yields an empty value.
 */
#include "common/Formula.h"

#include <gtest/gtest.h>

#include "common/Log.h"

namespace qel {
namespace {

// A function gets the values in its own parentheses, then those the formula was called with. An
// assignment doesn't alter the latter: in "x = 1; TIMES(x + 1)" the result is 2 * 4 = 8.
const Formula::Functions kFunctions = {
    {"COUNT", [](Formula::Values given, Formula::Values) -> Value { return given.size(); }},
    {"TIMES", [](Formula::Values given, Formula::Values all) -> Value { return given[0].number() * all[0].number(); }},
};

TEST(Formula, ComputesWhatItsTextSays) {
  struct Case {
    const char* text;
    Value expected;
  };
  // x is 4, y is 10, and z is unknown.
  for (const Case& c : {Case{"x * 2 + 1", 9},
                        {"1 + x * 2 - y / 4 / 5", 8.5},
                        {"y - x - 1", 5},
                        {" -(x - 1.5) * -2e1 ", 50},
                        {"x >= 4", true},
                        {"x + 1 < y - 6", false},
                        {"x == y", false},
                        {"x != y", true},
                        {"z == other", true},
                        {"z + 1", nullptr},
                        {"a = 2; b = a * 3", 6},
                        {"a = 2; b_2 = a * 3", 6},
                        {"x = x + 1; y = x == 5; y", true},
                        {"a = 2; a * x + 1", 9},
                        {"a = 2;", nullptr},
                        {"COUNT() + COUNT(x, (y), COUNT(1, 2))", 3},
                        {"x = 1; TIMES(x + 1)", 8}}) {
    // Only x and y are declared. The unknown z compiles all the same and counts as null, so z + 1
    // is null and z equals another unknown name.
    const Formula formula = compileExpression(c.text, "x, y", kFunctions);
    EXPECT_TRUE(formula) << c.text << ": " << formula.error();
    EXPECT_EQ(formula({4, 10}), c.expected) << c.text;
  }
  EXPECT_EQ(compileExpression("a = 2; b = a * 3")(), 6) << "without arguments";
  EXPECT_EQ(compileExpression("x + 1", "x")({}), Value()) << "called with less than it asks for";
}

TEST(Formula, SaysWhyATextDoesNotCompile) {
  std::string said;
  // The sink writes to a local variable, so it is removed again before the test ends.
  Log::setSink([&](LogLevel, std::string_view, std::string_view line) { said = line; });
  for (const char* blank : {"", " \t "}) EXPECT_FALSE(compileExpression(blank)) << "\"" << blank << '"';
  // Blank text gives no formula, but isn't reported as an error.
  EXPECT_EQ(said, "");
  // Such depth would exhaust the stack of a parser that recursed without a limit. It must end in
  // an ordinary error.
  const std::string deep(1'000'000, '('), signs(1'000'000, '-'), equal(1'000'000, '=');
  std::string called;
  for (int i = 0; i < 100'000; ++i) called += "COUNT(";
  for (const std::string& text :
       {std::string("2 +"), std::string("(2"), std::string("2)"), std::string("x y"), std::string("x ="),
        std::string("1 = 2; ="), std::string("5; x"), std::string("return 5; x"), std::string("1.2.3"),
        std::string("1e999"), std::string("OTHER(1)"), std::string("COUNT(1 2)"), std::string("COUNT(1,"), deep, signs,
        equal, called}) {
    // Cleared so that an earlier message can't satisfy the check.
    said.clear();
    const Formula formula = compileExpression(text, "x", kFunctions);
    EXPECT_FALSE(formula) << text.substr(0, 20);
    EXPECT_EQ(formula({1}), Value());
    EXPECT_EQ(said, "ERROR: Failed compiling expression: " + text + "\n*ERROR*: " + formula.error());
  }
  // A misspelt name still compiles, but the log mentions it.
  EXPECT_TRUE(compileExpression("a = x; a + wrod", "x"));
  EXPECT_NE(said.find("wrod"), said.npos) << said;
  Log::setSink({});

  // A long sum must not be nested deeply.
  std::string sum = "a = 1; a";
  // Starting at 1, the loop adds 199,999 terms to the first a.
  for (int i = 1; i < 200'000; ++i) sum += "+a";
  EXPECT_EQ(compileExpression(sum)(), 200'000);
}

}  // namespace
}  // namespace qel
