/*
 * Turns a wording with placeholders into the finished text of a condition. conditionText() lets
 * the template fetch each value through conditionField() and gives it a table of converters, built
 * anew for every call. That table is filled from three constant lists (names in config rows, fixed
 * words, keys made from the value) and from some converters written out by hand. Ids and values
 * that aren't known mostly end as an empty string, so a text can lose a part without failing.
 */
#include "qel/gameplay/condition/model/ConditionText.h"

#include <utility>

#include "common/AmountText.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/QualityName.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

/// Converters that turn an id into the name in its row.
struct Named {
  const char* converter;
  const char* table;
  // The column with the key of the name's text, not the name itself.
  const char* field;
};
// A new converter of this kind needs just a row here: "shop" with id 3 reads "Name" in row 3 of
// "Shop" and looks that key up in the strings.
constexpr Named kNamed[] = {
    {"artifact", "ArtifactMain", "Name"},
    {"currency", "Item", "Name"},
    {"shop", "Shop", "Name"},
    {"heroName", "HeroBase", "Name"},
    {"gradeName", "RTPKGrade", "Name"},
    {"sect", "SectMain", "Name"},
    {"woftech", "WOFTech", "Name"},
    {"activity", "Activity", "Title"},
    {"practicestage", "StagePracticeMap", "MapName"},
    {"mythPointName", "MythPoint", "Name"},
    {"mythItemName", "MythItem", "Name"},
    {"growName", "MythGrow", "Name"},
    {"hardmap", "StageHardMap", "MapName"},
    {"mythstage", "MythMap", "Title"},
    {"practicepoint", "StagePracticePoint", "Name"},
    {"potentialName", "HeroPotential", "StageName"},
    {"relation", "HeroRelation", "Name"},
};

/// Converters that know only a few values. Each value has a text of its own.
struct Word {
  // May occur in several rows, one for each value.
  const char* converter;
  const char* value;
  const char* key;
};
constexpr Word kWords[] = {
    {"stage", "1", "Arti_PointPanel02"},
    {"stage", "2", "Arti_PointPanel03"},
    {"stage", "3", "Arti_PointPanel04"},
    {"SourceStage", "EXP", "SourceStage_EXP_Desc"},
    {"SourceStage", "FOOD", "SourceStage_FOOD_Desc"},
    {"SourceStage", "GOLD", "StageSp_Gold_Name"},
    {"minigame", "ClubGame_Jump", "MIniGameJump_Desc"},
    {"minigame", "ClubGame_Plane", "MIniGamePlane_Desc"},
};

/// Converters that make a text's key with their value. Values without such a text give "".
struct Keyed {
  const char* converter;
  const char* before;
  // The key is before + value + after: "HeroRare" with 4 gives "HeroRare_4_Desc". "translate" adds
  // nothing, so there the value is the whole key.
  const char* after;
};
constexpr Keyed kKeyed[] = {{"HeroRare", "HeroRare_", "_Desc"},
                            {"skillslot", "SkillSlot", "_Desc"},
                            {"soulType", "SoulTypeDesc_", ""},
                            {"tower", "TowerStage", ""},
                            {"translate", "", ""}};

// Gets a name in two steps: the config row gives a text key, and the strings give the text for it.
// An empty key ends in "" without a lookup.
std::string nameOf(World& world, const char* table, std::string_view id, const char* field) {
  const Value& name = world.config().getDataByNameIdAndKey(table, id, field);
  // Some artifacts have several names. The first one counts here.
  const std::string key = (name.isList() ? name.at(0) : name).text();
  return key.empty() ? std::string() : world.strings().get(key);
}

// Takes a pair {type, id}, such as an entry of a reward list, and picks the table by type. Types
// other than the two handled here give "".
std::string resourceName(World& world, const Value& pair) {
  const auto type = static_cast<RewardType>(pair.at(0).asInt());
  const std::string id = pair.at(1).text();
  if (type == RewardType::kItem) return nameOf(world, "Item", id, "Name");
  // Id "0" of this type is the currency itself, which is named in another table than the items.
  if (type == RewardType::kMythGrow && id == "0")
    return nameOf(world, "ResourcesIcon", CurrencyIdKind::kMythGrow, "Name");
  if (type == RewardType::kMythGrow) return nameOf(world, "MythItem", id, "Name");
  return {};
}

// Names a stage point by two indexes: the fifth point of map 3 fills "map" with 3 and "point" with
// 5. An unknown id gives "".
std::string pointText(World& world, const Value& id) {
  const BaseStagePoint* point = world.get<Stages>().getPointById(id.text());
  return point ? world.strings().get("FactorTransform_Point",
                                     Value::map({{"map", point->getOwner().getIndex()}, {"point", point->getIndex()}}))
               : std::string();
}

// The converters keep a reference to the world, so the table must not outlive it.
TextTemplate::Converters conditionConverters(World& world) {
  TextTemplate::Converters all;
  all[""] = [](const Value& value) {
    // 999 keeps its plain text, while 1000 already goes through amountText().
    return value.isNumber() && value.number() >= 1000 ? amountText(value.integer()) : value.text();
  };
  for (const Named& named : kNamed)
    all[named.converter] = [&world, named](const Value& id) {
      return nameOf(world, named.table, id.text(), named.field);
    };
  // try_emplace() registers a converter at its first row and skips the later ones. That is enough,
  // because the function itself searches all rows of its name: "stage" with "2" passes over the
  // first row and takes the text of the second.
  for (const Word& word : kWords)
    all.try_emplace(word.converter, [&world, converter = std::string_view(word.converter)](const Value& value) {
      for (const Word& known : kWords)
        if (converter == known.converter && value.text() == known.value) return world.strings().get(known.key);
      return std::string();
    });
  for (const Keyed& keyed : kKeyed)
    all[keyed.converter] = [&world, keyed](const Value& value) {
      // find() is used because a missing text is normal here and has to become "".
      return world.strings().find(keyed.before + value.text() + keyed.after).value_or("");
    };
  all["quality"] = [&world](const Value& quality) { return qualityName(world, quality.asInt()); };
  all["map"] = [&world](const Value& id) {
    const BaseStageMap* map = world.get<Stages>().getMapById(id.text());
    return map ? std::to_string(map->getIndex()) : std::string();
  };
  all["point"] = [&world](const Value& id) { return pointText(world, id); };
  // A single run needs no mention, so 1 gives "" and a wording can carry the placeholder in any
  // case; 3 gives the text with "num" as 3.
  all["inRuns"] = [&world](const Value& times) {
    return times.number() > 1 ? world.strings().get("Condi_InRuns", Value::map({{"num", times}})) : std::string();
  };
  // Goes from the point's row to its map's id, and from there to the map's title.
  all["mythMapName"] = [&world](const Value& point) {
    return nameOf(world, "MythMap", world.config().row<"MythPoint">(point.text())["Map"].text(), "Title");
  };
  all["resourceName"] = [&world](const Value& pair) { return resourceName(world, pair); };
  return all;
}

// Looks for the full name first, so a field that is really called "params_2" wins over the second
// entry of "params".
Value conditionField(const Value& condition, std::string_view name) {
  if (const Value* found = condition.find(name)) return found->isList() && found->size() == 1 ? found->at(0) : *found;
  // Only the last underscore splits the name, so "a_b_3" means the third entry of "a_b".
  const std::size_t line = name.rfind('_');
  const auto place = line == std::string_view::npos ? std::nullopt : parseNumber(name.substr(line + 1));
  // "params_2" reads index 1. Places below 1 are refused before the subtraction, because 0 - 1
  // would wrap round to a huge unsigned index.
  return place && *place >= 1 ? condition[name.substr(0, line)].at(static_cast<std::size_t>(*place) - 1) : Value();
}

}  // namespace

std::string conditionText(World& world, std::string wording, const Value& condition) {
  return TextTemplate(std::move(wording))
      .stringify([&](std::string_view name) { return conditionField(condition, name); }, conditionConverters(world));
}

}  // namespace qel
