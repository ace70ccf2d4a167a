#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/base/BaseWidget.h"

namespace qel {

class BaseStageMap;
class BaseStagePoint;
class Figure;
class StagePointWidget;

/// The key in the local storage for the points where the player has tapped a wandering box. The box has no speech
/// bubble there any more.
inline constexpr std::string_view kCaughtRunBoxes = "stage_runbox_save_data";

/// Everything on the scenery of a campaign map: points, stepping stones, boxes, and the player's hero at the next
/// point.
class StageWayWidget : public BaseWidget {
 public:
  struct Data {
    const BaseStageMap* map = nullptr;
    // The buttons to the other campaigns, and the buttons at the top. Hero and speech bubbles avoid the area behind
    // them.
    const Node* campaigns = nullptr;
    const Node* buttons = nullptr;
    // The card with the next fight, which speech bubbles avoid, too.
    const Node* nextFight = nullptr;
    std::function<void(const BaseStagePoint&)> onPoint;
    std::function<void(const BaseStagePoint&)> onBox;
    std::function<void(const BaseStagePoint&)> onRunBox;
  };
  /// `place` is the Backdrop of the map.
  StageWayWidget(Client& client, Node& place, Data data);

  /// Whether a hidden point or minigame has appeared that the player hasn't seen yet.
  static bool hasNews(Client& client, const BaseStageMap& map);

  /// Call this after anything on the map may have changed.
  void updateView();
  /// Celebrates that the map was passed: its points jump, one after the other.
  void showAllPassAnim(std::function<void()> done);
  /// Call this when the scenery has another size.
  void adjustLayout();
  /// The next point to fight at, or the last one that was won. Call this only after updateView().
  const BaseStagePoint& getNextPoint() const { return *_next; }

 private:
  StagePointWidget& addPoint(const BaseStagePoint& point, Vec2 at);
  void addBox(const BaseStagePoint& point, Vec2 at);
  void showRunBox(const BaseStagePoint& point);
  void addHero();
  void moveHero(BaseStagePoint& point);
  void showBubble(Vec2 place);
  /// Starts the animation of the speech bubble from the beginning.
  void restartBubble();
  void addStones();
  void showOptionalPoint(StagePointWidget& widget);
  Vec2 positionOf(const BaseStagePoint& point) const;
  Rect areaOf(const Node& node) const;
  float hiddenBy(const Rect& area, const BaseStagePoint& next) const;
  Vec2 heroPositionAt(const BaseStagePoint& point) const;

  const Data _data;
  // The positions of the points, in their order.
  std::vector<Vec2> _places;
  // Holds everything on the map. Its origin is the middle of the horizon.
  Node& _content;
  std::vector<StagePointWidget*> _points;
  // The widgets of the hidden point and of the minigame, if the map has them.
  std::vector<StagePointWidget*> _optionalPoints;
  Figure* _hero = nullptr;
  Node* _arrow = nullptr;
  BaseStagePoint* _next = nullptr;
};

}  // namespace qel
