/*
 * Tests how tables and texts are read from a folder and what happens when something in it is
 * missing or broken. Tests with the fixture read the data that lies in the source tree, while
 * those that need broken or vanishing files write their own to the temporary folder. Where errors
 * are expected, the log goes to an empty sink for that time, and because the sink belongs to the
 * whole process it has to be set back.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "common/File.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/ResetRow.h"
#include "support/SourceFolder.h"

namespace qel {
namespace {

class ConfigReaderTest : public testing::Test {
 protected:
  // Each test gets a reader of its own, so a field changed in one of them doesn't show in the
  // next.
  ConfigReader config{std::string(QEL_SOURCE_FOLDER) + "/tests/config/data"};
};

TEST_F(ConfigReaderTest, JoinsTheRowsThatFeaturesBringToOneTable) {
  EXPECT_EQ(config.getKeysOfTable("Item"), (std::vector<std::string>{"A", "12", "B"}));
  // The first row of an id counts, and the later one is reported.
  EXPECT_EQ(config.getDataByNameIdAndKey("Item", "A", "Name").text(), "first");
  EXPECT_EQ(config.getRecordByRef("Item::12")["Name"].text(), "twelve");
  // In turn: a single colon, no table, no id, an unknown id, a space in the table's name, and an
  // unknown table. All of them give null and don't throw.
  for (const char* reference : {"Item:12", "::12", "Item::", "Item::none", "It em::12", "None::12"})
    EXPECT_TRUE(config.getRecordByRef(reference).isNull()) << reference;
}

TEST(ConfigReader, ATableThatCannotBeReadIsTriedAgainLater) {
  const std::string folder = testing::TempDir() + "qel-config-test", file = folder + "/bag/Hat.json";
  std::filesystem::create_directories(folder + "/bag");
  ASSERT_TRUE(writeFile(file, R"({"Bowler": {"Price": 3}})"));
  // The reader is made while the file is there, so it knows of the table, and first looks into it
  // after the file has been moved away.
  ConfigReader config(folder);
  std::filesystem::rename(file, file + ".away");
  Log::setSink([](auto, auto, auto) {});
  EXPECT_TRUE(config.getDataTable("Hat").isNull());
  EXPECT_TRUE(config.getKeysOfTable("Hat").empty());
  EXPECT_TRUE(config.rows<ResetRow>().empty());
  Log::setSink({});
  std::filesystem::rename(file + ".away", file);
  // The earlier failure must not have been kept as an empty table, or this would still find
  // nothing.
  EXPECT_EQ(config.getDataByNameIdAndKey("Hat", "Bowler", "Price").integer(), 3);
}

TEST(ConfigReader, RequireTablesNamesTheBrokenFile) {
  const std::string folder = testing::TempDir() + "qel-torn-test";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder + "/bag");
  ASSERT_TRUE(writeFile(folder + "/bag/Cap.json", R"({"Flat": {"Price": 3}})"));
  // One sound table is enough here: a folder without ConfigValue.json passes, but one with an
  // empty ConfigValue.json doesn't.
  EXPECT_NO_THROW(ConfigReader(folder).requireTables());
  Log::setSink([](auto, auto, auto) {});
  // In turn: JSON that breaks off, a text in which \xC3 is not followed by the second byte of its
  // character, and a table of constants without any.
  for (const auto& [file, content] : {std::pair("/bag/Torn.json", R"({"Bowler": {"Pri)"),
                                      {"/bag/Odd.json", "{\"Bowler\": {\"Name\": \"\xC3(\"}}"},
                                      {"/bag/ConfigValue.json", "{}"}}) {
    ASSERT_TRUE(writeFile(folder + file, content));
    try {
      ConfigReader(folder).requireTables();
      ADD_FAILURE() << "a broken table, or one without constants, must throw";
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(file), std::string::npos) << error.what();
    }
    // Otherwise the next round could fail because of this file and name the wrong one.
    std::filesystem::remove(folder + file);
  }
  Log::setSink({});
}

TEST_F(ConfigReaderTest, NamesWhatIsMissing) {
  const auto message = [](auto call) {
    try {
      call();
    } catch (const std::exception& error) {
      return std::string(error.what());
    }
    // A call that doesn't throw gives an empty text, which then fails the comparison.
    return std::string();
  };
  EXPECT_EQ(message([&] { config.requireRecordById("Item", "x"); }),
            R"([ConfigReader] No record: (table="Item", id="x"))");
  EXPECT_EQ(message([&] { config.requireRecordByRef("Item::x"); }), R"([ConfigReader] No record: (ref="Item::x"))");
  EXPECT_EQ(message([&] { config.requireDataByNameIdAndKey("Item", "A", "x"); }),
            R"([ConfigReader] No record field: (table="Item", id="A", key="x"))");
  // Getting a field is lenient about missing things, but it still throws when the row itself is no
  // map.
  EXPECT_EQ(message([&] { config.getDataByNameIdAndKey("Item", "B", "x"); }), "record is NOT table");
}

TEST(Strings, EscapesValuesInTextsWithMarks) {
  const Strings strings(std::string(QEL_SOURCE_FOLDER) + "/tests/config/text");
  const Value name = Value::map({{"name", "<b>Bo & Co</b>"}});
  // The text has marks of its own, so < and & in a value are escaped and can't become marks. The
  // plain text has none and shows the value as it is.
  EXPECT_EQ(strings.get("Marked", name), "<font style='gold'>&lt;b&gt;Bo &amp; Co&lt;/b&gt;</font> waits");
  EXPECT_EQ(strings.get("Plain", name), "<b>Bo & Co</b> waits");
}

TEST_F(ConfigReaderTest, AChangedFieldReachesWhoeverHoldsTheRecord) {
  // This is a reference and not a copy. setField has to change the record where it lies, since a
  // replaced record would leave this one outdated or dangling.
  const Value& held = config.getRecordById("Item", "12");
  config.setField("Item", "12", "Name", "dozen");
  EXPECT_EQ(held["Name"].text(), "dozen");
  // A new reader still finds "twelve", so the change stays in memory and is not written to the
  // file.
  EXPECT_EQ(
      ConfigReader(std::string(QEL_SOURCE_FOLDER) + "/tests/config/data").getRecordById("Item", "12")["Name"].text(),
      "twelve");
}

TEST(TextTemplate, FillsNamesThroughConverters) {
  // An unknown name becomes an empty text, and a mark without its closing brace stays as it was
  // written. A converter works just on the mark that names it, here ${hero:loud}.
  const TextTemplate text("${hero:loud} has ${n} of ${n}${none}, ${open");
  EXPECT_EQ(text.stringify(Value::map({{"hero", "Panko"}, {"n", 3}}),
                           {{"loud", [](const Value& v) { return v.text() + "!"; }}}),
            "Panko! has 3 of 3, ${open");
}

}  // namespace
}  // namespace qel
