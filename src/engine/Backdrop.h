#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Node.h"

namespace qel {

/// The scenery of a screen: "jingjichang", "school", "court" or a chapter map "M01". The view adds what a kind of
/// screen has around it, such as curtains and lanterns. An unknown name gets one of the existing sceneries, always the
/// same.
///
/// Children stand on the floor, before the houses and behind the curtains. Those with a z of kBeforeCurtain or more
/// hang before the curtains.
class Backdrop : public Node {
 public:
  /// The kinds of screens. Hero leaves the right half to a card, so its podium stands on the left.
  enum class View : std::uint8_t { Battle, Home, Dialogue, Map, Hero };
  static constexpr int kBeforeCurtain = 2000;

  Backdrop(std::string_view name, View view);
  ~Backdrop() override;
  /// Lets the worker paint a scenery before the curtains open, if the stage is watched.
  static void prepare(const Stage& stage, std::string_view name, View view);

  /// Replaces this node by one with another scenery, and removes this one with all its children. Returns the new node.
  Backdrop& replaceBy(std::string_view name);

  /// The name of the scenery, as the constructor was given it.
  const std::string& scenery() const { return _scenery; }
  /// Where the back edge of the floor lies, from the bottom of the node.
  float horizon() const;
  /// Where the points of a chapter map stand, from the middle of the horizon, y upward.
  static std::vector<Vec2> pointsOf(std::string_view map);
  /// Where a figure on the podium stands, in this node's space: home and hero screens have one.
  Vec2 podium() const;

  /// Moves the children that stand by the podium along with it.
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
  /// Where the top of the designed screen lies, above the middle of the scenery. Higher screens go on above this point.
  Vec2 screenTop() const;
  void drawScenery(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawPodium(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawString(Renderer& renderer, const Transform& world, const Look& look) const;
  void drawLantern(std::size_t which, Renderer& renderer, const Transform& world, const Look& look) const;

  std::string _scenery;
  View _view;
  std::unique_ptr<const Paintings> _paintings;
  float _time = 0;
};

}  // namespace qel
