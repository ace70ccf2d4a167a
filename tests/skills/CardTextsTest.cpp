/*
 * Compares the words on cards and souls with what their skills do in play. Each test walks the ids
 * of a config table, gets the skill from PrototypeFactory, plays it on a SkillStage and looks for
 * the measured cells, energy, percentages or amounts in the text. play() does the measuring for
 * the first test and damageWithSoul() for the last, while the second has a lambda of its own. Each
 * stage is local to one call, so units and buffs don't carry over from one play to the next.
 */
#include <gtest/gtest.h>

#include "common/Number.h"
#include "develop/DevelopWorld.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "skills/SkillStage.h"
#include "support/NotEmpty.h"

// The texts on cards must agree with what the skills do, because players plan with them.

namespace qel {
namespace {

/// The cells that a card aimed at the middle of the front row hits, by words in its text. Other cards hit one enemy.
constexpr std::pair<std::string_view, std::string_view> kHitCells[] = {{"Strikes all", "123456"},
                                                                       {"Leaves all enemies", "123456"},
                                                                       {"a lane", "25"},
                                                                       {"row for", "123"},
                                                                       {"splashes its neighbours", "1235"}};

struct Outcome {
  // The cells of the enemies who were hurt.
  std::string hitCells;
  // Whether the player of the actor's side had more energy after the play than before it.
  bool broughtEnergy;
};

/// Plays a card against six enemies, because then it can hit most of them.
Outcome play(const SkillPrototype& card, SkillKind kind, const Value& hero, bool lucky) {
  const BattleSkillData data = card.getBattleSkillData(1);
  SkillStage stage(true);
  UnitData actor = SkillStage::fighter(hero["Id"].text());
  actor.rarity = hero["Rarity"].asInt();
  actor.sect = hero["SectType"].text();
  Unit& unit = stage.enterWith(data.proto, actor, kind, 2, data.args);
  // Units that enter on side B are found later as b1 to b6, by their cell. The card is aimed at
  // b2.
  for (int cell = 1; cell <= 6; ++cell) stage.enter(kBattleSideB, cell);
  stage.setLuck(lucky);
  const double energy = stage.battle.player(kBattleSideA).energy();
  stage.play(unit, *stage.battle.findUnit("b2"), kind);
  Outcome outcome{"", stage.battle.player(kBattleSideA).energy() > energy};
  // Cells are visited in rising order, so the string can be compared with kHitCells: enemies 5, 1
  // and 2 give "125" whatever the order of the hits.
  for (int cell = 1; cell <= 6; ++cell)
    if (SkillStage::lost(*stage.battle.findUnit("b" + std::to_string(cell))) > 0)
      outcome.hitCells += std::to_string(cell);
  return outcome;
}

TEST(CardTexts, SayWhomTheCardHitsAndWhetherItBringsEnergy) {
  DevelopWorld all;
  ConfigReader& config = all.world.config();
  for (const std::string& id : notEmpty(config.getKeysOfTable("HeroBase"))) {
    const Value& hero = config.getRecordById("HeroBase", id);
    const std::string uniqueSkill = hero["UniqueSkill"].text();
    std::vector<std::pair<std::string, SkillKind>> cards{{uniqueSkill, SkillKind::Unique},
                                                         {uniqueSkill + "_Awaken", SkillKind::Unique}};
    // Places count from 1 for cardKind(), but the list counts from 0, so place 3 reads element 2.
    for (int place = 1; place <= 3; ++place)
      cards.emplace_back(hero["Skill"].at(static_cast<std::size_t>(place - 1)).text(), cardKind(place));
    for (const auto& [name, kind] : cards) {
      const SkillPrototype& card = all.world.get<PrototypeFactory>().getSkillPrototype(name);
      const std::string text = card.getDesc(1);
      SCOPED_TRACE(name + ": " + text);
      const auto says = [&](std::string_view words) { return text.find(words) != text.npos; };
      const Outcome lucky = play(card, kind, hero, true), unlucky = play(card, kind, hero, false);
      // The first phrase found decides, so a text with two of them is judged by the earlier entry
      // of kHitCells. Upper and lower case matter.
      const auto told = std::ranges::find_if(kHitCells, [&](const auto& one) { return says(one.first); });
      EXPECT_EQ(lucky.hitCells, told == std::end(kHitCells) ? "2" : told->second);
      // Energy may depend on chance, so one of the two plays is enough. The check works both ways:
      // a card whose text has no light must bring no energy in either play.
      EXPECT_EQ(lucky.broughtEnergy || unlucky.broughtEnergy, says(" light"));
    }
  }
}

TEST(CardTexts, SayHowMuchPotentialBreaksAdd) {
  DevelopWorld all;
  ConfigReader& config = all.world.config();
  for (const std::string& id : notEmpty(config.getKeysOfTable("HeroBase"))) {
    const Value& hero = config.getRecordById("HeroBase", id);
    for (int place = 1; place <= 3; ++place) {
      const std::string name = hero["Skill"].at(static_cast<std::size_t>(place - 1)).text();
      const BattleSkillData card = all.world.get<PrototypeFactory>().getSkillPrototype(name).getBattleSkillData(1);
      // Plays the card on a new stage and returns the damage and the actor's rage, so two calls
      // differ only in their breaks.
      const auto use = [&](const std::vector<int>& potentialBreaks) {
        SkillStage stage;
        UnitData data = SkillStage::fighter(id);
        data.potentialBreaks = potentialBreaks;
        Unit& actor = stage.enterWith(card.proto, data, cardKind(place), 2, card.args);
        Unit& target = stage.enter(kBattleSideB, 2);
        stage.setLuck(false);
        stage.play(actor, target, cardKind(place));
        return std::pair{SkillStage::lost(target), actor.rage.points()};
      };
      const auto [damage, rage] = use({});
      const auto [more, moreRage] = use({1, 1, 1});
      std::string added;
      // If 1000 damage grows to 1150, 100 * (1.15 - 1) is rounded to 15, and the text must contain
      // "15% more damage".
      if (more > damage) added += numberText(std::round(100 * (more / damage - 1))) + "% more damage";
      if (moreRage > rage) added += numberText(moreRage - rage) + " Flair more";
      const std::string told = all.world.strings().get(config.getRecordById("Skill", name)["BreakDesc"].text());
      EXPECT_NE(told.find(added), told.npos) << name << ": " << told << " Not " << added;
    }
  }
}

/// The health that a hit costs when the attacker carries a soul with this skill. `health` is the target's share of
/// health.
double damageWithSoul(const BattleSkillData& soul, SkillKind kind, double attack, double health) {
  SkillStage stage;
  UnitData owner = SkillStage::fighter("H999");
  owner.values.atk = attack;
  owner.skills.push_back({.id = soul.id, .proto = soul.proto, .kind = SkillKind::Passive, .args = soul.args});
  const bool unique = kind == SkillKind::Unique;
  const Value plain = Value::map({{"dmgFactor", Value::list({1, 1, 0})}, {"reach", 0}});
  Unit& actor = stage.enterWith(unique ? "PLAIN_UNIQUE" : "PLAIN_CARD", owner, kind, 2, plain);
  Unit& target = stage.enter(kBattleSideB, 2);
  // A share of 0.3 leaves 30% of the health, so that bonuses against weakened enemies can show.
  target.health.hp *= health;
  stage.setLuck(false);
  // front() needs at least one hurt in the report, so the plain attack has to hit.
  return stage.play(actor, target, kind).report.hurts.front().eft;
}

TEST(CardTexts, SayHowMuchDamageASoulAdds) {
  DevelopWorld all;
  ConfigReader& config = all.world.config();
  for (const std::string& id : notEmpty(config.getKeysOfTable("HeroSoulLib"))) {
    const std::string skill = config.getRecordById("HeroSoulLib", id)["SoulSkill"].text();
    const SkillPrototype& soul = all.world.get<PrototypeFactory>().getSkillPrototype(skill);
    const std::string told = soul.getDesc(1);
    for (const SkillKind kind : {SkillKind::Card1, SkillKind::Unique})
      for (const double health : {1.0, 0.3}) {
        // The hit costs (attack + more) * share.
        const double weak = damageWithSoul(soul.getBattleSkillData(1), kind, 1000, health);
        // Two attacks give two points of a line whose slope is the share. A soul with 20% and 50
        // more gives 1260 and 2460, so share is 1200 / 1000 = 1.2, percent is 20, and more is 1260
        // / 1.2 - 1000 = 50.
        const double share = (damageWithSoul(soul.getBattleSkillData(1), kind, 2000, health) - weak) / 1000;
        const double percent = std::round(100 * (share - 1)), more = std::round(weak / share - 1000);
        // The space in front keeps 20% from being found inside 120%.
        if (percent > 0)
          EXPECT_NE(told.find(" " + numberText(percent) + "% "), told.npos) << told << " Not " << percent;
        if (more > 0) EXPECT_NE(told.find(" " + numberText(more) + " "), told.npos) << told << " Not " << more;
      }
  }
}

}  // namespace
}  // namespace qel
