#include <gtest/gtest.h>

#include <cstdlib>

#include "common/Digest.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Number.h"
#include "qel/battle/core/BuffSystem.h"
#include "skills/SkillStage.h"
#include "support/NotEmpty.h"
#include "support/SourceFolder.h"

// Fingerprints of all skill definitions: what each one does in the same few battles. They are stored in
// fingerprints/<file>.json, one line for each definition, so that no number changes unnoticed. After a change on
// purpose run
//
//     RENEW_FINGERPRINTS=1 test-skills --gtest_filter='Fingerprint*'
//
// and check the differences. A definition that does nothing in any of these battles needs conditions: see Conditions.

namespace qel {
namespace {

/// What a definition needs to do anything: "with" in its line. Most need nothing.
struct Conditions {
  // The hero who has the skill; "" for the one in the skill's name.
  std::string hero;
  // Heroes or tags of the other fighters on both sides.
  std::vector<std::string> friends, foes;
  // Tags of the hero who has the skill.
  std::vector<std::string> tags;
  // Tags of buffs that the hero, his friends and his enemies have.
  std::vector<std::string> worn, friendsWear, foesWear;
  std::string sect;
  // The share of health that all fighters have. By default half in some battles, and all of it in others.
  double health = 0;
  // How long the battle has lasted, in milliseconds.
  double time = 0;
  int star = 0;
  // Whether the hero has three plain cards, one of them on show.
  bool cards = false;
  // Arguments of the skill, as in its table. Each has another number, so that a skill can't read a wrong column
  // unnoticed.
  Value args;
  // Attributes of the hero.
  std::map<std::string, double> attributes;
  FIELDS(hero, friends, foes, tags, worn, friendsWear, foesWear, sect, health, time, star, cards, args, attributes)
};

/// The hero's id in a skill's name, such as "SK_H002_A1" or "Myth_M004_Passive1".
std::string heroOf(std::string_view name) {
  for (std::size_t at = 0; at + 4 <= name.size(); ++at)
    if (std::isupper(name[at]) && std::isdigit(name[at + 1]) && std::isdigit(name[at + 2]) &&
        std::isdigit(name[at + 3]) && (at == 0 || name[at - 1] == '_'))
      return std::string(name.substr(at, 4));
  return "H999";
}

/// One battle with one definition. Everything that happens is recorded as text.
class Fight {
 public:
  /// `number` is the number of the battle, from 0. The battles differ in luck, in health, in potential breaks, and in
  /// whether they are against the computer.
  Fight(const SkillDefinition* definition, const Conditions& with, const std::string& hero, int number)
      : _stage(number % 2 == 1), _number(number) {
    const bool hurt = number >= 2;
    UnitData actor = someone(hero, with.tags, hurt);
    actor.sect = with.sect.empty() ? "SECT2" : with.sect;
    actor.star = with.star ? with.star : 5;
    actor.rarity = hurt ? 15 : 12;
    if (hurt) actor.potentialBreaks = {1, 1, 1, 1, 1, 1, 1, 1};
    SkillData skill;
    if (definition) skill.id = skill.proto = definition->name;
    skill.kind = SkillKind::Unique;
    skill.level = definition && definition->form.levelZero ? 0 : 1;
    skill.args = with.args;
    if (definition) actor.skills.push_back(skill);
    for (int place = 1; with.cards && place <= 3; ++place)
      actor.skills.push_back({"SK_Plain_A" + std::to_string(place), "DO_NOTHING", cardKind(place), 1, 0, {}});
    if (number < 3)
      _stage.setLuck(number > 0);
    else
      // With medium luck a change in a chance shows best.
      _stage.battle.random.randomseed(7);
    if (with.time > 0) _stage.pass(with.time);

    const auto enter = [&](int side, std::initializer_list<int> cells, const std::vector<std::string>& who) {
      std::size_t next = 0;
      for (const int cell : cells) {
        const std::string name = next < who.size() ? who[next++] : "";
        _stage.enter(side, cell, someone(name.empty() ? "H998" : name, {}, hurt));
      }
    };
    enter(kBattleSideA, {1, 4, 5}, with.friends);
    enter(kBattleSideB, {2, 1, 3, 5}, with.foes);
    _actor = &_stage.enter(kBattleSideA, 2, actor);
    if (with.cards) _actor->cards.resize(1);
    for (const auto& [name, value] : with.attributes)
      if (AttributeNumber* number = _actor->attribute(name)) number->setBase(value);
    for (const auto& unit : _stage.battle.allUnits()) {
      // All fighters have different health, so that skills for the weakest have a clear target.
      const double share = (with.health > 0 ? with.health : hurt ? 0.45 : 1) - 0.01 * unit->cell();
      unit->health.hp = unit->health.maximum() * share;
      unit->rage.setPoints(300);
      const bool friendly = unit->side() == kBattleSideA;
      for (const std::string& tag : unit.get() == _actor ? with.worn : friendly ? with.friendsWear : with.foesWear)
        giveBuff(*unit, tag);
    }
    writeState("enter");
  }

  void play(const SkillDefinition& definition) {
    Unit& foe = *_stage.battle.findUnit("b2");
    for (const SkillAction& action : definition.actions) {
      if (action.schedule) {
        for (int i = 0; i < 20; ++i) _stage.pass(5000), writeState("later");
      } else if (action.trigger) {
        triggerSkills(*action.trigger);
      } else if (action.runs) {
        _actor->figureState = action.state;
        _stage.play(*_actor, foe, SkillKind::Unique, 3, false);
        writeState(action.name);
        _stage.pass(3000);
        writeState("after");
      } else {
        _stage.battle.skills().runEffect(definition.name, _actor->data().skills.front().args, *_actor);
        _stage.pass(3000);
        writeState(action.name);
      }
    }
    _stage.pass(40000);
    writeState("end");
  }

  /// How many events happened apart from running and posing.
  std::size_t events() const {
    static constexpr std::string_view kPoses[] = {record::BeginSkill::kName, record::EndSkill::kName,
                                                  record::AddRoles::kName, record::DelRoles::kName,
                                                  record::Perform::kName};
    std::size_t count = 0;
    for (const auto& unit : _stage.battle.allUnits())
      for (const RecordedEvent& event : unit->timeline->events)
        count += std::find(std::begin(kPoses), std::end(kPoses), event.name()) == std::end(kPoses);
    for (const BattlePlayer* player : _stage.battle.players())
      if (player->timeline) count += player->timeline->events.size();
    return count;
  }
  std::string text() const {
    std::string all = _states;
    for (const auto& unit : _stage.battle.allUnits())
      for (const RecordedEvent& event : unit->timeline->events)
        all.append(std::to_string(event.frame())).append(event.name()).append(writeJson(event.data())) += '\n';
    return all;
  }
  /// Triggers events that also happen without the skill, so that passive skills can react.
  void triggerSkills(Trigger trigger) {
    Unit& foe = *_stage.battle.findUnit("b2");
    Unit& fellow = *_stage.battle.findUnit("a1");
    static constexpr SkillKind kOfTrigger[] = {SkillKind::Regular, SkillKind::Debut, SkillKind::Unique,
                                               SkillKind::Card3};
    for (Unit* who : {_actor, &fellow, &foe}) {
      const std::vector<Unit*> units{who};
      Unit& other = who->side() == kBattleSideA ? foe : *_actor;
      SkillReport report;
      report.hurts = {{&other, 5000, true, true, _number == 3}};
      TriggerData data;
      data.actor = who;
      data.target = &other;
      data.player = &who->owner();
      data.units = &units;
      data.actcnt = 3;
      data.grade = ComboGrade::Perfect;
      const int kind = static_cast<int>(trigger) - static_cast<int>(Trigger::BeforeRegularSkill);
      data.kind = kind >= 0 ? kOfTrigger[kind / 2] : SkillKind::Regular;
      if (data.kind == SkillKind::Card3 && who == &foe) data.kind = SkillKind::Card1;
      if (kind >= 0 && kind % 2 == 1) data.report = &report;
      _stage.battle.skills().trigger(trigger, data);
      writeState("happened");
      _stage.pass(2000);
    }
    writeState("later");
  }

  /// Numbers that a reader can follow: the health left on each side, and how often each event and each change of an
  /// attribute came.
  void addSums(std::map<std::string, double>& sums) const {
    for (const auto& unit : _stage.battle.allUnits()) {
      sums[unit->side() == kBattleSideA ? "ownHealth" : "foesHealth"] += unit->health.hp;
      for (const RecordedEvent& event : unit->timeline->events) ++sums[std::string(event.name())];
    }
    for (const auto& [name, times] : _changes) sums[name] += times;
  }

 private:
  static UnitData someone(const std::string& who, const std::vector<std::string>& tags, bool hurt) {
    UnitData data = SkillStage::fighter(who);
    data.tags.insert(data.tags.end(), tags.begin(), tags.end());
    data.values.def = 200;
    data.values.critrate = hurt ? 0.9 : 0.2;
    data.values.effectrate = 0.5;
    data.values.effectstrg = hurt ? 0.3 : 0.1;
    data.rp = 300;
    return data;
  }
  void giveBuff(Unit& unit, const std::string& tag) {
    BuffConfig config;
    config.tags = {tag};
    BuffEffects effects;
    if (const auto status = statusOf(tag))
      effects.push_back(effect::statusEffect(*status));
    else
      effects.push_back(effect::statusEffect());
    _stage.battle.buffs().apply(unit, config, std::move(effects), nullptr);
  }
  /// Adds the fighters' attributes, because records only tell what is shown, not how much stronger a buff makes a
  /// fighter.
  void writeState(std::string_view moment) {
    _states.append(moment) += '\n';
    for (const auto& unit : _stage.battle.allUnits()) {
      FightValues values;
      unit->attributes.copyTo(values);
      // Only changed attributes are written, so that a new attribute changes no line.
      const Value now = writeFields(values);
      Value& known = _known[unit->id()];
      _states += unit->id();
      for (const auto& [name, value] : now.members())
        if (known.isMap() && !(known[name] == value))
          _states += std::string(name) + exactNumberText(value.number()),
              _changes[std::string(name)] += std::max(0.0, value.number() - known[name].number());
      known = now;
      for (const double number : {unit->health.hp, unit->health.maximum(), unit->health.shield(), unit->rage.points(),
                                  double(unit->health.extraLives()), unit->taunt.value()})
        _states += ' ' + exactNumberText(number);
      for (const Health::Revival& revival : unit->health.revivals)
        _states += " revives" + exactNumberText(revival.hp) + exactNumberText(revival.ratio);
      for (const auto& [name, number] : unit->customAttributes()) _states += name + exactNumberText(number.value());
      _states += '\n';
    }
    for (const BattlePlayer* player : _stage.battle.players()) _states += exactNumberText(player->energy()) + '\n';
  }

  std::map<std::string, Value> _known;
  std::map<std::string, double> _changes;
  SkillStage _stage;
  int _number;
  Unit* _actor = nullptr;
  std::string _states;
};

constexpr int kFights = 4;

/// What a definition did in its fights.
struct SkillPrint {
  // `line` is what the file stores: a hash of all that happened, and the `changes`, which a reader can follow.
  std::string line, changes;
  // False when everything went as without the skill.
  bool hasEffect = false;
};

SkillPrint fingerprint(const SkillDefinition& definition, const Conditions& with) {
  const std::string hero = with.hero.empty() ? heroOf(definition.name) : with.hero;
  std::string all;
  SkillPrint print;
  std::map<std::string, double> sums, without;
  for (int number = 0; number < kFights; ++number) {
    Fight fight(&definition, with, hero, number);
    const Fight idle(nullptr, with, hero, number);
    const std::size_t before = idle.events();
    idle.addSums(without);
    fight.play(definition);
    fight.addSums(sums);
    print.hasEffect |= fight.events() > before;
    all += fight.text();
  }
  for (const auto& [name, count] : sums)
    if (const double more = count - without[name]; std::abs(more) > 1e-9) {
      char text[80];
      std::snprintf(text, sizeof text, " %s %+.4g", name.c_str(), more);
      print.changes += text;
    }
  print.line = sha256(all).substr(0, 12) + print.changes;
  return print;
}

std::string pathOf(const std::string& file) {
  return std::string(QEL_SOURCE_FOLDER) + "/tests/skills/fingerprints/" + file + ".json";
}

TEST(Fingerprint, EverySkillDoesTheSameAsBefore) {
  const bool renew = std::getenv("RENEW_FINGERPRINTS");
  std::map<std::string, std::vector<const SkillDefinition*>> files;
  for (const auto& [name, definition] : SkillIndex::instance().all()) files[definition.file].push_back(&definition);
  for (const auto& [file, definitions] : notEmpty(files)) {
    SCOPED_TRACE(file);
    const Value known = parseJson(readFile(pathOf(file)).value_or("{}")).value;
    std::string lines;
    for (const SkillDefinition* definition : definitions) {
      const Value line = known[definition->name];
      const Value with = line["with"];
      const SkillPrint now = fingerprint(*definition, readFields<Conditions>(with));
      EXPECT_EQ(now.hasEffect, definition->name != "DO_NOTHING")
          << definition->name << " did nothing in any fight; give it conditions";
      if (!renew) EXPECT_EQ(now.line, line["did"].text()) << definition->name << " does something else now";
      lines += (lines.empty() ? "  \"" : ",\n  \"") + definition->name + "\": {\"did\": \"" + now.line + "\"";
      lines += (with.isNull() ? "" : ", \"with\": " + writeJson(with)) + "}";
    }
    if (renew) writeFile(pathOf(file), "{\n" + lines + "\n}\n");
  }
}

}  // namespace
}  // namespace qel
