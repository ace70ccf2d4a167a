/*
 * Tests how conditions are kept, worded and judged. Data reaches the keeper as changes to the
 * player, in the form in which a server would send them, and the tests then ask the keeper about
 * tasks by id. Wording needs no stored task: a condition goes in as JSON and comes out as a
 * sentence, whose names are filled in by converters.
 */
#include <gtest/gtest.h>

#include "develop/DevelopWorld.h"
#include "qel/gameplay/condition/model/ConditionText.h"
#include "qel/gameplay/condition/model/Conditionkeeper.h"

namespace qel {
namespace {

struct Conditions : testing::Test, DevelopWorld {
  // World comes from the base DevelopWorld, which is constructed before this member is
  // initialised.
  Conditionkeeper& keeper = world.get<Conditionkeeper>();
  std::string desc(std::string_view condition) { return keeper.getConditionDesc(json(condition)); }
};

TEST_F(Conditions, UpdatesChangeOnlyWhatTheyName) {
  // Two groups hold a task with the id T5. The one from sectMannerLvUp is therefore kept as
  // T5_manner, and its own id is changed to match.
  change(R"({"develop": {"developTaskCenter": {
    "sectPosLvUp": {"tasks": {"T5": {"taskId": "T5", "taskStatus": 1, "taskValues": {"0": {"currentValue": 2, "targetValue": 9}, "2": {"targetValue": 4}}}}},
    "sectMannerLvUp": {"tasks": {"T5": {"taskId": "T5", "taskStatus": 3}}},
    "potentialBreakUnlock": {"tasks": {"P1": {"taskId": "P1"}, "P2": {"taskId": "P2"}}, "finishedPotentialTaskIds": ["P1"]}}}})");
  // This reference is used again after the second change, so an update has to alter the kept
  // condition in place. Replacing it would leave the reference dangling.
  const Condition& posture = *keeper.getConditionById("T5");
  // The keeper counts from 1 and the data from 0: index 3 is the entry "2", and index 2 would be
  // the entry "1", which was not sent.
  EXPECT_EQ(posture.getTaskValueByIndex(2), nullptr);
  EXPECT_EQ(posture.getTaskValueByIndex(3)->targetValue, 4);
  EXPECT_EQ(keeper.getConditionById("T5_manner")->status, 3);
  EXPECT_EQ(keeper.getConditionById("T5_manner")->id, "T5_manner");
  // P1 is listed as finished, which takes it out of the tasks although its entry was sent too.
  EXPECT_EQ(keeper.getPotentialTasks().getConditionById("P1"), nullptr);
  EXPECT_NE(keeper.getPotentialTasks().getConditionById("P2"), nullptr);

  change(
      R"({"develop": {"developTaskCenter": {"sectPosLvUp": {"tasks": {"T5": {"taskValues": {"0": {"currentValue": 0}}}}}}}})");
  // The change named nothing but currentValue, so the status and the target of 9 must still be
  // there, and a 0 must count as a value.
  EXPECT_EQ(posture.status, 1);
  EXPECT_EQ(posture.getTaskValueByIndex(1)->currentValue, 0);
  EXPECT_EQ(posture.getTaskValueByIndex(1)->targetValue, 9);
}

TEST_F(Conditions, AreToldInWords) {
  // An unknown hero leaves a gap in the sentence, and an unknown or missing type gives an empty
  // text. None of them may throw.
  const struct {
    const char* condition;
    const char* text;
  } cases[] = {
      {R"({"conditionType": "PlayerLevelReach", "factor1": [14]})", "Reach level 14"},
      {R"({"conditionType": "Condi_CommonStage", "factor1": [1], "params": ["M01", "M01P04"]})", "Win 1-4"},
      {R"({"conditionType": "HeroQualityReach", "factor1": [30]})", "Paint a hero Blue"},
      {R"({"conditionType": "Condi_GetHero", "params": ["H002"]})", "Cast Brenic"},
      {R"({"conditionType": "Condi_MiniGameBest", "factor1": [3000]})", "Reach 3\u2009000 in one play"},
      {R"({"conditionType": "Condi_GetHero", "params": ["nobody"]})", "Cast "},
      {R"({"conditionType": "nonsense"})", ""},
      {R"({})", ""},
  };
  for (const auto& c : cases) EXPECT_EQ(desc(c.condition), c.text) << c.condition;
}

TEST_F(Conditions, KnowTheNamesOfWhatTheyAskFor) {
  // Most converters take one value, but resourceName takes a pair of type and id, where the id
  // matters just for some types.
  const struct {
    const char* converter;
    const char* value;
    const char* text;
  } cases[] = {
      {"artifact", R"("Artifact_1")", "Tarvik's Sword"},
      {"stage", "2", "second coat"},
      {"SourceStage", R"("FOOD")", "Larder"},
      {"minigame", R"("ClubGame_Jump")", "Hop"},
      {"skillslot", R"("SK_Debut")", "entrance"},
      {"soulType", R"("HALO")", "Lantern"},
      {"resourceName", R"(["7", "0"])", "Moth Dust"},
      {"resourceName", R"(["2", "IR_Gold"])", "Sequins"},
      {"soulType", R"("NONSENSE")", ""},
  };
  for (const auto& c : cases)
    EXPECT_EQ(conditionText(world, std::string("${it:") + c.converter + "}", Value::map({{"it", json(c.value)}})),
              c.text)
        << c.converter;
}

TEST_F(Conditions, TheClientTestsThoseThatTheServerDoesNotCount) {
  change(R"({"level": 14})");
  // The level that is asked for counts as reached: 14 is enough for 14 but not for 15.
  EXPECT_TRUE(keeper.isConditionReach(json(R"({"conditionType": "PlayerLevelReach", "factor1": [14]})")));
  EXPECT_FALSE(keeper.isConditionReach(json(R"({"conditionType": "PlayerLevelReach", "factor1": [15]})")));
  EXPECT_FALSE(keeper.isConditionReach(json(R"({"conditionType": "Condi_Login", "factor1": [1]})")))
      << "the server counts these";
  EXPECT_FALSE(keeper.isConditionReach(json(R"({"conditionType": "nonsense"})")));
}

}  // namespace
}  // namespace qel
