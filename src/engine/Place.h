#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Node.h"

namespace qel {

/// Scenery: "jingjichang", "school", "court" or a chapter map "M01", seen as one kind of screen sees it. An unknown
/// name gets one of ours, always the same.
///
/// Whatever is added to it stands on its floor, before the houses and behind the curtains; children with a z of
/// kBeforeCurtain or more hang before them.
class Place : public Node {
 public:
  /// Hero leaves the right half to a screen's card: its podium stands on the left.
  enum class View : std::uint8_t { Battle, Home, Dialogue, Map, Hero };
  static constexpr int kBeforeCurtain = 2000;

  Place(std::string_view name, View view);
  ~Place() override;
  /// Paints it ahead in the worker, so that it stands there when the curtain opens; for a stage that is watched.
  static void prepare(const Stage& stage, std::string_view name, View view);

  /// Puts another scenery where this one stands; what was added to it goes with it.
  Place& changeTo(std::string_view name);

  const std::string& place() const { return _place; }
  /// Where the back edge of the floor lies, from the bottom of the node.
  float horizon() const;
  /// Of a chapter map: where its points stand on the way, from the middle of the horizon, y upward.
  static std::vector<Vec2> pointsOf(std::string_view map);
  /// Where a figure on the podium stands, in this node's space: home and hero screens have one.
  Vec2 podium() const;

  /// Whoever stands by the podium stays there.
  Node& setSize(Size size) override;
  Size naturalSize(float limit) override;
  std::unique_ptr<Node> clone() const override;
  void update(float seconds) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 protected:
  void onEnter() override;

 private:
  struct Paintings;
  class Front;
  float shownTime() const;
  /// Above the middle of the scenery, where the designed screen ends. Higher ones go on.
  Vec2 screenTop() const;
  void drawScenery(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawPodium(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawString(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawLantern(std::size_t which, Renderer& renderer, const Transform& world, const Look& look) const;

  std::string _place;
  View _view;
  std::unique_ptr<const Paintings> _paintings;
  float _time = 0;
};

}  // namespace qel
