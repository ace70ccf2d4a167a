#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <map>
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

// The server refuses battles that end otherwise than its own, and a view fails when it doesn't find a node. After such
// a change players must learn that they need a newer program. released.json keeps the state of the last program that
// was released: how its battles ended, and which names it needed.

namespace qel {
namespace {

/// The results of one battle at each point of the campaign, and the fingerprints of all skills.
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

/// Adds the path and class of each node of a layout. The class matters, because code that needs a Label fails if the
/// layout has a RichText there.
void addNames(const std::string& layout, const Node& node, std::set<std::string>& all) {
  if (!node.name().empty()) all.insert(layout + " " + pathOf(node) + " " + typeid(node).name());
  for (const auto& child : node.children()) addNames(layout, *child, all);
}

/// All that the expression's first group matches in the text.
std::set<std::string> findAll(const std::string& text, const std::regex& expression) {
  return {std::sregex_token_iterator(text.begin(), text.end(), expression, 1), {}};
}

bool isProtocol(const std::filesystem::path& file) { return file.parent_path().filename() == "protocol"; }

/// Whether the file defines what messages carry of battles: their setups, what players do, and records to watch.
bool isOfBattles(const std::filesystem::path& file) { return file.string().find("/battle/core/") != std::string::npos; }

/// Adds the numbers and field names of the messages between client and server. src/protocol only declares some of the
/// structs that messages carry; the headers that define them are read as well.
void addMessageNames(std::set<std::string>& all) {
  static const std::regex kComment("//.*"), kSpace("\\s");
  static const std::regex kMessageName(R"re((FIELDS\([^)]*\)|\bf\("\w+"|\{\d{4,}\}))re");
  static const std::regex kDeclared(R"(\n *(?:struct|class) (\w+);)"), kDefined(R"(\n(?:struct|class) (\w+)[^;{]*\{)");
  std::map<std::filesystem::path, std::string> sources;
  std::set<std::string> carried;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(QEL_SOURCE_FOLDER "/src")) {
    const std::filesystem::path& path = entry.path();
    if (path.extension() != ".h" && !isProtocol(path)) continue;
    std::string& code = sources[path];
    code = std::regex_replace(readFile(path).value(), kComment, "");
    if (isProtocol(path)) carried.merge(findAll(code, kDeclared));
  }
  for (const auto& [path, code] : sources) {
    const bool defines =
        std::ranges::any_of(findAll(code, kDefined), [&](const std::string& name) { return carried.contains(name); });
    if (!defines && !isProtocol(path) && !isOfBattles(path)) continue;
    for (const std::string& name : findAll(std::regex_replace(code, kSpace, ""), kMessageName))
      all.insert(path.filename().string() + " " + name);
  }
}

/// The names by which code finds things in messages, layouts and tables. New contents of layouts and tables reach
/// players without a new program, so these names must fit the program that players have. Texts, clips, stories and art
/// are left out, because the game also runs when one of them is missing.
std::string names() {
  std::set<std::string> all;
  addMessageNames(all);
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

std::string presentState() {
  return writeJson(Value::map({{"edition", kEdition}, {"fights", sha256(fights())}, {"names", sha256(names())}})) +
         "\n";
}

TEST(Edition, HasToGrowWhenTheReleasedProgramNoLongerFits) {
  const std::string file = QEL_SOURCE_FOLDER "/tests/campaign/released.json";
  if (std::getenv("RENEW_RELEASED")) writeFile(file, presentState());
  const std::string released = readFile(file).value();
  if (parseJson(released).value["edition"].integer() < kEdition) return;
  EXPECT_EQ(presentState(), released)
      << "The program that players have doesn't fit this any more, which is no fault. Write the next number into "
         "data/edition and data/whole/edition, once: then this test rests until the next program is handed out. Where "
         "only numbers in tables have changed, players whose program has data/version fetch them: if all have it, note "
         "that with RENEW_RELEASED=1 instead.";
}

}  // namespace
}  // namespace qel
