#pragma once

#include <vector>

#include "engine/Node.h"
#include "qel/battle/view/BuffLook.h"

namespace qel {

/// What is on a fighter as one sees it from afar: stars circle over who is dizzy, embers rise from who is singed. Hangs
/// on the puppet and goes where it goes; one node draws it all.
class BuffPapers : public Node {
 public:
  /// Of a puppet that is so high.
  explicit BuffPapers(float height);

  void show(const std::vector<BuffSign>& signs);
  bool has(BuffLook::Papers papers) const;
  void advance(float seconds);

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void drawStars(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawDrifting(std::string_view scrap, float way, Renderer& renderer, const Transform& world,
                    const Look& look) const;

  float _height;
  float _time = 0;
  std::vector<BuffLook::Papers> _shown;
};

}  // namespace qel
