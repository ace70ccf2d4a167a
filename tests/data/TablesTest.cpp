/*
 * Checks the game tables against each other, against the text keys and against the skills in
 * SkillIndex. TableCheck makes two passes: the first counts the fields of each table and gathers
 * names and given items, the second follows kReferences, text keys and goods through the rows. Its
 * findings are lines in a set, which the test NameOnlyWhatExists turns into failures together with
 * errors from the log. The other tests each make a ConfigReader of their own and look at a single
 * rule, such as the skills behind a figure state.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "common/Log.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/battle/core/skill/SkillIndex.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

/// Fields that name rows of another table, alone or in a list; a dot leads into maps. "*" stands for every table.
struct Reference {
  const char* table;
  // Lists on the way are no steps of the path: "enemies.id" reaches the id of each map in the list
  // enemies.
  const char* field;
  const char* target;
};
// Entries may overlap, as "*" and "HeroBase" do for NormalSkill. Both then report the same line,
// which the set of reports keeps once. An entry that finds no text in any row is itself reported,
// so remove it when its field goes.
constexpr Reference kReferences[] = {
    {"*", "ItemId", "Item"},
    {"*", "BattleModel", "BattleModel"},
    {"HeroRelation", "HeroId", "HeroBase"},
    {"StagePoint", "LoadingBorad", "Loading"},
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
    {"Activity", "ActivityConfig.drawCardId", "DrawPool"},
    {"Activity", "ActivityConfig.activityTimeLimit", "ActivityTimeLimit"},
    {"HeroBox", "DrawPool", "DrawPool"},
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
    {"HeroBase", "HaloSkill", "Skill"},
    {"HeroBase", "CardFrame", "HeroCardFrame"},
    {"SectPosture", "PrePosture", "SectPosture"},
    {"SectPosture", "SpSkill.attr", "Skill"},
    {"SkillSpecialEffect", "Parameter.after", "Skill"},
    {"SkillSpecialEffect", "Parameter.before", "Skill"},
    {"SkillSpecialEffect", "Parameter.attrEffect", "SkillAttrEffect"},
    {"Item", "Reward", "Reward"},
    {"Item", "TargetId.hero", "HeroBase"},
    {"Item", "TargetId.equip", "HeroEquipBase"},
    {"Item", "TargetId.soul", "HeroSoulLib"},
    {"DrawPool", "Coupon", "Item"},
    {"DrawPool", "First", "HeroBase"},
    {"DrawPool", "Unlock", "UnlockSystem"},
    {"ActivityTask", "Unlock", "UnlockSystem"},
    {"ShopGoods", "Unlock", "UnlockSystem"},
    {"ActivityMedalTask", "Unlock", "UnlockSystem"},
    {"MysteryShop", "Slots.Unlock", "UnlockSystem"},
    {"PlayerHead", "model", "BattleModel"},
    {"PlayerHead", "UnlockCondition.HEROID", "HeroBase"},
    {"*", "Condition.STAGE", "StagePoint"},
    {"*", "UnlockCondition.STAGE", "StagePoint"},
    {"StageMap", "SubPoint", "StagePoint"},
    {"CrossArenaRank", "OnceReward", "Reward"},
    {"CrossArenaRank", "DailyRankReward", "RankReward"},
    {"CrossArenaRank", "SeasonRankReward", "RankReward"},
    {"CrossArenaRank", "BestPlayerReward", "RankReward"},
    {"RankReward", "Reward", "Reward"},
    {"StageMap", "StageHidePoint", "StagePoint"},
    {"StageMap", "StageGamePoint", "StagePoint"},
    {"StagePoint", "PointGameConfig.starCondition.reward", "Reward"},
    {"StageMap", "StarBox.reward", "Reward"},
    {"StagePoint", "Map", "StageMap"},
    {"StagePoint", "OpenPoint", "StagePoint"},
    {"StagePoint", "NextPoint", "StagePoint"},
    {"StagePoint", "ShowItem", "Reward"},
    {"StagePoint", "FirstKillReward", "Reward"},
    {"StagePoint", "Element.reward", "Reward"},
    {"StagePoint", "MainShowItem", "Item"},
    {"StagePoint", "Background", "Background"},
    {"StagePoint", "StageBattleConfig", "BattleConfig"},
    {"StagePoint", "StageArmy", "StageArmy"},
    {"StagePoint", "AiRules", "AI"},
    {"StagePoint", "PlayerAiRules", "AI"},
    {"StageArmy", "enemies.id", "StageEnemy"},
    {"StageEnemy", "NormalSkill", "Skill"},
    {"StageEnemy", "UniqueSkill", "Skill"},
    {"StageEnemy", "Skill", "Skill"},
    {"ArtifactMain", "ArtiSoul", "ArtifactSoul"},
    {"ArtifactMain", "RarityChange", "Skill"},
    {"ArtifactMain", "ResearchLog", "ArtifactLog"},
    {"ArtifactPoint", "Skill", "Skill"},
    {"ArtifactPoint", "PrePoint", "ArtifactPoint"},
    {"ArtifactPemiroa", "Skill", "Skill"},
    {"ArtifactSoul", "Skill", "Skill"},
    {"ArtifactAction", "TalentMap", "ArtifactPoint"},
    {"*", "Reward", "Reward"},
    {"*", "Background", "Background"},
    {"Background", "BackgroundMusic", "Sound"},
    {"ViewMusic", "Music", "Sound"},
    {"StagePoint", "StoryLink.music", "Sound"},
    {"CollectMemory", "BGMusic", "Sound"},
    {"*", "StageBattleConfig", "BattleConfig"},
    {"*", "BattleMatrix", "BattleMatrix"},
    {"*", "AiRules", "AI"},
    {"*", "PlayerAiRules", "AI"},
    {"*", "NormalSkill", "Skill"},
    {"*", "UniqueSkill", "Skill"},
    {"MythMap", "Points", "MythPoint"},
    {"MythMap", "DPTask", "MythDPTask"},
    {"MythMap", "Chief", "MythEnemy"},
    {"MythPoint", "Room", "MythFloor"},
    {"MythPoint", "Boss", "MythMapElement"},
    {"MythPoint", "FirstReward", "Reward"},
    {"MythFloor", "SweepReward", "Reward"},
    {"MythFloor", "SweepGrowPoint", "Reward"},
    {"MythFloor", "DPTaskSchedule.id", "MythDPTask"},
    {"MythStage", "StageArmy", "MythArmy"},
    {"MythEnemy", "Skill", "Skill"},
    {"MythGrow", "UnlockCondition.id", "MythGrow"},
    {"MythMapElement", "StateEffect.panel", "MythMapEvent"},
    {"MythMapElement", "StateEffect.normal.panel", "MythMapEvent"},
    {"MythMapElement", "StateEffect.reward", "Reward"},
    {"MythMapElement", "StateEffect.rewards", "Reward"},
    {"MythMapElement", "StateEffect.heroes", "MythEnemy"},
    {"MythMapElement", "StateEffect.stages", "MythArmy"},
    {"MythMapElement", "StateEffect.item", "MythItem"},
    {"MythMapEvent", "Next", "MythMapEvent"},
    {"MythMapEvent", "Factor.reward", "Reward"},
    {"MythMapEvent", "Factor.item", "MythItem"},
    {"MythMapElement", "DeadEffect.id", "MythMapElement"},
    {"InfiniteTowerPoint", "Boss", "MythMapElement"},
    {"InfiniteTowerPoint", "StageMatrix", "BattleMatrix"},
    {"InfiniteTowerEnemy", "Skill", "Skill"},
    {"InfinitiTowerStage", "StageArmy", "MythArmy"},
    {"AutoChessGame", "BossID", "AutoChessLib"},
    {"AutoChessLib", "HeroId", "HeroBase"},
    {"AutoChessLib", "ChessData", "SkillAttrEffect"},
    {"AutoChessLib", "ExtraAttr", "SkillSpecialEffect"},
    {"ClubStagePoint", "NextPoint", "ClubStagePoint"},
    {"ClubStagePoint", "StageArmy", "StageArmy"},
    {"ClubStagePoint", "FirstReward", "Reward"},
    {"ClubStagePoint", "NormalReward", "Reward"},
    {"ClubStagePoint", "ProgressReward", "Reward"},
    {"ClubTechnology", "TechPoint", "ClubTechnologyPoint"},
    {"ClubArenaSeason", "Themes", "ClubArenaTheme"},
    {"ClubArenaSeason", "SeasonRankReward", "RankReward"},
    {"ClubArenaSeason", "ThemeRankReward", "RankReward"},
    {"ClubArenaSeason", "StageTimeReward.reward", "Reward"},
    {"GBCSeason", "MapConfig", "GBCMap"},
    {"GBCSeason", "PlayerHonourRank", "RankReward"},
    {"GBCMap", "PhaseConfig", "GBCPhase"},
    {"GBCMap", "BaseConfig", "GBCTechBase"},
    {"GBCMap", "TechConfig", "GBCTechMain"},
    {"GBCMap", "GroupRank", "RankReward"},
    {"GBCPhase", "GroupPhaseScore", "RankReward"},
    {"GBCTechBase", "Effect", "GBCTechEffect"},
    {"GBCTechMain", "Effect", "GBCTechEffect"},
    {"GBCTechMain", "NextTech", "GBCTechMain"},
    {"RTPKGrade", "SeasonReward", "Reward"},
    {"RTPKGrade", "Hand.AiRules", "AI"},
    {"RTPKRule", "BattleConfig", "BattleConfig"},
    {"ClubGame", "ScoreReward.reward", "Reward"},
    {"Activity", "ActivityConfig.ScoreReward.reward", "Reward"},
    {"Activity", "ActivityConfig.ScoreReward.single", "Reward"},
    {"Activity", "ActivityConfig.starCondition.reward", "Reward"},
    {"MiniPlanePoint", "Waves.enemy", "MiniPlaneEnemy"},
    {"BreakoutPoint", "Acts.waves.foes.id", "MiniBreakEnemy"},
    {"MiniProposeBattle", "EnemyWave", "MiniProposeBattle"},
    {"Activity", "ActivityConfig.ranks.reward", "Reward"},
    {"Activity", "ActivityConfig.rewards.reward", "Reward"},
    {"ActivityMedal", "Level", "ActivityMedalLevel"},
    {"ActivityMedal", "DailyTask.id", "ActivityMedalTask"},
    {"ActivityMedal", "WeekTask.id", "ActivityMedalTask"},
    {"ActivityMedalLevel", "MasterReward", "Reward"},
    {"MonthlySign", "dailyReward", "Reward"},
    {"MazePack", "Pay", "Pay"},
    {"ActivityTaskCharge", "PayId", "Pay"},
    {"TimeLimitPurchasePack", "Pay", "Pay"},
};

/// Fields that hold text keys in every table.
constexpr const char* kTexts[] = {
    "Name",       "Desc",          "FunctionDesc",  "EffectDesc",  "RoleDesc",      "ShortDesc",  "HeroSource",
    "HallName",   "HallDesc",      "EquipName",     "SpecialWord", "RebornBubble",  "GroupName",  "StageName",
    "SignetDesc", "ResonanceName", "ResonanceDesc", "ButtomName",  "ConditionDesc", "UnlockDesc", "UnlockConditionDesc",
    "LongDesc",   "BreakDesc"};

/// Optional fields. Every other field must stand in all rows of its table, so that a misspelt one is noticed.
const std::map<std::string, std::set<std::string>> kOptional = {
    {"ActivityMedalTask", {"Unlock"}},
    {"ActivityTask", {"Unlock"}},
    {"BattleConfig", {"Environments", "FightersCapacity", "RefreshChances"}},
    {"StageEventPoint", {"Duration", "EventType"}},
    {"DrawPool",
     {"Guarantee", "FreeReset", "MemberFreeReset", "First", "DailyFree", "DailyMost", "Unlock", "OfActivity"}},
    {"Guide", {"Needs"}},
    {"HeroBase", {"CardFrame"}},
    {"HeroReborn", {"Limit"}},
    {"HeroSoulLib", {"LimitFlags", "Currency", "Item1", "Item2", "Item3", "Item4"}},
    {"InfiniteTowerPoint", {"Restrain"}},
    {"Item", {"TargetId", "Exp", "Sign", "Reward", "RedPocketConfig", "SpentAt"}},
    {"MythEnemy", {"UniqueAwakenSkill"}},
    {"MythMapElement", {"DeadEffect"}},
    {"MythMapEvent", {"Next"}},
    {"MythStage", {"Skills"}},
    {"ShareConfig", {"Style", "Condition"}},
    {"ShopGoods", {"Unlock"}},
    {"Skill",
     {"EnterancePicName", "AttrEffect", "SpecialEffect", "Quality", "HeritageTag", "Anima", "HitEffect", "Sign", "Cost",
      "Args", "LevelUpDesc", "UniqueSkill", "BreakDesc"}},
    {"StageEnemy", {"UniqueLevel", "FigureState"}},
    {"StageHardRule", {"Skill"}},
    {"StageMap", {"StageGamePoint"}},
    {"StagePoint", {"BattleMatrix", "NewBeeTips", "Element", "OpenEvent", "MapPlace", "PointGameConfig"}},
    {"UnlockSystem", {"UnlockOrder", "Link"}},
};

/// Tables whose rows are found only through other rows. A row that no other names is useless, or its name is misspelt
/// elsewhere.
constexpr const char* kNamedByOthers[] = {"HeritageHeroGroup", "HeroEquipQuality",   "HeroEquipRefine", "HeroInnerAttr",
                                          "HeroRelation",      "HeroSoulSlot",       "HeroStarSkill",   "Reward",
                                          "SectPostureLevel",  "SkillSpecialEffect", "StageArmy",       "StageEnemy"};

/// Items that no table gives, by the beginning of their ids. All other items must be available somewhere.
constexpr const char* kGivenByRules[] = {
    // The best materials for equipment. Players pay Prisms instead.
    "IM_QS5",
    "IM_QS6",
    "IM_EquipUp5",
    "IM_EquipUp6",
    // A soul that the player already has is given as pieces.
    "IM_FSoul",
    "IR_",
};

// Call run once and read reports afterwards. The sets of names and items grow during the first
// pass, and the checks that ask them are right only when all tables have been through it.
class TableCheck {
 public:
  void run() {
    // The first pass takes in all tables, also those that the second one skips, because a row or
    // an item may be named from anywhere.
    for (const std::string& table : _config.tables()) {
      checkFields(table);
      // The row's own Id is left out. Otherwise each row would name itself and checkNames could
      // never find one that nobody uses.
      for (const std::string& id : _config.getKeysOfTable(table))
        for (const auto& [field, value] : _config.getRecordById(table, id).members())
          if (field != "Id") collect(value);
    }
    // These two need the complete sets from the loop above. Run earlier, they would report rows
    // and items whose names come in a later table.
    checkNames();
    checkSources();
    // Holds addresses of elements of kReferences, so both loops over that array must go by
    // reference; a copy would have another address and look unused.
    std::set<const Reference*> used;
    for (const std::string& table : _config.tables()) {
      // The ids of these tables are words and not keys.
      if (table == "WordFilter" || table.ends_with("Robot")) continue;
      for (const std::string& id : _config.getKeysOfTable(table)) {
        // Each report begins with this, so it must be set before any check of the row.
        _where = table + " " + id;
        const Value& row = _config.getRecordById(table, id);
        for (const Reference& reference : kReferences)
          if (table == reference.table || std::string_view(reference.table) == "*")
            eachText(row, reference.field, [&](const std::string& named) {
              // Marked before the target is looked up. A field with a wrong id is thus reported
              // for the missing row only, and not also as a reference that names nothing.
              used.insert(&reference);
              expectRow(reference.target, named, reference.field);
            });
        // A skill without numbers needs no row.
        eachText(row, "PassiveSkill", [&](const std::string& named) {
          // Either place will do: a row in Skill or a definition in SkillIndex. Only a name
          // unknown to both is reported, which is why PassiveSkill has no entry for all tables in
          // kReferences.
          if (_config.getRecordById("Skill", named).isNull() && !SkillIndex::instance().find(named))
            report("PassiveSkill: no skill " + named);
        });
        for (const char* field : kTexts)
          eachText(row, field, [&](const std::string& key) {
            // Rows without the field, or with an empty text in it, never get here, because
            // eachText passes over them.
            if (!_strings.find(key)) report(std::string(field) + ": no text for " + key);
          });
        // Starts at the whole row, since costs and rewards may stand in any field and need no
        // entry in kReferences.
        checkGoods(row);
      }
    }
    // A misspelt table or path would otherwise check nothing and still pass. The report has no row
    // to tell, so it begins with the table of the reference, for example "Item: TargetId.hero
    // names nothing in any row".
    for (const Reference& reference : kReferences) {
      _where = reference.table;
      if (!used.contains(&reference)) report(std::string(reference.field) + " names nothing in any row");
    }
  }
  const std::set<std::string>& reports() const { return _reports; }

 private:
  // Counts for each field the rows that have it, and reports those that stand in some rows but not
  // in all, unless kOptional lists them. If one row of ten has "Nmae" for "Name", two reports
  // follow: "Nmae stands in 1 of 10 rows" and "Name stands in 9 of 10 rows".
  void checkFields(const std::string& table) {
    const std::vector<std::string>& ids = _config.getKeysOfTable(table);
    // From a field to the ids of the rows that have it, in the order of the table.
    std::map<std::string, std::vector<std::string>> rowsWith;
    for (const std::string& id : ids)
      for (const auto& [field, value] : _config.getRecordById(table, id).members())
        rowsWith[std::string(field)].push_back(id);
    const auto optional = kOptional.find(table);
    for (const auto& [field, rows] : rowsWith) {
      // Names the first row that has the field. For a field misspelt in one row this is the very
      // row to mend; for a field that is left out somewhere it is only an example.
      _where = table + " " + rows.front();
      if (rows.size() < ids.size() && (optional == kOptional.end() || !optional->second.contains(field)))
        report(field + " stands in " + std::to_string(rows.size()) + " of " + std::to_string(ids.size()) + " rows");
    }
  }
  /// Collects the names in a value, and the items that it gives: rewards have "code" where costs have "id".
  void collect(const Value& value) {
    // Takes any text, whether it is an id or not. Surplus names do no harm here, they can only
    // hide a row that nobody uses.
    if (value.isText()) _named.insert(value.text());
    if (value.has("code")) _given.insert(value["code"].text());
    for (const auto& [key, member] : value.members()) {
      // Keys count as names too, because maps may have ids as their keys.
      _named.emplace(key);
      collect(member);
    }
    for (const Value& item : value.items()) collect(item);
  }
  // Asks only whether the whole id appeared as a text or a key somewhere in the tables. It doesn't
  // matter which field that was, so a name can count here without an entry in kReferences.
  void checkNames() {
    for (const char* table : kNamedByOthers)
      for (const std::string& id : _config.getKeysOfTable(table)) {
        _where = std::string(table) + " " + id;
        if (!_named.contains(id)) report("no row names it");
      }
  }
  /// Whether players can get the item. Recruiting gives hero pieces and equipment pieces by their kind, and some items
  /// are bought or made from others.
  bool canBeHad(const std::string& id, const Value& item) {
    // The conditions below are alternatives, and one is enough: the item is given somewhere, its
    // kind is handed out by recruiting, a constant sells or exchanges it, or its id begins like
    // one in kGivenByRules. An item that players get in a new way needs a new condition or a new
    // beginning there.
    const std::string kind = item["SubType"].text();
    return _given.contains(id) || kind == "BEAD" || kind == "HERO_F" || kind == "EQUIP" || kind == "EQUIP_PIECE" ||
           _config.constant("Hero_BuyExp").has(id) ||
           _config.constant("Item_FAllExchange").at(1)["item"].view() == id || beginsLikeOneOf(id, kGivenByRules);
  }
  // The size of the array is deduced from the argument, so a list of beginnings can grow without a
  // change here.
  template <std::size_t N>
  static bool beginsLikeOneOf(std::string_view id, const char* const (&families)[N]) {
    // A beginning fits all longer ids as well: "IR_" covers each id that starts with it, and
    // "IM_QS5" also covers "IM_QS51". Short beginnings therefore excuse many items from the check.
    return std::any_of(std::begin(families), std::end(families), [&](const char* one) { return id.starts_with(one); });
  }
  // Adds the goods of the shop to the given items before it asks about any item. They stand in the
  // field Item, and collect takes only what stands under "code".
  void checkSources() {
    for (const std::string& goods : _config.getKeysOfTable("ShopGoods"))
      _given.insert(_config.getRecordById("ShopGoods", goods)["Item"].text());
    for (const std::string& id : _config.getKeysOfTable("Item")) {
      _where = "Item " + id;
      if (!canBeHad(id, _config.getRecordById("Item", id))) report("nobody can get it");
    }
  }
  // Walks down the path and visits each text at its end. For {"enemies": [{"id": "A"}, {"id":
  // "B"}]} and "enemies.id" it takes the step "enemies", goes through the list with "id" left,
  // takes that step in both maps, and visits "A" and "B" with an empty path.
  template <class F>
  static void eachText(const Value& value, std::string_view path, F visit) {
    // A text met before the path is used up is not what the path means, and an empty text stands
    // for no name. Neither is visited.
    if (path.empty() && value.isText() && !value.view().empty()) visit(value.text());
    // The path is handed on whole, so a field may hold one name, a list of names or lists within
    // lists.
    for (const Value& item : value.items()) eachText(item, path, visit);
    // A map at the end of the path is not searched. To reach names inside it the reference must
    // spell out the further steps.
    if (!value.isMap() || path.empty()) return;
    // Takes the first step off the path and leaves the rest in it for the next call.
    const std::string_view step = tree::takeStep(path);
    eachText(value[step], path, visit);
  }
  /// Checks costs and rewards, however deep they are nested: {id | item | code, amount}.
  void checkGoods(const Value& value) {
    for (const char* key : {"id", "item", "code"}) {
      const std::string id = value[key].text();
      // The same three keys also name rows of other tables, such as the enemies of a StageArmy.
      // Only ids that begin like those of items are checked here.
      if (!id.starts_with("IM_") && !id.starts_with("IR_")) continue;
      expectRow("Item", id, key);
      // Any of these fields tells how many there are or what they cost. A new table that uses
      // another word for the amount must have it added here.
      const bool counted = value.has("amount") || value.has("equip") || value.has("cost") || value.has("Num") ||
                           value.has("Cost") || value.has("limit");
      // A map whose type is "item" may do without an amount. Its id must still exist, as that was
      // checked before.
      if (!counted && value["type"].view() != "item") report("no amount of " + id);
    }
    // Goes on below goods as well, so that a reward inside an offer or a cost inside a list is
    // found at any depth.
    for (const auto& [key, member] : value.members()) checkGoods(member);
    for (const Value& item : value.items()) checkGoods(item);
  }
  // The field serves only to tell where the name stood. Together with the place a report reads
  // like "StageArmy A1: enemies.id: no StageEnemy E9".
  void expectRow(const char* table, const std::string& id, const char* field) {
    if (_config.getRecordById(table, id).isNull()) report(std::string(field) + ": no " + table + " " + id);
  }
  // Equal lines fall together in the set, so a wrong name that stands twice in one field of a row
  // is reported once.
  void report(const std::string& what) { _reports.insert(_where + ": " + what); }

  ConfigReader _config;
  Strings _strings;
  // The table, mostly with the id of a row, that is being checked. Code that starts on another row
  // must change it first, or its reports blame the row before.
  std::string _where;
  // All texts and keys found in the rows, and the ids of the items that rewards or the shop give.
  std::set<std::string> _named, _given;
  std::set<std::string> _reports;
};

// Looks up each placeholder of a skill's description in the row of that skill, so that players
// don't read a text with a gap in it.
TEST(Tables, SkillTextsFindTheirNumbers) {
  ConfigReader config;
  const Strings strings;
  for (const std::string& id : notEmpty(config.getKeysOfTable("Skill"))) {
    const Value& skill = config.getRecordById("Skill", id);
    // A description without a text passes here, because the check of kTexts reports it already.
    const std::string text = strings.find(skill["Desc"].view()).value_or("");
    for (std::size_t at = text.find("${"); at != std::string::npos; at = text.find("${", at + 2)) {
      // The name ends at a colon or at the closing brace. In "Hits ${rate}" the placeholder is at
      // 5 and the brace at 11, so the name has 11 - 5 - 2 = 4 letters from position 7: "rate". In
      // "${rate:x}" the part from the colon on is left out.
      const std::string name = text.substr(at + 2, text.find_first_of(":}", at) - at - 2);
      // This one name stands for the numbers in the effect lists. All others must be found in
      // Args.
      if (name == "effects")
        EXPECT_TRUE(skill["AttrEffect"].size() > 0 || skill["SpecialEffect"].size() > 0) << id;
      else
        EXPECT_FALSE(tree::at(skill["Args"], name).isNull()) << id << " tells " << name;
    }
  }
}

/// Players pay for each level of a passive skill, so it must have a number that grows.
TEST(Tables, GiveEachPassiveSkillANumberThatGrows) {
  ConfigReader config;
  for (const std::string& hero : notEmpty(config.getKeysOfTable("HeroBase")))
    for (const Value& id : config.getRecordById("HeroBase", hero)["PassiveSkill"].items()) {
      const Value& skill = config.getRecordById("Skill", id.text());
      // An entry in either list is enough. TableCheck lets a passive skill do without a row if
      // SkillIndex knows it, but one of a hero needs a row with effects.
      EXPECT_TRUE(skill["AttrEffect"].size() > 0 || skill["SpecialEffect"].size() > 0) << id.text();
    }
}

// Tables whose rows describe enemies. The tests below read Sex, BattleModel, UniqueSkill and
// PassiveSkill from them under the same names.
constexpr const char* kEnemyTables[] = {"StageEnemy", "MythEnemy", "InfiniteTowerEnemy", "TeamBattleEnemy"};

/// Some skills act only on women, so all tables must have the same sex for a model.
TEST(Tables, AgreeOnTheSexOfEachModel) {
  ConfigReader config;
  constexpr int kMale = 1;
  std::map<std::string, bool> isFemale;
  // Heroes come first, so their sex is the measure for their models, and a row of an enemy that
  // differs is the one that fails.
  for (const std::string& hero : config.getKeysOfTable("HeroBase"))
    isFemale["Model_" + hero] = config.getRecordById("HeroBase", hero)["Sex"].integer() != kMale;
  for (const char* table : kEnemyTables)
    for (const std::string& id : notEmpty(config.getKeysOfTable(table))) {
      const Value& row = config.getRecordById(table, id);
      if (!row.has("BattleModel")) continue;
      const bool female = row["Sex"].integer() != kMale;
      // emplace keeps an entry that is already there and returns it. The first row with a new
      // model thus sets the sex and agrees with itself, and later rows are compared with it. If a
      // hero has made "Model_X" female, an enemy with that model and Sex 1 compares true with
      // false and fails.
      EXPECT_EQ(isFemale.emplace(row["BattleModel"].text(), female).first->second, female) << table << " " << id;
    }
}

/// A figure state without skills of its own would play the usual ones.
TEST(Tables, HaveSkillsForEachFigureState) {
  ConfigReader config;
  for (const std::string& id : notEmpty(config.getKeysOfTable("StageEnemy"))) {
    const Value& row = config.getRecordById("StageEnemy", id);
    if (!row.has("FigureState")) continue;
    const Value& unique = config.getRecordById("Skill", row["UniqueSkill"].view());
    // The unique skill leads to its definition through Actions in its row, and not by its own id
    // as passive skills do.
    const SkillDefinition* played = SkillIndex::instance().find(unique["Actions"].view());
    // Stops the whole test, because the next line reads through the pointer.
    ASSERT_TRUE(played) << id;
    // Asking for a state may yield the usual entry, so getting one proves nothing. Only an entry
    // that bears the same state belongs to it.
    EXPECT_EQ(played->entry(row["FigureState"].view())->state, row["FigureState"].text()) << id;
  }
}

/// A passive skill that waits for the unique skill is useless without one.
TEST(Tables, HaveAUniqueSkillWhereAPassiveSkillWaitsForOne) {
  ConfigReader config;
  for (const char* table : kEnemyTables)
    for (const std::string& id : notEmpty(config.getKeysOfTable(table))) {
      const Value& row = config.getRecordById(table, id);
      // With a unique skill of its own the enemy can set off whatever waits for it, so only rows
      // without one are looked at.
      if (!row["UniqueSkill"].view().empty()) continue;
      for (const Value& passive : row["PassiveSkill"].items()) {
        const SkillDefinition* skill = SkillIndex::instance().find(passive.view());
        // Both conditions must hold for the same action. A passive skill that SkillIndex doesn't
        // know counts as not waiting; its name is checked in TableCheck.
        const bool waits = skill && std::ranges::any_of(skill->actions, [](const SkillAction& action) {
                             return action.ownSkillsOnly && action.trigger == Trigger::BeforeUniqueSkill;
                           });
        EXPECT_FALSE(waits) << table << " " << id << " never gets to " << passive.text();
      }
    }
}

TEST(Tables, NameOnlyWhatExists) {
  // Rows that stand twice are reported as errors in the log.
  std::vector<std::string> errors;
  // Must be set before TableCheck is made, since its ConfigReader is made with it and errors may
  // come from then on. Lines below the level of errors are dropped.
  Log::setSink([&](LogLevel level, std::string_view, std::string_view line) {
    if (level >= LogLevel::Error) errors.emplace_back(line);
  });
  TableCheck check;
  check.run();
  // The sink refers to the local list of errors, so it has to go before the test ends.
  Log::setSink({});
  for (const std::string& error : errors) ADD_FAILURE() << error;
  // Each report is a failure of its own, so one run shows all of them, sorted by table and row.
  for (const std::string& report : check.reports()) ADD_FAILURE() << report;
}

}  // namespace
}  // namespace qel
