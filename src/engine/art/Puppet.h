#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Canvas.h"
#include "engine/art/Pose.h"

namespace qel::art {

/// The build of one figure from data/art/figure.json: its papers, joints, poses and movements. Read-only once made, so
/// all figures of an id share it. In its space 0, 0 is the ground between the feet, y runs downwards, and it looks
/// right.
class Puppet {
 public:
  struct Piece {
    enum class Kind : std::uint8_t { Paper, Print, Pin } kind = Kind::Paper;
    bool skin = false;
    Outline shape;
    Color color;
    // Pieces with a higher z lie in front.
    float z = 0;
  };
  using Pieces = std::vector<Piece>;

  /// Pieces that hang on the same joint and lie directly on each other, so they are drawn as one sprite.
  struct Layer {
    enum class Part : std::uint8_t { Body, Weapon, OffHand, Eyes, Mouth } part = Part::Body;
    // The index in joints() of the joint on which the layer hangs. Held things hang on a hand, but keep their own angle
    // whatever the arm does.
    std::size_t joint = 0;
    // For eyes and mouth these are the hero's own; face() has the others.
    Pieces pieces;
  };
  struct Joint {
    std::string_view name;
    // The index of the joint on which this one hangs. A joint on the root has its own index here.
    std::size_t parent = 0;
    Vec2 place;
    // Stretches the papers of the joint, not the joints under it.
    Vec2 size{1, 1};
  };

  explicit Puppet(std::string_view id);
  /// The puppet that all figures of an id share. Safe to call from the worker.
  static std::shared_ptr<const Puppet> of(std::string_view id);

  const std::string& id() const { return _id; }
  /// The height with the hat.
  float height() const { return _height; }
  /// True for a hero who throws his weapon.
  bool throws() const { return _throws; }

  /// From the lowest to the topmost.
  const std::vector<Layer>& layers() const { return _layers; }
  const std::vector<Joint>& joints() const { return _joints; }
  /// The index of a joint; joints().size() for an unknown name.
  std::size_t joint(std::string_view name) const;
  /// Another pair of eyes or another mouth in this hero's colours; null for unknown names and heroes without a face.
  const Pieces* face(Layer::Part part, std::string_view name) const;

  /// One frame of a pose; "stand" for an unknown name.
  Movement::Step pose(std::string_view name) const;
  /// Null for an unknown name. "unique" is the movement for the unique skill, which depends on the weapon.
  const Movement* movement(std::string_view name) const;
  /// The name of the movement behind "unique", such as "leap".
  std::string_view unique() const;

  /// Where each joint stands in a pose, without the stretching of its papers.
  void place(const Pose& pose, std::vector<Transform>& joints) const;
  /// Where a layer stands, given the places of the joints.
  Transform placeOf(const Layer& layer, const std::vector<Transform>& joints, const Pose& pose) const;

  /// Paints a layer with `pieces`, which are its own or another face. `place` leads from the layer to the canvas;
  /// `scale` says how large the figure stands there.
  void paint(Canvas& canvas, const Layer& layer, const Pieces& pieces, const Transform& place, float scale) const;
  /// The dark outline and the shadow of a layer. They lie under the whole figure.
  void paintUnder(Canvas& canvas, const Layer& layer, const Transform& place, float scale) const;
  /// As above, for several layers that stand at the same place.
  void paintUnder(Canvas& canvas, const std::vector<const Layer*>& layers, const Transform& place, float scale) const;
  /// The whole figure, standing still on `ground`.
  void paint(Canvas& canvas, const Movement::Step& step, Vec2 ground, float scale) const;
  /// The rod that holds the figure up, in two colours, from the hip to the slit in the ground.
  static constexpr float kRodWidth = 2.1f, kRodEdge = 4;
  static constexpr Color kRodLight = Color::hex(0xD9A468), kRodDark = Color::hex(0x2A1538);

  /// The area that a layer covers in its own space, with outline, shadow and halo.
  Rect bounds(const Layer& layer) const;

 private:
  struct Builder;
  Transform stretchOf(const Layer& layer) const;
  using Placed = std::pair<const Layer*, Transform>;
  void paintUnder(Canvas& canvas, const std::vector<Placed>& layers, float scale) const;

  std::string _id;
  float _height = 0;
  // The kind of the weapon, on which poses and the movement for the unique skill depend
  std::string_view _kind = "fist";
  bool _throws = false;
  // What this hero changes in the pose "stand"
  Value _stance;
  std::vector<Joint> _joints;
  std::vector<Layer> _layers;
  std::map<std::string_view, Pieces> _eyes, _mouths;
  std::map<std::string_view, Movement> _movements;
  // The glow around the weapon; a radius of 0 for none.
  struct Halo {
    Vec2 at;
    float radius = 0;
    Color color;
  } _halo;
};

}  // namespace qel::art
