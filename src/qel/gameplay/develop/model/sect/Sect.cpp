/*
 * Builds a sect from its row of "SectMain"; the catalog's row is found under the sect's id plus
 * "_C".
 */
#include "qel/gameplay/develop/model/sect/Sect.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {
namespace {

constexpr double kBuffPerCatalogLevel = 0.02;

}  // namespace

Sect::Sect(World& from, std::string sectId)
    : world(from),
      id(std::move(sectId)),
      config(from.config().requireRow<"SectMain">(id)),
      catalog(from, from.config().row<"SectCatalog">(id + "_C")) {
  // The size is read before the posture is added, so indices start at 1.
  for (const Value& posture : config["Posture"].items())
    postures.push_back(std::make_unique<SectPosture>(from, posture.text(), static_cast<int>(postures.size()) + 1));
}

std::string Sect::getName() const { return world.strings().get(config["Name"].text()); }
// Level 5 gives 0.1, which SectPosture::sync applies as a factor of 1.1.
double Sect::postureBuff() const { return catalog.getLevel() * kBuffPerCatalogLevel; }

}  // namespace qel
