#pragma once

#include <memory>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/common/grid/GridDoorView.h"
#include "qel/gameplay/common/grid/GridLook.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

class Figure;
class Sprite;

/// One patch of the map: its cover, or its ground and what lies there.
class GridDetailView : public BaseWidget {
 public:
  struct Data {
    const GridCell* gridModel = nullptr;
    const GridLook* look = nullptr;
  };
  GridDetailView(Client& client, Node& view, const Data& data);

  /// Shows the patch as it is now, and animates what has changed. `canTouch`: it can be opened. `keys` is how many keys
  /// the player has.
  void refreshGridView(bool canTouch, int keys);
  /// Removes the element before another floor is shown. Otherwise an equal element on the new floor would not appear
  /// anew.
  void clear();
  /// Shakes a patch that can't be opened.
  void shake();

  /// The node of the element, or null.
  Node* getElementView() const { return _element; }
  /// The figure on the patch, or null.
  Figure* getElementRoleView() const { return _role; }
  /// Whether a point of the screen lies on the figure.
  bool isOnRole(Vec2 screen) const;
  /// A copy of the element's picture or figure, to let it fly away. Null on an empty patch.
  std::unique_ptr<Node> createElementView() const;
  /// Null unless this is the way out.
  GridDoorView* door() const { return _door; }
  /// Where to put something that belongs above the element.
  Vec2 getElementOffset() const;

 private:
  void showGround(const std::string& picture, bool lid);
  void showElement(int keys);
  void removeElement(bool taken);
  void addFigure(const GridElement& element, const EnemyLook& figureLook);
  void addCombat(double combat);

  const GridCell& _grid;
  const GridLook& _look;
  std::string _ground, _shown;
  Sprite* _groundSprite = nullptr;
  Node* _lid = nullptr;
  Node* _element = nullptr;
  // The tag with an enemy's strength. A child of the map, not of this patch.
  Node* _combat = nullptr;
  Figure* _role = nullptr;
  GridDoorView* _door = nullptr;
};

}  // namespace qel
