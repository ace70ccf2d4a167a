#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "common/Log.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {
namespace {

/// Fields that name rows of another table, alone, in a list, or as the keys of a map. "*" stands for every table.
struct Reference {
  const char* table;
  const char* field;
  const char* target;
};
constexpr Reference kReferences[] = {
    {"*", "ItemId", "Item"},
    {"*", "BattleModel", "BattleModel"},
    {"HeroRelation", "HeroId", "HeroBase"},
    {"HeroPotential", "HeroId", "HeroBase"},
    {"HeritageHeroLib", "HeroId", "HeroBase"},
    {"*", "AttrEffect", "SkillAttrEffect"},
    {"*", "SpecialEffect", "SkillSpecialEffect"},
    {"*", "SoulSkill", "Skill"},
    {"*", "HeroList", "HeroBase"},
    {"HeroBase", "NormalSkill", "Skill"},
    {"HeroBase", "UniqueSkill", "Skill"},
    {"HeroBase", "DebutSkill", "Skill"},
    {"HeroBase", "Skill", "Skill"},
    {"HeroBase", "PassiveSkill", "Skill"},
    {"HeroBase", "StarSkill", "HeroStarSkill"},
    {"HeroBase", "Soul", "HeroSoulSlot"},
    {"HeroBase", "RelationList", "HeroRelation"},
    {"HeroBase", "InnerAttr", "HeroInnerAttr"},
    {"HeroStarSkill", "StarSkill", "Skill"},
    {"HeroSoulSlot", "FixedSoul", "HeroSoulLib"},
    {"HeroSoulRecommend", "HeroSoul", "HeroSoulLib"},
    {"HeroRelation", "Effect", "SkillSpecialEffect"},
    {"HeroInnerAttr", "Effect", "SkillAttrEffect"},
    {"HeroPotential", "LevelUpSkill", "Skill"},
    {"HeroPotential", "BreakSkill", "Skill"},
    {"HeroEquipBase", "EquiplQualityId", "HeroEquipQuality"},
    {"HeroEquipBase", "Relation", "HeroRelation"},
    {"HeroEquipBase", "HeroEquipRefineId", "HeroEquipRefine"},
    {"HeroEquipQuality", "NextQuality", "HeroEquipQuality"},
    {"HeritageHall", "SkillId", "Skill"},
    {"HeritageHall", "HeritageArray", "HeritageHeroLib"},
    {"HeritageHeroLib", "Skillid", "Skill"},
    {"HeritageHeroLib", "Group", "HeritageHeroGroup"},
    {"SectMain", "Posture", "SectPosture"},
    {"SectPosture", "Skill", "Skill"},
    {"SectPosture", "LevelData", "SectPostureLevel"},
    {"SectCatalog", "Attr", "SkillAttrEffect"},
    {"SignetPiece", "SPieceAttr", "SkillAttrEffect"},
    {"SignetMain", "ResonanceAttr", "SkillAttrEffect"},
    {"Item", "Reward", "Reward"},
};

/// Fields that hold text keys in every table.
constexpr const char* kTexts[] = {
    "Name",          "Desc",       "FunctionDesc",       "EffectDesc",    "RoleDesc",      "ShortDesc",
    "HeroSource",    "HallName",   "HallDesc",           "EquipName",     "SpecialWord",   "RebornBubble",
    "GroupName",     "StageName",  "SignetDesc",         "ResonanceName", "ResonanceDesc", "ButtomName",
    "ConditionDesc", "UnlockDesc", "UnlockConditionDesc"};

class TableCheck {
 public:
  void run() {
    for (const std::string& table : _config.tables()) {
      if (table == "WordFilter" || table.ends_with("Robot")) continue;  // their names are words, not keys
      for (const std::string& id : _config.getKeysOfTable(table)) {
        _where = table + " " + id;
        const Value& row = _config.getRecordById(table, id);
        for (const Reference& reference : kReferences)
          if (table == reference.table || std::string_view(reference.table) == "*")
            eachText(row[reference.field],
                     [&](const std::string& named) { expectRow(reference.target, named, reference.field); });
        for (const char* field : kTexts)
          eachText(row[field], [&](const std::string& key) {
            if (!_strings.find(key)) report(std::string(field) + ": no text for " + key);
          });
        goods(row);
      }
    }
  }
  const std::set<std::string>& reports() const { return _reports; }

 private:
  template <class F>
  static void eachText(const Value& value, F visit) {
    if (value.isText() && !value.view().empty()) visit(value.text());
    for (const Value& item : value.items())
      if (item.isText()) eachText(item, visit);
  }
  /// Costs and rewards, however deep they stand: {id | item | code, amount}.
  void goods(const Value& value) {
    if (value.isMap() && value.has("amount"))
      for (const char* key : {"id", "item", "code"})
        if (const std::string id = value[key].text(); id.starts_with("IM_") || id.starts_with("IR_"))
          expectRow("Item", id, key);
    for (const auto& [key, member] : value.members()) goods(member);
    for (const Value& item : value.items()) goods(item);
  }
  void expectRow(const char* table, const std::string& id, const char* field) {
    if (_config.getRecordById(table, id).isNull()) report(std::string(field) + ": no " + table + " " + id);
  }
  void report(const std::string& what) { _reports.insert(_where + ": " + what); }

  ConfigReader _config;
  Strings _strings;
  std::string _where;
  std::set<std::string> _reports;
};

TEST(Tables, NameOnlyWhatExists) {
  std::vector<std::string> errors;  // rows that stand twice
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Error) errors.emplace_back(line);
  });
  TableCheck check;
  check.run();
  Log::setSink({});
  for (const std::string& error : errors) ADD_FAILURE() << error;
  for (const std::string& report : check.reports()) ADD_FAILURE() << report;
}

}  // namespace
}  // namespace qel
