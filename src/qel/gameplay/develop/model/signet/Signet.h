#pragma once

#include <map>
#include <string>

#include "config/RowOf.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"

namespace qel {

/// A board with places for signets. When every place holds one, the board gives attributes (resonance) that grow with
/// the lowest level among its signets.
class Signet {
 public:
  Signet(World& world, std::string id);

  const std::string& getId() const { return _id; }
  RowOf<"SignetMain"> getConfig() const { return _config; }
  /// The board's place among all boards, from 1.
  int getIndex() const { return _config["Order"].asInt(); }
  int getUnlockLevel() const { return _config["UnlockLevel"].asInt(); }
  int getPositionCount() const { return static_cast<int>(_config["PositionInfo"].size()); }
  /// The signet at `position`, from 1; "" when the place is free.
  std::string getPieceId(int position) const;
  /// Whether the place is open at this player level and takes this type.
  bool takes(int position, int pieceType, int playerLevel) const;
  /// The step of resonance, 1 to 5; 0 for none.
  int getResonance() const;

  void sync(const Value& form);

 private:
  World& _world;
  std::string _id;
  RowOf<"SignetMain"> _config;
  std::map<int, std::string> _pieces;
  SkillEffect _effect;
};

}  // namespace qel
