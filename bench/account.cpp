// Measures how long the models take to read the data of a player with all heroes and items, beside the time for parsing
// the text of the data.
#include <cstdio>
#include <ctime>

#include "common/Json.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroAttributes.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"

using namespace qel;

namespace {

/// The data of a player with all heroes, items, souls and sects.
Value fullAccount(ConfigReader& config) {
  // The maps are filled first and nested only at the end, so one pass over each table is enough.
  Value bag = Value::map(), heroes = Value::map();
  // The ids come from the table itself, so an item added to the data is measured too, with a count
  // of 5.
  for (const std::string& id : config.getKeysOfTable("Item")) bag.set(id, Value::map({{"count", 5}}));
  for (const std::string& id : config.getKeysOfTable("HeroBase")) {
    Value skills = Value::map(), equips = Value::map();
    for (const char* slot : {"Unique", "Skill1", "Skill2", "Skill3", "Passive1", "Passive2"})
      skills.set(slot, Value::map({{"level", 60}, {"lock", 2}}));
    // Equipment is keyed by the hero's id plus the suffix: H002 gets H002_E1 to H002_E4.
    for (const char* piece : {"_E1", "_E2", "_E3", "_E4"})
      equips.set(id + piece, Value::map({{"level", 30}, {"star", 5}, {"evolve", 1}}));
    Value potentials = Value::map();
    for (int index = 1; index <= 8; ++index)
      potentials.set(std::to_string(index), Value::map({{"open", 1}, {"lv", 8}, {"broken", 1}}));
    heroes.set(id, Value::map({{"level", 70},
                               {"quality", 50},
                               {"star", 5},
                               {"skills", skills},
                               {"equips", equips},
                               {"potentials", potentials}}));
  }
  Value souls = Value::map(), sects = Value::map();
  for (const std::string& id : config.getKeysOfTable("HeroSoulLib")) souls.set(id, Value::map({{"level", 5}}));
  for (const std::string& id : config.getKeysOfTable("SectMain"))
    sects.set(id, Value::map({{"catalog", Value::map({{"level", 5}})}}));
  const Value develop =
      Value::map({{"heroes", heroes}, {"souls", souls}, {"sectInfo", Value::map({{"sects", sects}})}});
  // The models' data sits below "player". PlayerSync::apply() later gets this same tree, after a
  // trip through text.
  return Value::map({{"player", Value::map({{"level", 80}, {"bag", bag}, {"develop", develop}})}});
}

}  // namespace

int main() {
  ConfigReader config;
  const Strings strings;
  SystemClock clock;
  // The fixed seed gives each program run the same random numbers.
  GeneralRandom random{1};
  // Building and writing the data happens before the clock is first read, so neither counts in the
  // results.
  const std::string text = writeJson(fullAccount(config));
  // Loads all tables first, as the loading screen does.
  for (const std::string& table : config.tables()) config.getDataTable(table);
  // Multiplying by 1000.0 first turns the ticks into a double, so fractions survive: 2500 ticks at
  // 1,000,000 a second are 2.5 ms.
  const auto millis = [](std::clock_t from, std::clock_t to) { return 1000.0 * (to - from) / CLOCKS_PER_SEC; };
  for (int run = 0; run < 5; ++run) {
    // Each run has a World of its own, while the loaded tables and the strings are shared by all
    // five runs.
    World world{clock, random, config, strings};
    const auto start = std::clock();
    const Value tree = parseJson(text).value;
    const auto read = std::clock();
    // These two models are fetched before the data arrives and inside the timed span, so what it
    // costs to get them counts as "models".
    world.get<HeroAttributes>();
    world.get<Bag>();
    world.get<PlayerSync>().apply(tree);
    const auto known = std::clock();
    double combat = 0;
    // Work that getCombat() puts off until it is asked falls into the "attributes" time, not into
    // "models".
    for (const auto& [id, hero] : world.get<HeroList>().getHeros()) combat += hero->getCombat();
    const auto summed = std::clock();
    std::printf("text %.2f ms, models %.2f ms, attributes %.2f ms%s\n", millis(start, read), millis(read, known),
                millis(known, summed), run ? "" : " (the first player of all)");
  }
}
