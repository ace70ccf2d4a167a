// Shows what a change of rules or skills does to battles: seeded fights between mixed teams of all heroes, the computer
// on both sides.
//
//   tool-balance [--fights 1000] [--strength 1.1] [--awakened 1] [--reserve 3] [--waves 1] [--passives 1] [--same 1]
//
// The second team is --strength times as strong, or awakened, or comes in several waves of other heroes. Both teams
// have six fighters on the field, as in nearly every mode, and --reserve more, who enter with their debut skills when
// there is room. Each fighter has --passives random passive skills. With --same both teams have the same heroes, which
// shows how much of an advantage side A has.
//
// Prints how long fights last, who wins, how often teams with each hero and with each passive skill win, what each
// skill contributes, and how much faster than real time battles are simulated.
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <map>

#include "battle/Teams.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSimulator.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

using namespace qel;

namespace {

constexpr int kLevel = 30;
// A level that the passive skills of all souls and masks can reach.
constexpr int kPassiveLevel = 6;

/// A hero with average attributes. Each type of hero has other factors for attack, defence, health and blocks.
UnitData fighter(World& world, const Value& hero, bool awakened) {
  struct Role {
    double atk, def, hp, block;
  };
  const std::string trait = hero["Type"].text();
  const Role role = trait == "TANK"  ? Role{0.82, 1.3, 1.2, 0.16}
                    : trait == "DPS" ? Role{1.2, 0.9, 0.95, 0.08}
                                     : Role{1, 1, 1, 0.08};
  UnitData unit;
  unit.proto = hero["HeroBase"].text();
  unit.trait = trait;
  unit.sect = hero["SectType"].text();
  unit.gender = hero["Sex"].asInt();
  unit.rarity = hero["Rarity"].asInt();
  for (const Value& tag : hero["Flags"].items()) unit.tags.push_back(tag.text());
  unit.level = kLevel;
  unit.values.atk = 1197 * role.atk;
  unit.values.def = 477 * role.def;
  unit.hpMax = 9573 * role.hp;
  unit.values.critrate = 0.2;
  unit.values.blockrate = role.block;
  unit.rp = 400;
  unit.rageRules = {{"injured", {0, 1000}}, {"afterSkill", {0, 100}}, {"killing", {150}}};

  const auto add = [&](const std::string& id, SkillKind kind) {
    const BattleSkillData data = SkillPrototype(world, id).getBattleSkillData(kLevel);
    unit.skills.push_back({id, data.proto, kind, kLevel, data.cost * 1000, data.args});
  };
  int place = 0;
  for (const Value& card : hero["Skill"].items()) add(card.text(), cardKind(++place));
  add(hero["UniqueSkill"].text() + (awakened ? "_Awaken" : ""), SkillKind::Unique);
  add(hero["NormalSkill"].text(), SkillKind::Regular);
  add(hero["DebutSkill"].text() + (awakened ? "_Awaken" : ""), SkillKind::Debut);
  return unit;
}

/// Draws two tanks for the front, four other heroes, and the reserve.
std::vector<UnitData> team(const std::vector<UnitData>& heroes, int reserve, GeneralRandom& random) {
  std::vector<UnitData> tanks, others, chosen;
  for (const UnitData& hero : heroes) (hero.trait == "TANK" ? tanks : others).push_back(hero);
  const auto draw = [&](std::vector<UnitData>& from) {
    const int place = random.random(static_cast<int>(from.size())) - 1;
    chosen.push_back(from[place]);
    from.erase(from.begin() + place);
  };
  draw(tanks);
  draw(tanks);
  for (int i = 0; i < 4 + reserve; ++i) draw(others);
  return chosen;
}

/// All passive skills, such as those of souls and masks. Skills that only change attributes do nothing in a battle.
std::vector<SkillData> allPassives(World& world) {
  std::vector<SkillData> passives;
  for (const std::string& id : world.config().getKeysOfTable("Skill")) {
    const Value& record = world.config().getRecordById("Skill", id);
    if (record["Type"].view() != "PASSIVE" || record["Actions"].view() == "DO_NOTHING") continue;
    const BattleSkillData data = SkillPrototype(world, id).getBattleSkillData(kPassiveLevel);
    passives.push_back({id, data.proto, SkillKind::Passive, kPassiveLevel, 0, data.args});
  }
  return passives;
}

/// Gives each hero `count` random passive skills, each a different one.
void givePassives(std::vector<UnitData>& team, const std::vector<SkillData>& passives, int count,
                  GeneralRandom& random) {
  for (UnitData& hero : team) {
    std::vector<SkillData> left = passives;
    for (int i = 0; i < count && !left.empty(); ++i) {
      const int place = random.random(static_cast<int>(left.size())) - 1;
      hero.skills.push_back(left[place]);
      left.erase(left.begin() + place);
    }
  }
}

/// One of the two teams: `reserve` is the number of heroes who wait outside the field.
struct Side {
  const char* name;
  double strength = 1;
  int reserve = 0;
};

/// The last heroes of each team wait in reserve.
PlayerSetup player(const Side& side, const std::vector<std::vector<UnitData>>& teams) {
  PlayerSetup player;
  player.id = side.name;
  player.ai = computer();
  player.ai.rules[0].energy = 7000;
  int count = 0;
  for (const std::vector<UnitData>& team : teams) {
    WaveData wave;
    const int front = static_cast<int>(team.size()) - side.reserve;
    for (int place = 1; UnitData unit : team) {
      unit.id = side.name + std::to_string(++count);
      unit.values.atk *= side.strength;
      unit.values.def *= side.strength;
      unit.hpMax *= side.strength;
      if (place <= front)
        wave.formation.push_back({{place}, std::move(unit)});
      else
        player.substitutes.push_back(std::move(unit));
      ++place;
    }
    player.waves.push_back(std::move(wave));
  }
  return player;
}

/// How many fights there were, and how many of them were won.
struct Tally {
  int fights = 0, wins = 0;
  void add(bool won) { ++fights, wins += won; }
};
struct SkillUse {
  int times = 0;
  double damage = 0;
};

/// Counts how often each skill was used, and the damage that it did.
void countSkills(const BattleRecorder& records, std::map<std::string, SkillUse>& uses) {
  std::map<RunId, std::string> names;
  for (const Timeline& line : records.timelines())
    for (const RecordedEvent& event : line.events)
      if (const auto* begun = event.as<record::BeginSkill>()) ++uses[names[begun->act] = begun->skill].times;
  for (const Timeline& line : records.timelines())
    for (const RecordedEvent& event : line.events)
      if (const auto* hurt = event.as<record::Hurt>())
        if (const auto name = names.find(hurt->act); name != names.end()) uses[name->second].damage += hurt->eft;
}

}  // namespace

int main(int argc, char** argv) {
  int fights = 1000;
  double strength = 1;
  int reserve = 0, waves = 1, passives = 0;
  bool awakened = false, same = false;
  for (int i = 1; i + 1 < argc; i += 2) {
    if (!std::strcmp(argv[i], "--fights")) fights = std::atoi(argv[i + 1]);
    if (!std::strcmp(argv[i], "--strength")) strength = std::atof(argv[i + 1]);
    if (!std::strcmp(argv[i], "--reserve")) reserve = std::clamp(std::atoi(argv[i + 1]), 0, 5);
    if (!std::strcmp(argv[i], "--waves")) waves = std::max(std::atoi(argv[i + 1]), 1);
    if (!std::strcmp(argv[i], "--passives")) passives = std::max(std::atoi(argv[i + 1]), 0);
    if (!std::strcmp(argv[i], "--awakened")) awakened = std::atoi(argv[i + 1]) != 0;
    if (!std::strcmp(argv[i], "--same")) same = std::atoi(argv[i + 1]) != 0;
  }

  ManualClock clock;
  GeneralRandom random(1);
  ConfigReader config;
  const Strings strings;
  World world(clock, random, config, strings);
  std::vector<UnitData> heroes, strongHeroes;
  for (const std::string& id : config.getKeysOfTable("RTPKHeroBase")) {
    heroes.push_back(fighter(world, config.getRecordById("RTPKHeroBase", id), false));
    strongHeroes.push_back(fighter(world, config.getRecordById("RTPKHeroBase", id), awakened));
  }

  const std::vector<SkillData> known = allPassives(world);
  std::map<std::string, Tally> byHero, byPassive;
  std::map<std::string, SkillUse> bySkill;
  std::vector<double> seconds;
  int strongWins = 0, firstWins = 0;
  double took = 0;
  for (int i = 0; i < fights; ++i) {
    std::vector<std::vector<UnitData>> weak(1, team(heroes, reserve, random)), strong;
    for (int wave = 0; wave < waves; ++wave) strong.push_back(team(strongHeroes, reserve, random));
    for (std::vector<UnitData>& side : weak) givePassives(side, known, passives, random);
    for (std::vector<UnitData>& side : strong) givePassives(side, known, passives, random);
    if (same) strong = weak;
    const bool swapped = i % 2 != 0;
    BattleSetup setup;
    setup.playerA = player({"a", swapped ? strength : 1, reserve}, swapped ? strong : weak);
    setup.playerB = player({"b", swapped ? 1 : strength, reserve}, swapped ? weak : strong);
    const std::clock_t start = std::clock();
    BattleSimulator battle(setup, {i, i});
    battle.run();
    took += static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    const std::vector<std::string> winners = battle.winners();
    const bool aWins = !winners.empty() && winners.front() == "a";
    firstWins += aWins;
    strongWins += aWins == swapped;
    seconds.push_back(battle.frame() / 30.0);
    const auto count = [&](const std::vector<UnitData>& heroes, bool won) {
      for (const UnitData& hero : heroes) {
        byHero[hero.proto].add(won);
        for (const SkillData& skill : hero.skills)
          if (skill.kind == SkillKind::Passive) byPassive[skill.id].add(won);
      }
    };
    count(weak[0], aWins != swapped);
    count(strong[0], aWins == swapped);
    countSkills(battle.records(), bySkill);
  }

  std::ranges::sort(seconds);
  double sum = 0;
  for (const double one : seconds) sum += one;
  std::printf(
      "%d fights of %.0f s (middle 80%%: %.0f to %.0f). The second team, strength %g, wins %.1f%%, side A %.1f%%. "
      "Reckoned %.0f times faster than it plays.\n\n",
      fights, sum / fights, seconds[fights / 10], seconds[fights - 1 - fights / 10], strength,
      100.0 * strongWins / fights, 100.0 * firstWins / fights, sum / took);
  for (const auto* tallies : {&byHero, &byPassive})
    for (const auto& [name, tally] : *tallies)
      std::printf("%s wins %5.1f%% of %d\n", name.c_str(), 100.0 * tally.wins / tally.fights, tally.fights);
  std::printf("\n%-26s %9s %12s\n", "skill", "a fight", "damage each");
  for (const auto& [skill, use] : bySkill)
    std::printf("%-26s %9.2f %12.0f\n", skill.c_str(), static_cast<double>(use.times) / fights, use.damage / use.times);
}
