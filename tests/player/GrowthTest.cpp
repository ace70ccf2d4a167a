/*
 * Raises one hero as far as the rules allow, resets most of it and raises it again, to see that
 * the combat value comes out the same. The raise functions for hero, equipment, souls and
 * potentials all go through raise, which repeats a step while the client's own data says it is
 * possible. After each step the combat computed by the client must equal the one computed by the
 * server. A failed ASSERT leaves just the function it stands in, so the test wraps these calls in
 * ASSERT_NO_FATAL_FAILURE.
 */
#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/HeroPotentialSystem.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/potential/HeroPotential.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::develop;

constexpr const char* kHero = "H002";

/// A player of level 60 with large amounts of everything that growing costs.
NewPlayer rich() {
  return newPlayer().with("player.level", 60).with("player.vipLevel", 15).with([](PlayerData& player) {
    wonUpTo("M02P08")(player);
    for (const std::string& item : player.world().config().getKeysOfTable("Item"))
      player.set("player.bag." + item + ".count", 500'000);
    // Comes after the items, so the larger count stands even if the Item table lists the
    // currencies too. The number still fits a signed 32-bit integer.
    for (std::string_view currency : {CurrencyIdKind::kGold, CurrencyIdKind::kDiamond, CurrencyIdKind::kSkillPoint})
      player.set("player.bag." + std::string(currency) + ".count", 2'000'000'000);
  });
}

// The client is declared first because the references below it point into it, and members are
// initialised in the order of their declaration.
class Growing : public testing::Test {
 protected:
  TestClient client{rich()};
  World& world = client.client().world();
  HeroSystem& heroes = client.client().get<HeroSystem>();
  EquipSystem& equips = client.client().get<EquipSystem>();
  HeroSoulSystem& souls = client.client().get<HeroSoulSystem>();
  HeroPotentialSystem& potentials = client.client().get<HeroPotentialSystem>();
  HeritageSystem& halls = client.client().get<HeritageSystem>();
  RebornSystem& reborn = client.client().get<RebornSystem>();

  // Hero and equipment are looked up at each call, so no reference has to outlive a request that
  // changes them.
  const Hero& hero() const { return *heroes.getHeroById(kHero); }
  const HeroEquip& piece(int place) const { return *equips.getEquipByPos(kHero, place); }
  double combat() const { return hero().getCombat(); }

  /// Sends one request. Afterwards client and server must compute the same combat for the hero.
  void step(const char* what, const std::function<void()>& request) {
    // The comparison is exact, without tolerance, so a growth that one side applies differently
    // fails at the step that caused it, and what names that step.
    request();
    client.run(0.1);
    const Hero* known = client.player().world().get<HeroList>().getHeroById(kHero);
    ASSERT_EQ(combat(), known->getCombat()) << what;
  }
  /// Repeats a request while it is possible. That must come to an end.
  void raise(const char* what, const std::function<bool()>& possible, const std::function<void()>& request) {
    // A failed ASSERT in step returns only to this loop. Without the question for fatal failures,
    // the loop would go on sending requests after the two sides had parted.
    for (int steps = 0; possible() && !HasFatalFailure(); ++steps) {
      // Catches a request that no longer changes anything although possible still says yes, as
      // when the server refuses what the client thinks is allowed.
      ASSERT_LT(steps, 400) << what << " never ends";
      step(what, request);
    }
  }

  void raiseHero() {
    raise(
        "level", [this] { return hero().getLevel() < 60; },
        [this] {
          heroes.useExpItems(kHero, {{"IM_Cocoa4", 40}}, StrengCostExpItemType::kNormal);
        });
    // A refusal of 0 means that the next step is allowed. Anything else, such as a missing level
    // or the top reached, ends the loop.
    raise(
        "quality", [this] { return HeroGrowth(world).qualityStep(hero()).refusal == 0; },
        [this] { heroes.requestHeroEvolutionUp(kHero); });
    raise(
        "star", [this] { return HeroGrowth(world).starStep(hero()).refusal == 0; },
        [this] { heroes.requestHeroStarUp(kHero); });
    for (const Skill* skill : hero().getSkillList().getStrengthenSkills()) {
      // The slot is kept as a string and the skill is found again through it for each question, so
      // the level is the one after the latest request.
      const std::string slot = skill->getSlotId();
      // Level 0 stands for a skill still locked, which has to be opened before it can gain levels.
      if (skill->getLevel() == 0) step("unlocking a skill", [&] { heroes.requestUnLockHeroSkill(kHero, slot); });
      raise(
          "skill", [&] { return hero().getSkillList().getSkillBySlotId(slot)->getLevel() < 60; },
          [&] {
            // Asks for ten levels at a time but not past 60. From level 1 it goes to 11, 21, 31,
            // 41 and 51, and the last request asks for 9.
            const int level = hero().getSkillList().getSkillBySlotId(slot)->getLevel();
            heroes.requestHeroSkillUp(kHero, slot, std::min(10, 60 - level));
          });
    }
  }

  void raiseEquips() {
    for (int place = 1; place <= 4; ++place) {
      const std::string id = piece(place).getId();
      // Read before anything is raised, since the piece is expected to end at this level after all
      // its levels and qualities.
      const int levelLimit = EquipGrowth(world).levelLimit(piece(place));
      // Level and quality share one loop because they can wait for each other. Levels go first,
      // and a quality is asked for when the next level is refused. The loop ends when both are.
      raise(
          "equipment level or quality",
          [&] {
            return EquipGrowth(world).levelStep(piece(place)).refusal == 0 ||
                   EquipGrowth(world).qualityStep(piece(place)).refusal == 0;
          },
          [&] {
            EquipGrowth(world).levelStep(piece(place)).refusal == 0 ? equips.requestOnceUpEquipLevel(kHero, id)
                                                                    : equips.requestUpEquipQuality(kHero, id);
          });
      EXPECT_EQ(piece(place).getLevel(), levelLimit) << id;
      raise(
          "equipment star", [&] { return EquipGrowth(world).starStep(piece(place)).refusal == 0; },
          [&] { equips.requestUpEquipStar(kHero, id); });
      raise(
          "awakening", [&] { return EquipGrowth(world).evolveStep(piece(place)).refusal == 0; },
          [&] { equips.requestFadteEquipStar(kHero, id); });
    }
  }

  void raiseSouls() {
    // Making the soul and putting it on are both skipped when already done, so the function can be
    // called again after the resets.
    if (!souls.getSoulById("1001")) step("making a soul", [this] { souls.requesGetHeroSoul("1001"); });
    if (souls.getSoulSlotById(kHero, "H002_SS2")->getSoulId().empty())
      step("putting it on", [this] { souls.requesPutHeroSoul(kHero, "H002_SS2", "1001"); });
    // An empty cost marks the highest level. H002_Soul is not made here, so the hero must already
    // have it.
    for (const char* soul : {"1001", "H002_Soul"})
      raise(
          "soul", [&] { return !souls.getSoulById(soul)->getCostByUpLevel().empty(); },
          [&] { souls.requesUpHeroSoul(soul); });
  }

  void raisePotentials() {
    for (int index = 1; index <= 8; ++index)
      raise(
          "potential",
          [&] {
            // A locked point ends its loop at once and is passed over without a failure, just like
            // a finished one.
            const PotentialState state = potentials.getPotentialBreakStatusByIndex(kHero, index);
            return state != PotentialState::kLock && state != PotentialState::kSucc;
          },
          [&] {
            // Read once for all three questions, so a step sends at most one request, even though
            // that request may change the state.
            const PotentialState state = potentials.getPotentialBreakStatusByIndex(kHero, index);
            if (state == PotentialState::kCanUnLock) potentials.requestPotentialStart(kHero, index);
            if (state == PotentialState::kUp) potentials.requestPotentialUp(kHero, index);
            if (state == PotentialState::kBreak) potentials.requestPotentialBreak(kHero, index);
          });
  }
};

TEST_F(Growing, AHeroReachesTheSameCombatAgainAfterAllResets) {
  const double first = combat();
  ASSERT_NO_FATAL_FAILURE(raiseHero());
  ASSERT_NO_FATAL_FAILURE(raiseEquips());
  ASSERT_NO_FATAL_FAILURE(raiseSouls());
  ASSERT_NO_FATAL_FAILURE(raisePotentials());
  const double best = combat();
  EXPECT_GT(best, 10 * first);
  EXPECT_EQ(hero().getStar(), 7);
  EXPECT_TRUE(piece(1).isMaxStar() && piece(1).isMaxEvolve());
  EXPECT_EQ(souls.getSoulById("1001")->getLevel(), 20);
  // The last point needs level 70.
  for (int index = 1; index <= 7; ++index) EXPECT_TRUE(potentials.isPotentialBreakByIndex(kHero, index)) << index;

  step("refining", [this] { equips.requestEquipRefine(kHero, "H002_E1", true, {}); });
  step("taking it", [this] { equips.requestEquipRefineSave(kHero, "H002_E1"); });
  step("raising limits", [this] { equips.requestEquipRefineUpLimit(kHero, "H002_E1"); });
  step("taking them", [this] { equips.requestEquipRefineUpLimitSave(kHero, "H002_E1"); });
  // Taken after refining, so it differs from best. This is the value to reach again at the end,
  // because none of the resets below touches the refined numbers.
  const double refined = combat();

  // Reset everything. Stars can be reset only three times a day, so the last ones need another day.
  for (std::string_view type : {HeroRebornType::kEquipQuality, HeroRebornType::kHeroSkill, HeroRebornType::kHeroQuality,
                                HeroRebornType::kHeroExp})
    step("a reset", [&] { reborn.requestReborn(kHero, type); });
  for (int place = 1; place <= 3; ++place)
    step("a reset of equipment stars", [&] { reborn.requestReborn(kHero, HeroRebornType::kEquipStar, place); });
  // Dropping the record of resets takes the place of a new day. The three places before have used
  // up the day's number, and the fourth would be refused.
  client.player().remove("player.develop.reborn");
  step("the last reset of equipment stars", [&] { reborn.requestReborn(kHero, HeroRebornType::kEquipStar, 4); });
  step("a reset of a soul", [this] { souls.requestSoulRebirth("1001", true); });
  // The same request switches the skill off here and on again below. The potentials themselves are
  // not reset, so they need no second raising, but without the second switch the final combat
  // would lack this skill.
  step("a potential's skill off", [this] { potentials.requestPotentialCancelSkill(kHero, 2); });
  EXPECT_EQ(hero().getLevel(), 1);
  EXPECT_EQ(piece(4).getStar(), 0);
  EXPECT_LT(combat(), best / 3);

  ASSERT_NO_FATAL_FAILURE(raiseHero());
  ASSERT_NO_FATAL_FAILURE(raiseEquips());
  ASSERT_NO_FATAL_FAILURE(raiseSouls());
  step("a potential's skill on again", [this] { potentials.requestPotentialCancelSkill(kHero, 2); });
  EXPECT_EQ(combat(), refined) << "as strong as before, refined numbers and all";
}

TEST_F(Growing, AMaskGivesAttributesUntilAnotherTakesItsPlace) {
  raise(
      "stars", [this] { return hero().getStar() < 4; }, [this] { heroes.requestHeroStarUp(kHero); });
  step("a hall", [this] { halls.requestUnLockHeritage("Hall001"); });
  step("a day mask", [this] { halls.requestChangeHeritageHero("Hall001", "Hall001_S1", "Heritage_H002"); });
  const double day = combat();
  // Filled in by the callback, which runs while the night mask counts as worn. If it were not
  // called, this would stay 0 and the comparison after the real change would fail.
  double promised = 0;
  halls.getHallById("Hall001")->previewMask("Hall001_S1", "Heritage_H002_Night", [&] { promised = combat(); });
  EXPECT_EQ(combat(), day) << "only imagined";
  step("a night mask", [this] { halls.requestChangeHeritageHero("Hall001", "Hall001_S1", "Heritage_H002_Night"); });
  EXPECT_EQ(combat(), promised);
  step("the day mask again", [this] { halls.requestChangeHeritageHero("Hall001", "Hall001_S1", "Heritage_H002"); });
  // Going back must give the first value exactly, so nothing of the night mask may remain and the
  // day mask may not count twice.
  EXPECT_EQ(combat(), day);
}

}  // namespace
}  // namespace qel
