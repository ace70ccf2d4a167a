/*
 * Checks a hero's skills on their way from the server's data to a battle and to the texts that
 * players read. The first tests send skills and potentials and look at the slots, the battle's
 * unit data and the added descriptions. The later ones go through the tables and compare texts, so
 * they also check the game's data. These count what they looked at, because a filter that lets
 * nothing through would otherwise pass.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <regex>
#include <set>

#include "DevelopWorld.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/skill/BattleEffectTexts.h"
#include "qel/gameplay/develop/model/skill/SkillList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {
namespace {

TEST(SkillList, TakesSkillsOnlyInSlotsThatItKnows) {
  DevelopWorld player;
  // Skill1 names a skill of another hero, which is ignored while its level is taken. Soul1 has no
  // skill of its own and takes the one that is sent; Soul2 names none and so stays empty.
  player.change(R"({"develop": {"heroes": {"H002": {"level": 20, "skills": {
      "Skill1": {"skillId": "SK_H007_A1", "level": 7, "lock": 2},
      "Soul1": {"skillId": "SK_H002_P2", "level": 3, "lock": 2},
      "Soul2": {"level": 3}, "Equip1": {"skillId": "SK_H002_P2"}, "nowhere": {"skillId": "SK_H002_P2"}}}}}})");
  const SkillList& skills = player.hero("H002").getSkillList();
  EXPECT_EQ(skills.getSkillBySlotId("Skill1")->getSkillId(), "SK_H002_A1") << "a slot keeps its skill";
  EXPECT_EQ(skills.getSkillBySlotId("Skill1")->getLevel(), 7);
  ASSERT_TRUE(skills.getSkillBySlotId("Soul1"));
  EXPECT_EQ(skills.getSkillBySlotId("Soul1")->getLevel(), 3);
  for (const char* slot : {"Soul2", "Equip1", "nowhere"}) EXPECT_FALSE(skills.getSkillBySlotId(slot)) << slot;
  EXPECT_EQ(skills.getStrengthenSkills().size(), 6u) << "nobody raises souls here";

  EXPECT_EQ(skills.getSkillBySlotId("Passive1")->getLevel(), 0) << "its star is missing";
  // Read before the change, so that only the four levels of Passive1 make the difference. The
  // second reading adds fractions, hence the small tolerance.
  const double factor = skills.getSkillFactor();
  player.change(R"({"develop": {"heroes": {"H002": {"skills": {"Passive1": {"level": 4, "lock": 2}}}}}})");
  EXPECT_EQ(skills.getSkillBySlotId("Passive1")->getLevel(), 4);
  EXPECT_NEAR(skills.getSkillFactor(), factor + 4 * testConfig().constant("BV_SKValue")["Passive1"].number(), 1e-9);
}

TEST(Skill, OfLevelZeroReachesABattleInItsSimplerForm) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 20, "skills": {
      "Skill1": {"level": 0, "lock": 2}, "Passive1": {"level": 0, "lock": 2}}}}}})");
  const UnitData fighter = BattleBuilder(player.world).fighter(fighterRecord(player.world, player.hero("H002"), "ALL"));
  std::vector<std::string> definitions;
  // Other kinds of skills are left out, so the list below has to match exactly and in order. Only
  // the first card has its "_ZERO" form; the two cards that the change doesn't name keep their
  // usual one.
  for (const SkillData& skill : fighter.skills)
    if (isCardSkill(skill.kind) || skill.kind == SkillKind::Passive) definitions.push_back(skill.proto);
  EXPECT_EQ(definitions,
            (std::vector<std::string>{"SK_H002_A1_ZERO", "SK_H002_A2", "SK_H002_A3", "EGGS_H002_PASSIVE"}));
}

TEST(Skill, ABrokenPotentialGivesItsHeroAFlagInBattleToo) {
  DevelopWorld player;
  // Builds the fighter anew each time, so it sees the latest data. It counts rather than searches,
  // so a flag given twice would fail too.
  const auto isBear = [&] {
    const std::vector<std::string> tags =
        BattleBuilder(player.world).fighter(fighterRecord(player.world, player.hero("H007"), "ALL")).tags;
    return std::ranges::count(tags, "BEAR");
  };
  // Without the potential there must be no flag, or the check after it would prove nothing.
  player.change(R"({"develop": {"heroes": {"H007": {"level": 70}}}})");
  EXPECT_EQ(isBear(), 0);
  player.change(R"({"develop": {"heroes": {"H007": {"potentials": {"6": {"open": 1, "lv": 8, "broken": 1}}}}}})");
  EXPECT_EQ(isBear(), 1);
}

TEST(Skill, TellsWhatItsBrokenPotentialAdds) {
  DevelopWorld player;
  // Takes the number as text, because it goes straight into the JSON. The potential stays broken
  // in both calls and only its cancelling differs.
  const auto breakThrough = [&](const char* cancelled) {
    player.change(std::string(R"({"develop": {"heroes": {"H002": {"level": 70, "potentials": {
        "1": {"open": 1, "lv": 8, "broken": 1, "cancelled": )") +
                  cancelled + "}}}}}}");
  };
  const auto told = [&](const char* slot) {
    return player.hero("H002").getSkillList().getSkillBySlotId(slot)->getPotentialDesc();
  };
  breakThrough("0");
  // This potential belongs to Skill1, so the other slots must stay silent. Once cancelled it adds
  // no text there either.
  EXPECT_NE(told("Skill1").find("10%"), std::string::npos) << told("Skill1");
  EXPECT_EQ(told("Skill2"), "");
  EXPECT_EQ(told("Unique"), "");
  breakThrough("1");
  EXPECT_EQ(told("Skill1"), "");
}

TEST(Skill, MentionsPotentialsOnceTheyAreUnlocked) {
  DevelopWorld player;
  const auto told = [&](int level) {
    // The same prototype is asked before and after the level changes, so its description can't be
    // one that was put together earlier and kept.
    player.change(R"({"level": )" + std::to_string(level) + "}");
    return player.world.get<PrototypeFactory>().getSkillPrototype("SK_H002_A1").getDesc(1);
  };
  EXPECT_EQ(told(49), "Strikes one enemy for 167% attack.");
  EXPECT_EQ(told(50),
            "Strikes one enemy for 167% attack. With the second Crease folded through: 40% more damage, and 25% "
            "chance: Stiff.");
}

TEST(Skill, HasAnotherDescriptionAtEachLevel) {
  DevelopWorld player;
  int found = 0;
  for (const auto& [id, skill] : testConfig().getDataTable("Skill").members()) {
    if (!testConfig().getDataTable("HeroBase").contains(skill["HeroId"].view()) || !skill["LevelUpDesc"].present())
      continue;
    const SkillPrototype& prototype = player.world.get<PrototypeFactory>().getSkillPrototype(std::string(id));
    // Compares 1 with 2, 2 with 3 and 30 with 31, so a text must still change at a high level.
    for (const int level : {1, 2, 30}) EXPECT_NE(prototype.getDesc(level), prototype.getDesc(level + 1)) << id;
    ++found;
  }
  EXPECT_GT(found, 20);
}

/// Battle effects are words with a capital letter inside a sentence. Tutorials explain rage and unique skills, and the
/// cards' texts some other words. All other effects need an explanation.
TEST(Skill, ExplainsEveryBattleEffectThatItsTextNames) {
  DevelopWorld player;
  // The character and space before the word rule out the start of a sentence: "chance: Stiff"
  // matches, while "attack. With" doesn't. The first lookahead skips words that are no effects,
  // such as Crease. The \b keeps the match from giving back letters to get around the second
  // lookahead.
  const std::regex effect("[a-z,:] (?!Flair|Showpiece|Encore|Smile|Crease|Guards)([A-Z][a-z]+)\\b(?! school)");
  // Hero names also have a capital letter inside a sentence, but they need no explanation.
  std::set<std::string> names;
  for (const auto& [id, hero] : testConfig().getDataTable("HeroBase").members())
    names.insert(testStrings().get(hero["Name"].text()));
  int found = 0;
  for (const auto& [id, skill] : testConfig().getDataTable("Skill").members()) {
    // The other skills belong to enemies.
    const bool ours = testConfig().getDataTable("HeroBase").contains(skill["HeroId"].view());
    if (!ours || (skill["Type"].text() != "SKILL" && skill["Type"].text() != "UNIQUE")) continue;
    // Needs a name of its own, since the iterator below points into this string and doesn't copy
    // it.
    const std::string desc = player.world.get<PrototypeFactory>().getSkillPrototype(id).getDesc(1);
    const std::string lines = explainBattleEffects(testStrings(), desc);
    for (std::sregex_iterator word(desc.begin(), desc.end(), effect), end; word != end; ++word) {
      std::string name = (*word)[1];
      if (names.contains(name)) continue;
      // The explanation uses the singular, so the last letter goes.
      if (name.ends_with("lights")) name.pop_back();
      // The colon makes sure that the effect has a line of its own and isn't just mentioned in the
      // explanation of another.
      EXPECT_NE(lines.find(name + ": "), std::string::npos) << desc;
      ++found;
    }
  }
  EXPECT_GT(found, 20);
}

}  // namespace
}  // namespace qel
