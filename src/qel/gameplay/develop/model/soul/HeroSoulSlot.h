#pragma once

#include <string>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class Hero;
class World;

enum class HeroSoulSlotStatus { kLock = 0, kUnLock = 1 };

/// A place for a soul on a hero. It opens with the hero's quality. Some hold a fixed soul, which only this hero has.
class HeroSoulSlot {
 public:
  HeroSoulSlot(World& world, const Hero& owner, std::string id);

  const std::string& getId() const { return _id; }
  /// The row of "HeroSoulSlot".
  RowOf<"HeroSoulSlot"> getConfig() const { return _config; }
  std::string getFixedSoulId() const { return _config["FixedSoul"].text(); }
  HeroSoulSlotStatus getStatus() const;
  /// The soul in the slot, or "".
  std::string getSoulId() const;
  void synchronize(const Value& slot);

 private:
  const Hero& _owner;
  std::string _id;
  RowOf<"HeroSoulSlot"> _config;
  std::string _soulId;
};

}  // namespace qel
