#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Canvas.h"
#include "engine/art/Art.h"

namespace qel::art {

/// Paints the places of data/art/places, sheet by sheet, from the sky to the floor. Heights and widths are design
/// pixels from the middle of the horizon, y downwards. A place is 1,520 of them wide, or more for screens that
/// show it moved to one side.
class Scenery {
 public:
  /// How a kind of screen sees a place: "battle", "home", "dialogue", "map", "hero". A stage close by has a lower
  /// horizon and larger houses.
  struct Standpoint {
    // How far the horizon lies below the top of the screen
    float horizon;
    // The factor by which everything is drawn larger than in the data
    float size;
    // How far everything reaches to both sides of the middle
    float halfWidth = 760;
    // How much larger and how much higher the moon is
    float moon = 1, moonRise = 0;
  };
  static const Standpoint& standpoint(std::string_view view);

  /// `place` may be a chapter map. An unknown name gets one of the existing places, always the same.
  Scenery(std::string_view place, std::string_view view);

  Rect area() const { return {-_standpoint.halfWidth, -_standpoint.horizon, 2 * _standpoint.halfWidth, 640}; }
  Bitmap paint(float scale) const;
  /// The colour of the floor below the painting, for screens higher than the designed one.
  Color floorFoot() const;

 private:
  Bitmap paintSheet(std::size_t sheet, float scale) const;
  // The colours at the top and at the foot of the sky
  std::pair<Color, Color> sky() const;
  /// The colour behind a name in the data of places. A "-" at its end makes it darker, a "+" lighter.
  Color ink(std::string_view name) const;
  /// The colour mixed with that of the night, which has this share.
  Color atNight(Color color, float share) const;
  void paintSky(Canvas& canvas) const;
  void paintLayer(Canvas& canvas, const Value& layer) const;
  void paintFloor(Canvas& canvas) const;
  void paintMap(Canvas& canvas) const;
  void paintLand(Canvas& canvas, const Outline& land, Color top, Color foot, Color edge) const;
  void paintProp(Canvas& canvas, std::string_view name, Vec2 at, float size, float tone) const;
  /// The upper end of what is painted in a layer. Most of a layer is air, which needs no pixels.
  float topOf(const Value& layer) const;
  Outline land(std::string_view crest, float y, float height, float foot) const;

  // The entry of the place in the art data, and that of the chapter map; null when there is no map.
  const Value* _place;
  const Value* _map = nullptr;
  const Standpoint& _standpoint;
  // The floor has hills, as maps have.
  bool _hills = false;
  // The two main colours of the place; the art data calls them "a" and "b".
  Color _a, _b;
  // The area of each sheet
  std::vector<Rect> _sheets;
};

/// What is the same in every place: the curtain's folds, the scallops above the stage, lanterns, the round podium.
Bitmap paintFold(float height, float scale);
// The shadow falls to the right, beyond the width.
inline constexpr float kFoldWidth = 60, kFoldShadow = 14;
Bitmap paintScallop(float height, float scale);
inline constexpr float kScallopWidth = 104;
Bitmap paintLantern(bool large, float scale);
// The lantern hangs from (24, 6).
inline constexpr Size kLanternSize{48, 70};
Bitmap paintPodium(float scale);
// The middle of the podium's top stands at (200, 52).
inline constexpr Size kPodiumSize{400, 150};
/// The bulbs along the front of the podium, from the middle of its top, y downwards.
constexpr int kPodiumBulbs = 9;
Vec2 podiumBulb(int place);

}  // namespace qel::art
