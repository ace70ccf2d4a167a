#pragma once

#include <vector>

#include "engine/Node.h"
#include "qel/battle/view/BuffLook.h"

namespace qel {

/// Draws what flies about a fighter because of its buffs: stars circle over a dazed one, embers rise from a burning
/// one. Hangs on the figure, and moves with it.
class BuffParticles : public Node {
 public:
  /// `height` is that of the figure, in pixels.
  explicit BuffParticles(float height);

  void show(const std::vector<BuffSign>& signs);
  bool has(BuffLook::Particles particles) const;
  void advance(float seconds);

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void drawStars(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawDrifting(std::string_view scrap, float way, Renderer& renderer, const Transform& world,
                    const Look& look) const;

  float _height;
  float _time = 0;
  std::vector<BuffLook::Particles> _shown;
};

}  // namespace qel
