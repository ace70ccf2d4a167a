/*
 * Covers the Value type and what is built on it: reading and writing JSON, filling structs from
 * it, and merging trees of changes. Most tests parse a text, work on the Value and compare the
 * text written from it, so the order of members counts as well. The tests with mistakes look at
 * the error that comes back with the parse result.
 */
#include <gtest/gtest.h>

#include "common/Fields.h"
#include "common/Json.h"
#include "common/Tree.h"

namespace qel {
namespace {

TEST(Value, TellsAbsentFalseAndZeroApart) {
  // Zero, an empty text and an empty map count as there for has, while false and null don't. Use
  // contains to ask whether the key itself stands in the map.
  const Value map = parseJson(R"({"zero": 0, "empty": "", "no": false, "null": null, "map": {}})").value;
  for (const char* present : {"zero", "empty", "map"}) EXPECT_TRUE(map.has(present)) << present;
  for (const char* absent : {"no", "null", "nowhere"}) EXPECT_FALSE(map.has(absent)) << absent;
  EXPECT_TRUE(map.contains("no"));
  EXPECT_TRUE(map.contains("null"));
  EXPECT_FALSE(map.contains("nowhere"));
}

TEST(Value, CopiesStayAsTheyWereWhenOneChanges) {
  for (const bool frozen : {false, true}) {
    const char* text = R"({"hero": {"level": 1, "skills": [1, 2, 3]}, "name": "somebody with a long name"})";
    const Value original = frozen ? parseFrozenJson(text).value : parseJson(text).value;
    Value copy = original;
    // Positions count from 0, so this changes the 2. Each edit on the way down has to part the
    // copy from what it shares with the original, at that level too, or the original would change
    // with it.
    copy.edit("hero").edit("skills").editAt(1) = 7;
    copy.edit("hero").set("star", 2);
    copy.erase("name");
    EXPECT_EQ(writeJson(copy), R"({"hero":{"level":1,"skills":[1,7,3],"star":2}})");
    EXPECT_EQ(original["hero"]["skills"].at(1).number(), 2);
    EXPECT_EQ(original["name"].text(), "somebody with a long name");
    EXPECT_FALSE(original["hero"].contains("star"));
  }
}

TEST(Value, FindsEveryKeyOfLargeMapsWhileTheyGrowAndShrink) {
  Value map;
  for (int i = 0; i < 500; ++i) map.set("key" + std::to_string(i), i);
  for (int i = 0; i < 500; i += 2) EXPECT_TRUE(map.erase("key" + std::to_string(i)));
  map.set("key0", "back");
  // Half of the 500 keys are gone and key0 has come back: 500 - 250 + 1 = 251.
  EXPECT_EQ(map.size(), 251u);
  EXPECT_EQ(map["key0"].text(), "back");
  EXPECT_EQ(map["key499"].number(), 499);
  EXPECT_FALSE(map.contains("key2"));

  // Erases the keys in a mixed order. The lookups in between make the map build its index.
  for (int i = 0; !map.empty(); i = (i + 37) % 500) {
    const std::string key = "key" + std::to_string(i);
    const std::size_t before = map.size();
    EXPECT_EQ(map.erase(key), i % 2 == 1 || i == 0) << key;
    EXPECT_EQ(map.size(), before - (i % 2 == 1 || i == 0));
    for (const auto& [name, value] : map.members()) ASSERT_EQ(map.find(name), &value) << name << " without " << key;
  }
}

TEST(Value, TakesItsOwnTextsAsKeys) {
  const std::string longName = "a name that is too long to lie in the value itself";
  // The two lengths are stored differently, one in the value itself and one outside, and a key
  // taken from either has to survive.
  for (const std::string& name : {std::string("hat"), longName}) {
    Value map = Value::map({{"name", name}});
    for (int i = 0; i < 40; ++i) {
      map.set("key" + std::to_string(i), name);
      map.erase(name);
      // The key is a view of a text inside this very map. Adding a member can move the members, so
      // set must not read the view after its text has moved. Forty rounds make the map grow
      // several times.
      map.set(map["name"].view(), i);
      ASSERT_EQ(map[name].integer(), i);
    }
  }
}

TEST(Json, KeepsOrderKindsAndTexts) {
  const std::string text =
      R"({"b":{},"a":[],"n":null,"t":"line\nbreak \"q\" \u0001","x":[0.1,-12,1000000000000,true]})";
  // The text is already in the writer's own form, without spaces, so it must come back letter by
  // letter. Its keys are not in alphabetical order, which would reveal sorting.
  EXPECT_EQ(writeJson(parseJson(text).value), text);
}

TEST(Json, NamesThePlaceOfAMistakeAndStopsAtItsLimits) {
  EXPECT_EQ(parseJson("{\n  \"a\": 1,\n  b: 2}").error.substr(0, 16), "line 3, column 3");
  // Without a limit on the depth, a reader that calls itself for each bracket would run out of
  // stack here.
  const std::string deep = std::string(100000, '[');
  EXPECT_NE(parseJson(deep).error.find("nested deeper"), std::string::npos);
  EXPECT_FALSE(parseJson("[1, 2]", {.bytes = 3}));
  for (const char* broken : {"", "{", "[1,]", "{\"a\"}", "nul", "\"\\ud800\"", "\"\\udc00\"", "1 2"})
    EXPECT_FALSE(parseJson(broken)) << broken;
}

TEST(Json, ReadsNumbersAtTheEdgeAsTheyStand) {
  for (const auto& [text, number] : std::initializer_list<std::pair<const char*, double>>{
           {"0e30", 0}, {"-0.0e-300", 0}, {"5e-324", 5e-324}, {"1.7976931348623157e308", 1.7976931348623157e308}})
    EXPECT_EQ(parseJson(text).value.number(7), number) << text;
  // 1.8e308 is above the largest double, and the other text is 1e-401, below the smallest. Both
  // are refused, where a plain conversion would give infinity and zero.
  for (const std::string& text : {std::string("1.8e308"), "0." + std::string(400, '0') + "1"})
    EXPECT_FALSE(parseJson(text)) << text;
}

/// Nobody could log in any more whose data had half a character, and a whole message would be lost.
TEST(Json, TextsWithHalfACharacterAreWrittenSoThatTheyCanBeRead) {
  // In turn: the start of a two-byte character, two bytes of a three-byte one, a lone surrogate
  // written as three bytes, and a byte that UTF-8 never uses. Each stands both as a key and as a
  // text.
  for (const std::string_view half : {"\xC3", "n\xE2\x82", "\xED\xB0\x80", "\xFFn"})
    EXPECT_TRUE(parseJson(writeJson(Value::map({{half, half}})))) << half;
  // Each of the two stray bytes becomes a replacement character of its own, and the whole letter
  // before them stays.
  EXPECT_EQ(writeJson("Zo\u00EB\xF0\x9F"), "\"Zo\u00EB\uFFFD\uFFFD\"");
}

TEST(Json, MessagesWithAMemberTwiceAreRefused) {
  // The brace is left open, so that the same text can be closed as it is or be given a second n7.
  // With 200 members it tests large maps, next to a small nested one.
  std::string large = "{\"n0\": 1";
  for (int i = 1; i < 200; ++i) large += ", \"n" + std::to_string(i) + "\": 1";
  EXPECT_TRUE(parseJson(large + "}", kMessageLimits));
  for (const std::string& text : {std::string(R"({"a": {"b": 1, "c": 2, "b": 3}})"), large + ", \"n7\": 2}"}) {
    EXPECT_NE(parseJson(text, kMessageLimits).error.find("stands twice"), std::string::npos);
    EXPECT_TRUE(parseJson(text)) << "what was stored once can still be read";
  }
}

struct Item {
  std::string id;
  int amount = 1;
  std::vector<int> marks;
  FIELDS(id, amount, marks)
};

TEST(Fields, ReadNumbersAndTextsForOneAnother) {
  const Item item = readFields<Item>(parseJson(R"({"id": 12, "amount": "30", "marks": [1, "2"]})").value);
  EXPECT_EQ(item.id, "12");
  EXPECT_EQ(item.amount, 30);
  EXPECT_EQ(item.marks, (std::vector<int>{1, 2}));
  EXPECT_EQ(writeJson(writeFields(item)), R"({"id":"12","amount":30,"marks":[1,2]})");
  // A member that is missing keeps the default of the struct, here 1.
  EXPECT_EQ(readFields<Item>(Value()).amount, 1);
}

TEST(Tree, MergesChangesAndDeletions) {
  const Value before = parseJson(R"({"bag": {"a": 1, "b": {"c": 2}}, "list": [{"x": 5}], "new": true})").value;
  EXPECT_EQ(tree::at(before, "list.0.x").integer(), 5);
  // In turn: a position after the last item, a negative one, a name in a list, a step into a
  // number, and an empty name.
  for (const char* nowhere : {"list.1.x", "list.-1", "list.x", "bag.a.b", "bag..a"})
    EXPECT_TRUE(tree::at(before, nowhere).isNull()) << nowhere;

  // A change leaves alone what it doesn't name. Null changes nothing, and neither does false where
  // a number or a map stands, but false does replace true. A list is replaced as a whole, even by
  // an empty one.
  const struct {
    const char* change;
    const char* after;
  } cases[] = {
      {R"({"bag": {"a": 0, "d": {}}})", R"({"bag":{"a":0,"b":{"c":2},"d":{}},"list":[{"x":5}],"new":true})"},
      {R"({"bag": {"a": null, "b": false}, "new": false})",
       R"({"bag":{"a":1,"b":{"c":2}},"list":[{"x":5}],"new":false})"},
      {R"({"bag": {"a": false}, "list": []})", R"({"bag":{"a":1,"b":{"c":2}},"list":[],"new":true})"},
  };
  for (const auto& c : cases) {
    Value known = before;
    tree::merge(known, parseJson(c.change).value);
    EXPECT_EQ(writeJson(known), c.after) << c.change;
  }
  Value known = before;
  // The second tree only marks what has to go. A map leads further down, and another value there
  // removes the member, so b loses c and stays as an empty map, while the list goes completely.
  // Marks for members that don't exist are ignored.
  tree::erase(known, parseJson(R"({"bag": {"b": {"c": "1", "z": "1"}, "y": {"z": 1}}, "list": 1})").value);
  EXPECT_EQ(writeJson(known), R"({"bag":{"a":1,"b":{}},"new":true})");
}

}  // namespace
}  // namespace qel
