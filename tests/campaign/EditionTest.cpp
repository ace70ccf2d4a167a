#include <gtest/gtest.h>

#include <cstdlib>

#include "common/Digest.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "support/FairTeam.h"
#include "support/SourceFolder.h"
#include "support/Tables.h"

// The judges refuse what a program reports whose fights end otherwise than theirs. So players have to learn that they
// need a newer one, and released.json keeps what the fights of the last one did that was handed out.

namespace qel {
namespace {

/// What becomes of one fight at each point of the campaign, and of every skill.
std::string fightsOfToday() {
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
  return sha256(all);
}

TEST(Edition, HasGrownSinceAProgramWasHandedOutWhoseFightsEndOtherwise) {
  const std::string file = QEL_SOURCE_FOLDER "/tests/campaign/released.json";
  if (std::getenv("RENEW_RELEASED"))
    writeFile(file, writeJson(Value::map({{"edition", kEdition}, {"fights", fightsOfToday()}})) + "\n");
  const Value released = parseJson(readFile(file).value()).value;
  if (released["edition"].integer() < kEdition) return;
  EXPECT_EQ(fightsOfToday(), released["fights"].text())
      << "players need a new program: raise the number in data/edition and data/whole/edition";
}

}  // namespace
}  // namespace qel
