#include "qel/gameplay/develop/model/Player.h"

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {
namespace {

/// The experience from the player's `level` to the next; 0 at the last level.
std::int64_t neededExp(ConfigReader& config, int level) {
  if (config.row<"Level">(std::to_string(level + 1)).isNull()) return 0;
  return config.row<"Level">(std::to_string(level))["PlayerExp"].integer();
}

}  // namespace

Player::Player(World& world) : _world(world) {
  _synced = world.get<PlayerSync>().onChange("", [this](const Value& player) { synchronize(player); });
}

void Player::synchronize(const Value& player) {
  fields::Reader reader{player};
  _data.fields(reader);
  limitSteps({&_data.level, &_data.vipLevel, &_data.worldLevel});
  // Changes hold only the new entries of these maps, so they are taken from all data known.
  const Value& known = _world.get<PlayerSync>().part("");
  for (const auto& [key, whole] : {std::pair<const char*, Value*>{"hasHeadImg", &_data.hasHeadImg},
                                   {"headFrames", &_data.headFrames},
                                   {"combo", &_data.combo},
                                   {"bonusRewardInfo", &_data.bonusRewardInfo}})
    *whole = known[key];
}

std::int64_t Player::getNeedExp() const { return neededExp(_world.config(), _data.level); }

Player::LevelAndExp Player::afterExp(std::int64_t gainedExp) const {
  LevelAndExp growth{_data.level, _data.exp + gainedExp};
  for (std::int64_t needed; (needed = neededExp(_world.config(), growth.level)) > 0 && growth.exp >= needed;
       ++growth.level)
    growth.exp -= needed;
  return growth;
}

std::string Player::getGBTitle() const {
  return _world.serverMillis() < _data.gbTitleEndTime ? _data.gbTitle : std::string();
}

}  // namespace qel
