#pragma once

#include <string_view>
#include <vector>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

/// What flies off where a skill hits. Each hero has a shape and colour of its own, so that one sees whose skill it was.
struct SkillScraps {
  Color color;
  // Without a picture there are only plain scraps of the colour.
  Picture shape;
};
/// `effect` is the "HitEffect" in a skill's row; an unknown one gives plain scraps.
SkillScraps scrapsOf(std::string_view effect);
/// Plain scraps of a colour.
inline SkillScraps plainScraps(Color color) { return {color, {}}; }

/// Draws the scraps that fly off where a skill hits: small pieces that turn, fall and vanish, some of them with the
/// shape that belongs to the skill. One node draws them all.
class PaperScraps : public Node {
 public:
  PaperScraps();
  /// Scraps fly from `at` away from the attacker: `side` is 1 to the right, -1 to the left, 0 to both sides.
  void burst(Vec2 at, int count, const SkillScraps& scraps, float side, float force);
  /// Throws up copies of a picture, for example of dropped items.
  void splash(Vec2 at, int count, const Picture& thing);
  void burst(Vec2 at, int count, Color color, float side, float force) {
    burst(at, count, plainScraps(color), side, force);
  }

  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Scrap {
    Vec2 at, speed;
    // Radians, radians a second, pixels, and seconds until the scrap vanishes.
    float turn, spin, size, left;
    Color color;
    Picture shape;
  };
  float chance();
  void drawPlainScraps(Renderer& renderer, const Transform& world, const Look& look) const;

  std::vector<Scrap> _scraps;
  std::uint32_t _seed = 7;
};

}  // namespace qel
