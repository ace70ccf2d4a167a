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
#include "engine/Backdrop.h"
#include "engine/Layout.h"
#include "support/FairTeam.h"
#include "support/SourceFolder.h"
#include "support/Tables.h"

// The server refuses battles that end otherwise than its own, and a view fails when it doesn't find a node. After such
// a change players must learn that they need a newer program. released.json keeps the state of the last program that
// was released: how its battles ended, and which names it needed.

namespace qel {
namespace {

/// The result of one battle at each point of the campaign, and the fingerprints of all skills.
std::string fights() {
  std::string all;
  FairTeam team(testConfig(), testStrings());
  for (const std::string& id : testConfig().getKeysOfTable("StagePoint")) {
    const Value& point = testConfig().getRecordById("StagePoint", id);
    // These points have no battle.
    if (point["PointType"].view() == "HIDE") continue;
    const FairTeam::Fight fight = team.fight(point, 1);
    all += id + " " + exactNumberText(fight.seconds) + " " + exactNumberText(fight.takenHealth) + "\n";
  }
  const std::string skills = QEL_SOURCE_FOLDER "/tests/skills/fingerprints";
  for (const std::string& file : listFolder(skills)) all += readFile(skills + "/" + file).value();
  return all;
}

/// The class of a node, under the name that it had when the last program was handed out.
std::string classOf(const Node& node) {
  return typeid(node) == typeid(Backdrop) ? "N3qel5PlaceE" : typeid(node).name();
}

/// Adds the path and class of each node, because code that needs a Label doesn't find a rich text.
void addNames(const std::string& layout, const Node& node, std::set<std::string>& all) {
  if (!node.name().empty()) all.insert(layout + " " + pathOf(node) + " " + classOf(node));
  for (const auto& child : node.children()) addNames(layout, *child, all);
}

/// Adds the numbers and field names of the messages between client and server.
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

/// The names by which code finds things in messages, layouts and tables. Their contents reach players without a new
/// program. So do texts, clips, stories and art, and a game that lacks one of these plays on.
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
