#pragma once

#include "engine/Node.h"

namespace qel {

/// A cell of the ground, on which one fighter stands.
class BattleGroundCell : public Node {
 public:
  enum class Status : std::uint8_t { Normal, Occupied, Highlight };

  BattleGroundCell(bool left, int number);
  int number() const { return _number; }
  Status status() const { return _status; }
  void setStatus(Status status) { _status = status; }
  /// While true, the cell is lit as free, because the player carries a hero card.
  void setShownFree(bool free) { _isShownFree = free; }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  bool _left;
  int _number;
  Status _status = Status::Normal;
  bool _isShownFree = false;
};

}  // namespace qel
