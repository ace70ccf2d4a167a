/*
 * Holds the state of one fighter and merges partial updates into it, with each old value as the
 * fallback for a missing field.
 */
#include "qel/gameplay/myth/model/MythFighter.h"

#include <string_view>
#include <utility>

namespace qel {

MythFighter::MythFighter(RowOf<"MythEnemy"> config, std::string id)
    : _id(std::move(id)), _heroId(config["InheritFlags"].text()), _config(config) {}

void MythFighter::sync(const Value& data) {
  // Only ever set, so an update without the flag can't demote him.
  if (data["chief"].boolean()) _isChief = true;
  _teamIndex = data["teamIndex"].asInt(_teamIndex);
  _combat = data["combat"].number(_combat);
  const Value& status = data["status"];
  _hp = status["hp"].number(_hp);
  _maxHp = status["hpMax"].number(_maxHp);
  _rp = status["rp"].number(_rp);
  if (const Value& info = data["inheritInfo"]; !info.isNull()) _inheritInfo = info;
}

}  // namespace qel
