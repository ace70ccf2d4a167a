#pragma once

#include <string>

#include "qel/battle/core/BattleRecorder.h"
#include "qel/battle/core/Buff.h"

namespace qel {

/// A fighter or a player: both have a timeline in the record and can carry buffs.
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
  // Belongs to the recorder. Null until the first event is recorded.
  Timeline* timeline = nullptr;

 private:
  std::string _id;
  int _side;
};

}  // namespace qel
