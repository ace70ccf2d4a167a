#pragma once

#include <string>
#include <string_view>

#include "engine/Node.h"

namespace qel {

/// A hero's head at the side of his cards. When his unique skill is ready, paper stars open behind it.
class UniqueSkillHead : public Node {
 public:
  explicit UniqueSkillHead(std::string_view hero = {});
  void setHero(std::string_view hero);
  void setReady(bool ready);
  /// Keeps the stars small, because the player can do something better than playing the unique skill now.
  void setCalm(bool calm) { _calm = calm; }
  bool ready() const { return _ready; }

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;
  std::unique_ptr<Node> clone() const override;

 private:
  std::string _hero;
  bool _ready = false, _calm = false;
  // How far the stars have opened, 0 to 1
  float _open = 0;
  // How far the stars are turned, from one of their points (0) to the next (1)
  float _turn = 0;
};

}  // namespace qel
