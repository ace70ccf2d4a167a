#pragma once

#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// A hero that is lent to the player for a lesson: a row of the table "StageEnemy".
class StagePracticeHero {
 public:
  StagePracticeHero(World& world, std::string id);
  const std::string& getId() const { return _id; }
  RowOf<"StageEnemy"> getConfig() const { return _config; }

 private:
  std::string _id;
  RowOf<"StageEnemy"> _config;
};

}  // namespace qel
