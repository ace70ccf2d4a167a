#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/sect/SectCatalog.h"
#include "qel/gameplay/develop/model/sect/SectPosture.h"

namespace qel {

/// A sect with its catalog (the "Pose Book" on the screen) and its postures (the poses).
struct Sect {
  Sect(World& world, std::string id);
  const std::string& getId() const { return id; }
  std::string getName() const;
  /// The share by which the catalog's level raises what the postures give.
  double postureBuff() const;

  World& world;
  std::string id;
  // The row of "SectMain"
  RowOf<"SectMain"> config;
  SectCatalog catalog;
  std::vector<std::unique_ptr<SectPosture>> postures;
};

}  // namespace qel
