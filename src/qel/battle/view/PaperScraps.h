#pragma once

#include <vector>

#include "engine/Node.h"
#include "qel/battle/view/SkillPapers.h"

namespace qel {

/// What flies off when paper is struck: small cut pieces that turn, fall and are gone, and between them what the skill
/// is made of. One node draws them all.
class PaperScraps : public Node {
 public:
  PaperScraps();
  /// From a point, away from whoever struck: `side` is 1 to the right and -1 to the left.
  void burst(Vec2 at, int count, const SkillPapers& papers, float side, float force);
  /// Things that fall out of something.
  void splash(Vec2 at, int count, const Picture& thing);
  void burst(Vec2 at, int count, Color color, float side, float force) {
    burst(at, count, plainPapers(color), side, force);
  }

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Scrap {
    Vec2 at, speed;
    float turn, spin, size, left;
    Color color;
    Picture shape;
  };
  float chance();
  void drawCuts(Renderer& renderer, const Transform& world, const Look& look) const;

  std::vector<Scrap> _scraps;
  std::uint32_t _seed = 7;
};

}  // namespace qel
