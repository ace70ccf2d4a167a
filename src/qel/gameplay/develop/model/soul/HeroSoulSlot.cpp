/*
 * Works out which soul a hero's slot holds: none while locked, else its fixed soul, else the one
 * last synchronized.
 */
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/hero/Hero.h"

namespace qel {

HeroSoulSlot::HeroSoulSlot(World& world, const Hero& owner, std::string id)
    : _owner(owner), _id(std::move(id)), _config(world.config().requireRow<"HeroSoulSlot">(_id)) {}

HeroSoulSlotStatus HeroSoulSlot::getStatus() const {
  return _owner.getQuality() >= _config["Quality"].integer() ? HeroSoulSlotStatus::kUnLock : HeroSoulSlotStatus::kLock;
}

std::string HeroSoulSlot::getSoulId() const {
  // _soulId is kept while the slot is locked and shows once the hero's quality suffices.
  if (getStatus() == HeroSoulSlotStatus::kLock) return {};
  const std::string fixed = getFixedSoulId();
  return fixed.empty() ? _soulId : fixed;
}

void HeroSoulSlot::synchronize(const Value& slot) {
  // Data without "soulId" leaves the slot's soul as it was.
  if (slot.contains("soulId")) _soulId = slot["soulId"].text();
}

}  // namespace qel
