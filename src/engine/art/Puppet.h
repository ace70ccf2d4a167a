#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Canvas.h"
#include "engine/art/Pose.h"

namespace qel::art {

/// The build of one figure from data/art/figure.json: its papers, joints, poses and movements. Read-only once made, so
/// all figures of an id share it. In its space 0, 0 is the ground between the feet, y runs downwards, and it looks right.
class Puppet {
 public:
  struct Piece {
    Outline shape;
    Color color;
    bool print = false;  // plain colour, without shadow and lit edge
    bool skin = false;
    float z = 0;
  };
  /// What hangs on which point. Held things keep their own angle, whatever the arm does.
  enum class Hold : std::uint8_t { Joint, Weapon, Off };
  /// Papers that move together and lie together: one sprite.
  struct Layer {
    Hold hold = Hold::Joint;
    std::size_t joint = 0;  // of joints()
    bool halo = false;
    enum class Face : std::uint8_t { None, Eyes, Mouth } face = Face::None;  // its papers come from eyes() or mouth()
    std::vector<Piece> pieces;
  };
  struct Joint {
    std::string_view name;
    std::size_t parent;  // its own index for those that hang on the root
    Vec2 place;
    Vec2 size{1, 1};     // stretches the papers of the joint, not the joints under it
  };

  explicit Puppet(std::string_view id);
  /// The shared one. Safe to call from the worker.
  static std::shared_ptr<const Puppet> of(std::string_view id);

  const std::string& id() const { return _id; }
  /// With the hat.
  float height() const { return _height; }
  const std::vector<Joint>& joints() const { return _joints; }
  const std::vector<Layer>& layers() const { return _layers; }
  /// The papers of a set of eyes or a mouth.
  const std::vector<Piece>& eyes(std::string_view name) const;
  const std::vector<Piece>& mouth(std::string_view name) const;
  std::string_view ownEyes() const { return _eyes; }
  std::string_view ownMouth() const { return _mouth; }

  bool throws() const { return _throws; }
  bool hasPose(std::string_view name) const;
  Movement::Step pose(std::string_view name) const;
  /// Empty for an unknown name. "unique" is the showpiece of whatever the hero fights with.
  const Movement& movement(std::string_view name) const;

  /// Where each joint stands in a pose, without the stretching of its papers.
  std::vector<Transform> place(const Pose& pose) const;
  Transform placeOf(const Layer& layer, const std::vector<Transform>& joints, const Pose& pose) const;
  /// The papers of a layer are stretched by this before they are placed.
  Transform stretchOf(const Layer& layer) const;

  /// One layer's papers, and the dark outline with the shadow that lie under the whole figure. `place` leads to the
  /// canvas; `scale` is the size of the figure in design pixels.
  void paint(Canvas& canvas, const Layer& layer, const std::vector<Piece>& pieces, const Transform& place, float scale) const;
  void paintUnder(Canvas& canvas, const Layer& layer, const Transform& place, float scale) const;
  /// The whole figure in a still pose, standing on `ground`.
  void paint(Canvas& canvas, Vec2 ground, float scale, const Movement::Step& step, bool rod = true) const;
  /// What a figure covers in a pose, with its outline and shadow, at scale 1.
  Rect bounds(const Movement::Step& step) const;
  /// Around the head, its hair and its hat, in the space of the head.
  std::size_t headJoint() const { return _head; }

 private:
  struct Entry;
  void build(const Entry& entry);

  std::string _id;
  float _height = 0;
  std::string_view _eyes, _mouth;
  std::string_view _kind;
  bool _throws = false;
  std::size_t _head = 0, _handN = 0, _handF = 0;
  Vec2 _haloAt;
  float _haloRadius = 0;
  Color _glow;
  bool _heldInFarHand = false;
  Pose _stance;
  Value _stanceChanges;
  std::vector<Joint> _joints;
  std::vector<Layer> _layers;
  std::map<std::string_view, std::vector<Piece>> _eyeSets, _mouthSets;
  std::map<std::string_view, Movement> _movements;
};

}  // namespace qel::art
