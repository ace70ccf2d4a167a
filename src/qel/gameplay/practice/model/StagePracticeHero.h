#pragma once

#include <string>

#include "common/Value.h"

namespace qel {

class World;

/// A hero that lessons lend.
class StagePracticeHero {
 public:
  StagePracticeHero(World& world, std::string id);
  const std::string& getId() const { return _id; }
  const Value& getConfig() const { return *_config; }

 private:
  std::string _id;
  const Value* _config;
};

}  // namespace qel
