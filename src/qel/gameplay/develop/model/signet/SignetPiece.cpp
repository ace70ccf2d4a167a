/*
 * Keeps one signet's level, experience and use in step with the player's data, and holds its
 * effect in force only while it is in use. Updates may be partial: without "lock", the earlier
 * state of use stands.
 */
#include "qel/gameplay/develop/model/signet/SignetPiece.h"

#include "common/Number.h"
#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {

// _config reads the member _configId, since the parameter has been moved from; the order in which
// the members are declared makes this work.
SignetPiece::SignetPiece(World& world, std::string id, std::string configId)
    : _world(world),
      _id(std::move(id)),
      _configId(std::move(configId)),
      _config(world.config().row<"SignetPiece">(_configId)),
      _effect(world, AttrSystemName::kSignetPiece, _id) {}

std::string SignetPiece::getName() const { return _world.strings().get(_config["Name"].text()); }

std::string SignetPiece::getDesc() const { return _world.strings().get(_config["Desc"].text()); }

std::int64_t SignetPiece::getExpByLevel(int level) const {
  return level < 1 ? 0 : stepAt(_config["UpgradeEXP"], level - 1).integer();
}

std::int64_t SignetPiece::getOwnerExp() const {
  std::int64_t taken = 0;
  // A signet at level 3 has passed levels 1 and 2; if they took 100 and 200, a factor of 0.8 and
  // an OfferEXP of 50 give 240 + 50 = 290.
  for (int level = 1; level < _level; ++level) taken += getExpByLevel(level);
  const double share = _world.config().constant("SignetConsumeFactor").number();
  return static_cast<std::int64_t>(floorFixed(static_cast<double>(taken) * share)) + _config["OfferEXP"].integer();
}

void SignetPiece::sync(const Value& piece) {
  _exp = piece["exp"].integer(_exp);
  // Experience alone changes no effect.
  if (!piece.has("level") && !piece.has("lock")) return;
  _level = stepsOf(piece["level"], _level);
  if (piece.has("lock")) _inUse = piece["lock"].number(1) == 0;
  if (!getIsInUse()) return _effect.removeEffect();
  _effect.refreshEffect({{_config["SPieceAttr"].text(), _level}});
}

}  // namespace qel
