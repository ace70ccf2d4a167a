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
    float z = 0;
  };
  using Pieces = std::vector<Piece>;

  /// Papers that move together and lie together: one sprite.
  struct Layer {
    enum class Part : std::uint8_t { Body, Weapon, Off, Eyes, Mouth } part = Part::Body;
    // Of joints(); held things hang on a hand, but keep their own angle whatever the arm does.
    std::size_t joint = 0;
    // Of eyes and mouth: the hero's own.
    Pieces pieces;
  };
  struct Joint {
    std::string_view name;
    // Its own index: it hangs on the root.
    std::size_t parent = 0;
    Vec2 place;
    // Stretches the papers of the joint, not the joints under it.
    Vec2 size{1, 1};
  };

  explicit Puppet(std::string_view id);
  /// The shared one. Safe to call from the worker.
  static std::shared_ptr<const Puppet> of(std::string_view id);

  const std::string& id() const { return _id; }
  /// With the hat.
  float height() const { return _height; }
  bool throws() const { return _throws; }

  /// From the lowest to the topmost.
  const std::vector<Layer>& layers() const { return _layers; }
  const std::vector<Joint>& joints() const { return _joints; }
  /// joints().size() for an unknown name.
  std::size_t joint(std::string_view name) const;
  /// A set of eyes or a mouth in this hero's colours; null for an unknown name and for those without a face.
  const Pieces* face(Layer::Part part, std::string_view name) const;

  /// One frame of a pose; "stand" for an unknown name.
  Movement::Step pose(std::string_view name) const;
  /// Null for an unknown name. "unique" is the showpiece that belongs to the weapon.
  const Movement* movement(std::string_view name) const;
  /// The movement of its showpiece: "leap".
  std::string_view unique() const;

  /// Where each joint stands in a pose, without the stretching of its papers.
  void place(const Pose& pose, std::vector<Transform>& joints) const;
  /// Where a layer stands, given its joints.
  Transform placeOf(const Layer& layer, const std::vector<Transform>& joints, const Pose& pose) const;

  /// One layer's papers, in its own colours or as `pieces`. `place` leads from the layer to the canvas, `scale` says
  /// how large the figure stands there.
  void paint(Canvas& canvas, const Layer& layer, const Pieces& pieces, const Transform& place, float scale) const;
  /// The dark outline and the shadow of a layer. They lie under the whole figure.
  void paintUnder(Canvas& canvas, const Layer& layer, const Transform& place, float scale) const;
  /// Of several layers that stand alike.
  void paintUnder(Canvas& canvas, const std::vector<const Layer*>& layers, const Transform& place, float scale) const;
  /// The whole figure, standing still on `ground`.
  void paint(Canvas& canvas, const Movement::Step& step, Vec2 ground, float scale) const;
  /// Its rod in two colours, from the hip to the slit in the ground.
  static constexpr float kRodWidth = 2.1f, kRodEdge = 4;
  static constexpr Color kRodLight = Color::hex(0xD9A468), kRodDark = Color::hex(0x2A1538);

  /// What a layer covers in its own space, with outline, shadow and halo.
  Rect bounds(const Layer& layer) const;

 private:
  struct Builder;
  Transform stretch(const Layer& layer) const;
  using Placed = std::pair<const Layer*, Transform>;
  void paintUnder(Canvas& canvas, const std::vector<Placed>& layers, float scale) const;

  std::string _id;
  float _height = 0;
  std::string_view _kind = "fist";
  bool _throws = false;
  Value _stance;
  std::vector<Joint> _joints;
  std::vector<Layer> _layers;
  std::map<std::string_view, Pieces> _eyes, _mouths;
  std::map<std::string_view, Movement> _movements;
  struct Halo {
    Vec2 at;
    float radius = 0;
    Color color;
  } _halo;
};

}  // namespace qel::art
