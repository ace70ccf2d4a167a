#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <regex>
#include <set>

#include "common/Digest.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Layout.h"
#include "support/FairTeam.h"
#include "support/SourceFolder.h"
#include "support/Tables.h"

// The judges refuse what a program reports whose fights end otherwise than theirs, and a screen ends that doesn't find
// what it asks for. So players have to learn that they need a newer program, and released.json keeps what the last one
// did and asked for that was handed out.

namespace qel {
namespace {

/// What becomes of one fight at each point of the campaign, and of every skill.
std::string fights() {
  std::string all;
  FairTeam team(testConfig(), testStrings());
  for (const std::string& id : testConfig().getKeysOfTable("StagePoint")) {
    const Value& point = testConfig().getRecordById("StagePoint", id);
    // Nobody fights there.
    if (point["PointType"].view() == "HIDE") continue;
    const FairTeam::Fight fight = team.fight(point, 1);
    all += id + " " + exactNumberText(fight.seconds) + " " + exactNumberText(fight.folded) + "\n";
  }
  const std::string skills = QEL_SOURCE_FOLDER "/tests/skills/fingerprints";
  for (const std::string& file : listFolder(skills)) all += readFile(skills + "/" + file).value();
  return all;
}

/// With what each node is: code that asks for a label finds no rich text.
void addNames(const std::string& layout, const Node& node, std::set<std::string>& all) {
  if (!node.name().empty()) all.insert(layout + " " + pathOf(node) + " " + typeid(node).name());
  for (const auto& child : node.children()) addNames(layout, *child, all);
}

/// Under which numbers and names client and server speak to each other.
void addSpoken(std::set<std::string>& all) {
  static const std::regex kRemark("//.*"), kSpace("\\s"), kSpoken(R"re(FIELDS\([^)]*\)|\bf\("\w+"|\{\d{4,}\})re");
  const std::string folder = QEL_SOURCE_FOLDER "/src/protocol/";
  for (const std::string& file : listFolder(folder)) {
    const std::string code =
        std::regex_replace(std::regex_replace(readFile(folder + file).value(), kRemark, ""), kSpace, "");
    for (std::sregex_iterator found(code.begin(), code.end(), kSpoken), end; found != end; ++found)
      all.insert(file + " " + found->str());
  }
}

/// By which code finds what it needs in messages, layouts and tables. What stands there reaches players without a new
/// program, and so do texts, clips, stories and art: a game that lacks one of these plays on.
std::string names() {
  std::set<std::string> all;
  addSpoken(all);
  for (const char* table : {"ConfigValue", "UnlockSystem"})
    for (const std::string& id : testConfig().getKeysOfTable(table)) all.insert(id);
  for (const std::string& file : dataFiles("asset/ui")) {
    const std::filesystem::path path = file;
    const std::string layout = path.stem();
    if (path.extension() == ".json") addNames(layout, *loadLayout("asset/ui/" + layout + ".csb"), all);
  }
  std::string list = readFile(QEL_SOURCE_FOLDER "/src/config/columns.inc").value();
  for (const std::string& name : all) list += name + "\n";
  return list;
}

std::string today() {
  return writeJson(Value::map({{"edition", kEdition}, {"fights", sha256(fights())}, {"names", sha256(names())}})) +
         "\n";
}

TEST(Edition, HasGrownSinceAProgramWasHandedOutThatNoLongerFits) {
  const std::string file = QEL_SOURCE_FOLDER "/tests/campaign/released.json";
  if (std::getenv("RENEW_RELEASED")) writeFile(file, today());
  const std::string released = readFile(file).value();
  if (parseJson(released).value["edition"].integer() < kEdition) return;
  EXPECT_EQ(today(), released)
      << "The program that players have doesn't fit this any more, which is no fault. Write the next number into "
         "data/edition and data/whole/edition, once: then this test rests until the next program is handed out. Where "
         "only numbers in tables have changed, players whose program has data/version fetch them: if all have it, note "
         "that with RENEW_RELEASED=1 instead.";
}

}  // namespace
}  // namespace qel
