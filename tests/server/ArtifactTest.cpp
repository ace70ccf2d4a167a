/*
 * Checks how artifacts grow: requests go to the test server for the player Ann, and the tests
 * compare the answer codes, her bag and the models built from her data. The fixture can write
 * stages, levels and riches directly, so a test can begin in the state it needs; others go the
 * whole way from unlocking over raising points to the next stage. One request, kUpArtifact, serves
 * both to unlock an artifact and to move it on to its next stage.
 */
#include <gtest/gtest.h>

#include "protocol/artifact.h"

#include "TestServer.h"
#include "protocol/develop.h"
#include "qel/gameplay/artifact/model/ArtifactGrowth.h"
#include "qel/gameplay/artifact/model/ArtifactList.h"
#include "qel/gameplay/develop/model/effect/EffectSources.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"

namespace qel {
namespace {

using namespace protocol::artifact;
using namespace protocol::develop;

struct Artifacts : TestServer {
  Artifacts() { setPlayerLevel(40); }
  void setPlayerLevel(int level) {
    change(kAnn, [&](PlayerData& data) { data.set("player.level", level); });
  }
  // Looks the artifact up anew at each call, so a test sees what the last request changed. The
  // result is dereferenced, so the id has to be one that exists.
  Artifact& artifact(const char* id = "Artifact_1") { return *world().get<ArtifactList>().getArtifactById(id); }
  // Writes the stage alone: no condition is checked, nothing is paid, and the stored levels of the
  // points stay as they are.
  void setStage(const char* id, int stage = 1) {
    change(kAnn, [&](PlayerData& data) { data.set("player.develop.artifacts." + std::string(id) + ".stage", stage); });
  }
  /// Raises all points of the artifact's current stage to their highest levels, without paying.
  void fillPoints(const char* id) {
    change(kAnn, [&](PlayerData& data) {
      for (const auto& point : data.world().get<ArtifactList>().getArtifactById(id)->getPointArray())
        data.set("player.develop.artifacts." + std::string(id) + ".artiPoints." + point->getId() + ".level",
                 point->getMaxLevel());
    });
  }
  void makeRich() {
    for (const char* id : {"IR_ArtiUp", "IR_Gold", "IR_Diamond"}) grant(id, 1'000'000);
  }
  double combat() { return CombatSystem(world()).getSimpleTeamCombat(TeamType::kMain); }
};

constexpr const char* kFirstArtifact = R"({"id": "Artifact_1"})";
constexpr const char* kFirstPoint = R"({"id": "Artifact_1", "pointId": "ArtiPoint_1_1"})";

TEST_F(Artifacts, AreUnlockedWhenTheirConditionsAreMet) {
  setPlayerLevel(24);
  EXPECT_EQ(code(kUpArtifact, kFirstArtifact), kLocked) << "artifacts are unlocked with level 25";
  setPlayerLevel(40);
  EXPECT_EQ(code(kUpArtifactPoint, kFirstPoint), kLocked) << "the artifact itself is locked";
  EXPECT_EQ(code(kUpArtifact, R"({"id": "Artifact_2"})"), kConditionMissing)
      << "the first artifact must be unlocked before";
  EXPECT_EQ(code(kUpArtifact, R"({"id": "nothing"})"), kBadRequest);
  EXPECT_TRUE(artifact().canUnLock());
  EXPECT_EQ(code(kUpArtifact, kFirstArtifact), 0);
  EXPECT_EQ(artifact().getStage(), 1);
  EXPECT_EQ(code(kUpArtifact, kFirstArtifact), kConditionMissing) << "its first stage is not done";
  // Unlocking Artifact_1 is enough for this one, while Artifact_8 in the next test also waits
  // until the first stage of the one before is done.
  EXPECT_TRUE(artifact("Artifact_2").canUnLock());
}

TEST_F(Artifacts, CanStillBeUnlockedWhenTheOneBeforeGrowsOn) {
  setPlayerLevel(60);
  setStage("Artifact_7");
  EXPECT_FALSE(artifact("Artifact_8").canUnLock()) << "its first stage is not done";
  fillPoints("Artifact_7");
  EXPECT_TRUE(artifact("Artifact_8").canUnLock());
  // Moves Artifact_7 to its second stage, where its points are no longer full. The condition of
  // Artifact_8 must go by the finished first stage and not by the present points, or the growth of
  // one would lock the other.
  EXPECT_EQ(code(kUpArtifact, R"({"id": "Artifact_7"})"), 0);
  EXPECT_FALSE(artifact("Artifact_7").getAllPointLvMax()) << "the points begin anew in the second stage";
  EXPECT_TRUE(artifact("Artifact_8").canUnLock());
  EXPECT_EQ(code(kUpArtifact, R"({"id": "Artifact_8"})"), 0);
}

TEST_F(Artifacts, HavePointsThatNeedALevelOfAnother) {
  setStage("Artifact_1");
  makeRich();
  // Each pass tries the third point before it raises the first. With the first at level 0 or 1 the
  // request is refused, and at level 2 it succeeds.
  for (int raised = 0; raised <= 2; ++raised) {
    EXPECT_EQ(code(kUpArtifactPoint, R"({"id": "Artifact_1", "pointId": "ArtiPoint_1_3"})"), raised < 2 ? kLocked : 0);
    EXPECT_EQ(code(kUpArtifactPoint, kFirstPoint), 0);
  }
}

/// The first reward comes with the artifact itself and pays for the first points. Without it, nobody could begin.
TEST_F(Artifacts, CanFinishTheFirstStageWithTheirOwnRewards) {
  ask(kUpArtifact, kFirstArtifact);
  const auto take = [&](int progress) {
    // The progress ends the reward's id: 50 gives Artifact_1_R1_50.
    return code(kArtiRewards,
                json(R"({"id": "Artifact_1", "rewardIds": ["Artifact_1_R1_)" + std::to_string(progress) + R"("]})"));
  };
  EXPECT_EQ(take(0), 0);
  EXPECT_EQ(take(0), kAlreadyDone);
  EXPECT_EQ(take(50), kConditionMissing);
  EXPECT_EQ(take(7), kConditionMissing) << "there is no such reward";
  // Gold is granted, but no artifact items: those have to come from the rewards, which is what
  // this test is about.
  grant("IR_Gold", 100'000);
  const double before = combat();
  // Some points are locked or full in a pass, so refusals are ignored. The limit of 100 passes
  // ends the loop if the rewards do not pay for the whole stage.
  for (int steps = 0; steps < 100 && !artifact().getAllPointLvMax(); ++steps) {
    for (const auto& point : artifact().getPointArray())
      ask(kUpArtifactPoint, Value::map({{"id", "Artifact_1"}, {"pointId", point->getId()}}));
    if (artifact().getProgress() >= 50) take(50);
  }
  EXPECT_TRUE(artifact().getAllPointLvMax());
  EXPECT_GT(combat(), before * 1.02) << "the artifact raises the team's combat";
  EXPECT_EQ(code(kUpArtifact, kFirstArtifact), 0);
  EXPECT_EQ(artifact().getStage(), 2);
  EXPECT_EQ(artifact().getProgress(), 0);
  EXPECT_EQ(code(kHistoryRewards, kFirstArtifact), 0) << "rewards of the first stage that were not taken";
  EXPECT_EQ(code(kHistoryRewards, kFirstArtifact), kConditionMissing);

  makeRich();
  // Noted before the one point that is paid for in stage 2. If the reset also returned the costs
  // of stage 1, the count would end above this.
  const std::int64_t artifactItems = held("IR_ArtiUp");
  EXPECT_EQ(code(kUpArtifactPoint, kFirstPoint), 0);
  EXPECT_EQ(code(kRsetArtifact, kFirstArtifact), 0);
  EXPECT_EQ(held("IR_ArtiUp"), artifactItems) << "a reset returns only the costs of the present stage";
}

TEST_F(Artifacts, KeepAllSkillsOfEarlierStages) {
  setStage("Artifact_1", 2);
  change(kAnn,
         [](PlayerData& data) { data.set("player.develop.artifacts.Artifact_1.artiPoints.ArtiPoint_1_1.level", 3); });
  const auto skills = artifact().getSkills();
  ASSERT_GE(skills.size(), 2u);
  // At stage 2 the skill of the first stage counts with its full level 5, while that of the
  // present stage has the point's level 3.
  EXPECT_EQ(skills[0].id + "/" + std::to_string(skills[0].level), "ArtiPoint_1_1_S1/5");
  EXPECT_EQ(skills[1].id + "/" + std::to_string(skills[1].level), "ArtiPoint_1_1_S2/3");
  // The attributes that screens show must be those that count in battle.
  AttrNumbers shown, inBattle;
  for (const ArtifactRange& range : artifact().getRanges())
    for (const auto& attr : range.list) shown.edit(range.target + attr.attrType) += attr.attrNum;
  const auto& groups = world().get<EffectManager>().groups();
  // One key can hold several groups, so the whole range is added up, by target and attribute as
  // above.
  for (auto [at, end] = groups.equal_range("ArtifactPoint/Artifact_1"); at != end; ++at)
    for (const AttrEffect& effect : at->second.attributes)
      inBattle.edit(effect.target + effect.attrType) += effect.attrNum;
  // With nothing shown, the loop below would pass without comparing a number.
  EXPECT_FALSE(shown.empty());
  for (const auto& [type, number] : shown) EXPECT_NEAR(inBattle[type], number, 1e-9) << type;
}

TEST_F(Artifacts, GiveAllCostsBackByAReset) {
  setStage("Artifact_1");
  makeRich();
  EXPECT_EQ(code(kRsetArtifact, kFirstArtifact), kConditionMissing) << "there is nothing to reset";
  const std::int64_t artifactItems = held("IR_ArtiUp"), gold = held("IR_Gold"), diamonds = held("IR_Diamond");
  const double before = combat();
  for (int i = 0; i < 4; ++i) EXPECT_EQ(code(kUpArtifactPoint, kFirstPoint), 0);
  EXPECT_LT(held("IR_ArtiUp"), artifactItems);
  EXPECT_EQ(code(kRsetArtifact, kFirstArtifact), 0);
  EXPECT_EQ(held("IR_ArtiUp"), artifactItems);
  EXPECT_EQ(held("IR_Gold"), gold);
  // Diamonds are the exception: the reset has a price of its own, taken from the config, and that
  // stays paid.
  EXPECT_EQ(held("IR_Diamond"), diamonds - testConfig().constant("Arti_ResetPrice").integer());
  EXPECT_EQ(combat(), before);
  EXPECT_EQ(code(kRsetArtifact, kFirstArtifact), kConditionMissing) << "nothing is given back twice";
  EXPECT_EQ(code(kUpArtifactPoint, kFirstPoint), 0);

  // Raises points until the reward for 50 is earned, and leaves it untaken. Refusals are ignored.
  // The passes have no limit, so the loop relies on makeRich to cover the costs.
  while (artifact().getProgress() < 50)
    for (const auto& point : artifact().getPointArray())
      ask(kUpArtifactPoint, Value::map({{"id", "Artifact_1"}, {"pointId", point->getId()}}));
  EXPECT_GT(ask(kRsetArtifact, kFirstArtifact)["data"]["rewards"].size(), 0u);
  // No request took the reward for 50, yet after the reset it has to count as taken.
  for (const ArtifactReward& reward : artifact().getRewardListByStage())
    if (reward.rate == 50) EXPECT_EQ(reward.state, ArtifactRewardState::kHasGet) << "earned before, so not lost";
}

TEST_F(Artifacts, RaiseOnlyOfferedPointsWhenTheyGrowByChoice) {
  change(kAnn, [](PlayerData& data) { data.set("player.level", 60); });
  makeRich();
  EXPECT_EQ(code(kUpArtifact, R"({"id": "Artifact_3"})"), 0);
  // Forty raises, each by one level, fill the eight points exactly, so the request at the end of
  // each step must succeed.
  for (int steps = 0; steps < 40; ++steps) {
    // Three points are offered while at least three are not full, and then as many as are left:
    // with 6 of 8 full, 2.
    ASSERT_EQ(artifact("Artifact_3").getRamondIds().size(),
              std::min<std::size_t>(
                  3, 8 - [&] {
                    std::size_t done = 0;
                    for (const auto& point : artifact("Artifact_3").getPointArray()) done += point->isMax();
                    return done;
                  }()));
    for (const auto& point : artifact("Artifact_3").getPointArray()) {
      if (artifact("Artifact_3").isOffered(point->getId())) continue;
      EXPECT_NE(code(kUpArtifactPoint, Value::map({{"id", "Artifact_3"}, {"pointId", point->getId()}})), 0);
    }
    // A copy, because raising a point can change the offer.
    const std::string offered = artifact("Artifact_3").getRamondIds().front();
    ASSERT_EQ(code(kUpArtifactPoint, Value::map({{"id", "Artifact_3"}, {"pointId", offered}})), 0);
  }
  EXPECT_TRUE(artifact("Artifact_3").getAllPointLvMax());
  for (int place = 1; place <= 8; ++place) EXPECT_TRUE(artifact("Artifact_3").getUnLockPoint(place)) << place;
}

TEST_F(Artifacts, DrawActionsByTheShownChances) {
  setStage("Artifact_6", 3);
  const ArtifactGrowth growth(world());
  const auto outcomes = growth.outcomes(artifact("Artifact_6"), "ArtiAction_6_1");
  ASSERT_EQ(outcomes.size(), 4u);
  EXPECT_NEAR(outcomes[0].chance, 0.6, 1e-9);
  EXPECT_NEAR(outcomes[1].chance, 0.1, 1e-9);
  EXPECT_NEAR(outcomes[3].chance, 0.2, 1e-9);
  EXPECT_EQ(outcomes[3].flag, "Failure");
  // A draw is compared with the running sum of the chances, 0.6 and then 0.7, so 0.65 falls to the
  // second outcome. 0.9999 falls to the last one.
  EXPECT_EQ(ArtifactGrowth::outcomeOf(outcomes, 0.65).flag, "Crit");
  EXPECT_EQ(ArtifactGrowth::outcomeOf(outcomes, 0.9999).flag, "Failure");
  // In the table, Rate is a running total, so the last row of each stage should hold 1. Twelve
  // actions with three stages make 36.
  double all = 0;
  for (const std::string& action : testConfig().getKeysOfTable("ArtifactAction"))
    for (int stage = 1; stage <= 3; ++stage) {
      const Value& rows =
          testConfig().getDataByNameIdAndKey("ArtifactAction", action, "Stage" + std::to_string(stage) + "Effect");
      all += rows.at(rows.size() - 1)["Rate"].number();
    }
  EXPECT_EQ(all, 36) << "the chances of each action add up to one";

  makeRich();
  std::map<std::string, int> counts;
  constexpr int kDraws = 200;
  for (int i = 0; i < kDraws; ++i) {
    const Value answer = ask(kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_6_1"})");
    ASSERT_EQ(answer["resCode"].integer(), 0);
    ++counts[answer["data"]["Flag"].text()];
    // Puts the artifact back after each draw. Otherwise points that fill up could change the
    // chances, and the price would rise with each action.
    change(kAnn, [](PlayerData& data) {
      data.remove("player.develop.artifacts.Artifact_6.artiPoints");
      data.remove("player.develop.artifacts.Artifact_6.time");
    });
  }
  // 40 failures are expected, and 15 to 65 pass. The margin is more than four standard deviations,
  // so chance alone hardly ever breaks the test.
  EXPECT_NEAR(counts["Failure"], kDraws * 0.2, 25);
  EXPECT_NEAR(counts["Crit"], kDraws * 0.1, 20);
  EXPECT_EQ(code(kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_4_1"})"), kBadRequest);

  // Takes the price from what leaves the bag. The last draw above was undone, so the first call
  // pays for a first action, and the final one for the seventh in a row.
  const auto price = [this] {
    const std::int64_t before = held("IR_ArtiUp");
    EXPECT_EQ(code(kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_6_1"})"), 0);
    return before - held("IR_ArtiUp");
  };
  const std::int64_t first = price();
  for (int time = 0; time < 5; ++time) price();
  EXPECT_GT(price(), first) << "each action costs more than the ones before";
}

TEST_F(Artifacts, AnActionThatRaisesNothingHasFailed) {
  setStage("Artifact_6", 3);
  makeRich();
  // This action mostly raises the first point, which is full, and now and then the second.
  const int full = artifact("Artifact_6").getPointById("ArtiPoint_6_1")->getMaxLevel();
  change(kAnn, [full](PlayerData& data) {
    data.set("player.develop.artifacts.Artifact_6.artiPoints.ArtiPoint_6_1.level", full);
  });
  // An outcome that could raise nothing but the full first point has no points left, and has to be
  // flagged as Failure before anyone draws.
  for (const ArtifactOutcome& outcome : ArtifactGrowth(world()).outcomes(artifact("Artifact_6"), "ArtiAction_6_1"))
    EXPECT_EQ(outcome.flag == "Failure", outcome.points.empty()) << "what the screen tells beforehand";
  // The draw is random, so the rule is checked for whichever outcome comes, ten times over.
  for (int i = 0; i < 10; ++i) {
    const Value answer = ask(kUpArtifactIlvana, R"({"id": "Artifact_6", "actionId": "ArtiAction_6_1"})")["data"];
    EXPECT_EQ(answer["Flag"].view() == "Failure", answer["Point"].empty()) << writeJson(answer);
  }
}

TEST_F(Artifacts, CanActivateOneSoulForEachStage) {
  setStage("Artifact_1");
  makeRich();
  const auto activate = [&](const char* soul) {
    return code(kUnlockSoul, Value::map({{"id", "Artifact_1"}, {"soulId", soul}}));
  };
  // True while the choice for the stage is still open; it turns false once a soul is activated.
  EXPECT_TRUE(artifact().hasActiveSoul());
  EXPECT_EQ(code(kRsetSoul, kFirstArtifact), kAlreadyDone);
  EXPECT_EQ(activate("ArtiSoul_1_2"), 0);
  EXPECT_EQ(activate("ArtiSoul_1_2"), kAlreadyDone);
  // The other soul stays locked until kRsetSoul frees the choice again.
  EXPECT_EQ(activate("ArtiSoul_1_1"), kLocked);
  EXPECT_EQ(activate("ArtiSoul_2_1"), kBadRequest);
  EXPECT_FALSE(artifact().hasActiveSoul());
  EXPECT_EQ(code(kRsetSoul, kFirstArtifact), 0);
  EXPECT_EQ(activate("ArtiSoul_1_1"), 0);
}

TEST_F(Artifacts, MakeAHeroRarerWhenAStageIsDone) {
  change(kAnn, [](PlayerData& data) {
    give(data, Value::list({Value::map({{"type", 3}, {"code", "H026"}, {"amount", 1}})}));
  });
  setStage("Artifact_3");
  EXPECT_EQ(hero("H026").getRareity(), 12);
  EXPECT_EQ(artifact("Artifact_3").hasUpRareityHero(), "H026");
  const double before = hero("H026").getCombat();
  fillPoints("Artifact_3");
  // Full points are enough for the step from 12 to 13, before the next stage is even asked for.
  EXPECT_EQ(hero("H026").getRareity(), 13);
  EXPECT_GT(hero("H026").getCombat(), before);
  setStage("Artifact_3", 2);
  EXPECT_EQ(hero("H026").getRareity(), 13) << "the hero stays rarer in the next stage";
}

TEST_F(Artifacts, GetLogEntriesWithTheirProgress) {
  ask(kUpArtifact, kFirstArtifact);
  ASSERT_EQ(artifact().getArtifactLog().size(), 1u);
  EXPECT_EQ(artifact().getArtifactLog()[0].id, "ArtiLog_1_1");
  fillPoints("Artifact_1");
  ask(kUpArtifact, kFirstArtifact);
  // The first entry came with the unlocking and the second with the move to stage 2. No entry may
  // be left due after that.
  EXPECT_EQ(artifact().getArtifactLog().size(), 2u);
  EXPECT_TRUE(artifact().dueLogs().empty());
}

}  // namespace
}  // namespace qel
