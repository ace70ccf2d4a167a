/*
 * Checks the reader of commands in braces. The helper read flattens the result for one text into a
 * string, so one table of texts and expected strings covers commands, warnings and errors.
 */
#include "engine/ClipCommands.h"

#include <gtest/gtest.h>

#include "common/Json.h"

namespace qel {
namespace {

std::string read(std::string_view text) {
  const ClipCommands commands = readClipCommands(text);
  // Only the first error is returned, and commands read before it do not show: the text {a} {b: x
  // 1} gives just the message about the equals sign.
  if (!commands.good()) return commands.errors.front();
  std::string all;
  for (const ClipCommand& command : commands.list) all += command.name + writeJson(command.params);
  return all + (commands.warnings.empty() ? "" : " warned");
}

TEST(ClipCommands, AreReadWithTheirArgumentsAndMistakesAreReported) {
  const std::pair<const char*, const char*> cases[] = {
      {"", ""},
      {"nothing here {shake}", ""},
      {"{shake} \n { stop_2 }", "shake{}stop_2{}"},
      {"{a: ,x=1 y = -2.5,, z=.5,}", R"(a{"x":1,"y":-2.5,"z":0.5})"},
      {R"({a: t='say "hi"' u="it's"})", R"(a{"t":"say \"hi\"","u":"it's"})"},
      {"{a: l=[1,'b' {c=[]}]}", R"(a{"l":[1,"b",{"c":[]}]})"},
      {"{a: x=1 x=2}", R"(a{"x":2} warned)"},
      {"{a: x= }", "a{}"},
      {"{a: t={} {b}", R"(a{"t":{}})"},
      {"{}", "\"COMMAND\" expected."},
      {"{a} {b: x 1}", "\"=\" expected."},
      {"{a: x=true}", "\"=\" expected."},
      {"{a: x=[1}", "\"]\" expected."},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(read(text), expected) << text;
  // 100,000 open brackets must come back as an error and not use up the stack.
  EXPECT_FALSE(readClipCommands("{a: x=" + std::string(100'000, '[')).good());
}

}  // namespace
}  // namespace qel
