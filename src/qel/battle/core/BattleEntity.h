#pragma once

#include <string>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/Buff.h"

namespace qel {

/// Whoever has a line in the record and can carry buffs: fighters and players.
class BattleEntity {
 public:
  BattleEntity(std::string id, int side) : _id(std::move(id)), _side(side) {}
  BattleEntity(const BattleEntity&) = delete;
  BattleEntity& operator=(const BattleEntity&) = delete;
  virtual ~BattleEntity() = default;

  const std::string& id() const { return _id; }
  int side() const { return _side; }
  virtual Unit* asUnit() { return nullptr; }
  virtual BattlePlayer* asPlayer() { return nullptr; }

  BuffHolder buffs;
  Timeline* timeline = nullptr;

 private:
  std::string _id;
  int _side;
};

}  // namespace qel
