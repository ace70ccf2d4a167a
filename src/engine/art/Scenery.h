#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Canvas.h"
#include "engine/art/Art.h"

namespace qel::art {

/// Paints the places of data/art/places.json, sheet by sheet, from the sky to the floor. Heights and widths are design
/// pixels from the middle of the horizon, y downwards; a place is 1,520 of them wide, or more when it stands aside.
class Scenery {
 public:
  struct Sheet {
    float scroll = 0;  // its share of the floor's movement
    Rect area;
  };

  /// How a kind of screen sees a place: "battle", "home", "dialogue", "map". A stage close by has a lower horizon and
  /// larger houses.
  struct Standpoint {
    float horizon;  // from the top of the screen
    float size;
  };
  static Standpoint standpoint(std::string_view view);

  /// `place` may be a chapter map. An unknown name gets one of ours, always the same.
  Scenery(std::string_view place, std::string_view view);
  static bool exists(std::string_view place);

  const std::vector<Sheet>& sheets() const { return _sheets; }
  /// All of them as one.
  Sheet whole() const { return {1, {-_half, -_horizon, 2 * _half, 640}}; }
  Bitmap paint(std::size_t sheet, float scale) const;
  Bitmap paintWhole(const Rect& area, float scale) const;
  /// The sky above and the floor below everything, for screens higher than ours.
  Color skyTop() const;
  Color floorFoot() const;

 private:
  std::pair<Color, Color> sky() const;  // its colours above and below
  Color ink(std::string_view name) const;
  Color atNight(Color color, float share) const;
  void paintSky(Canvas& canvas) const;
  void paintLayer(Canvas& canvas, const Value& layer) const;
  void paintFloor(Canvas& canvas) const;
  void paintMap(Canvas& canvas) const;
  void paintLand(Canvas& canvas, const Outline& land, Color top, Color foot, Color edge) const;
  void paintProp(Canvas& canvas, std::string_view name, Vec2 at, float size, float tone) const;
  float topOf(const Value& layer) const;
  Outline land(std::string_view crest, float y, float height, float foot) const;

  const Value* _place;
  const Value* _map = nullptr;
  float _horizon, _size;
  bool _hills = false;             // the floor of maps
  float _half;                     // everything reaches so far to both sides
  float _moon = 1, _moonRise = 0;  // behind a hero it is larger and higher
  Color _a, _b;
  std::vector<Sheet> _sheets;
};

/// What every theatre has: the curtain's folds, the scallops above the stage, lanterns, the round podium.
Bitmap paintFold(float height, float scale);
inline constexpr float kFoldWidth = 60, kFoldShadow = 14;  // the shadow falls to the right, beyond the width
Bitmap paintScallop(float height, float scale);
inline constexpr float kScallopWidth = 104;
Bitmap paintLantern(bool large, float scale);
inline constexpr Size kLanternSize{48, 70};  // it hangs from (24, 6)
Bitmap paintPodium(float scale);
inline constexpr Size kPodiumSize{400, 150};  // the middle of its top stands at (200, 52)
/// The bulbs along its front, from the middle of its top, y downwards.
constexpr int kPodiumBulbs = 9;
Vec2 podiumBulb(int place);

}  // namespace qel::art
