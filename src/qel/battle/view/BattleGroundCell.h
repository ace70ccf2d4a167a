#pragma once

#include "engine/Node.h"

namespace qel {

/// A place to stand: an oval of paper with the slit through which a rod holds its puppet.
class BattleGroundCell : public Node {
 public:
  enum class Status : std::uint8_t { Normal, Occupied, Highlight };

  BattleGroundCell(bool left, int number);
  int number() const { return _number; }
  Status status() const { return _status; }
  void setStatus(Status status) { _status = status; }
  /// Heroes may come here: the own free cells light up while a hero card is carried.
  void setInviting(bool inviting) { _inviting = inviting; }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  bool _left;
  int _number;
  Status _status = Status::Normal;
  bool _inviting = false;
};

}  // namespace qel
