#pragma once

#include <string_view>
#include <vector>

#include "engine/Node.h"
#include "engine/Picture.h"

namespace qel {

/// The papers that fly where a skill strikes. Every hero has a kind of its own, so that one knows who it was.
struct SkillPapers {
  Color color;
  // None: cut scraps of the colour alone.
  Picture shape;
};
/// Of a "HitEffect" in the table of skills; an unknown one is plain paper.
SkillPapers papersOf(std::string_view effect);
/// Plain scraps of a colour.
inline SkillPapers plainPapers(Color color) { return {color, {}}; }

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
