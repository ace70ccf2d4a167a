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

/// Shows a GridCell: its cover, or its ground and its element.
class GridDetailView : public BaseWidget {
 public:
  struct Data {
    const GridCell* gridModel = nullptr;
    const GridLook* look = nullptr;
  };
  GridDetailView(Client& client, Node& view, const Data& data);

  /// Shows the cell as it is now, and animates what has changed. `canTouch` tells whether it can be opened, `keys` how
  /// many keys the player has.
  void refreshGridView(bool canTouch, int keys);
  /// Removes the element before another floor is shown. Otherwise an equal element on the new floor would not appear
  /// anew.
  void clear();
  /// Shakes a cell that can't be opened.
  void shake();

  /// The node of the element, or null.
  Node* getElementView() const { return _element; }
  /// The figure on the cell, or null.
  Figure* getElementRoleView() const { return _role; }
  /// Whether a point of the screen lies on the figure.
  bool isOnRole(Vec2 screen) const;
  /// A copy of the element's picture or figure, to let it fly away. Null on an empty cell.
  std::unique_ptr<Node> createElementView() const;
  /// The view of the exit; null unless the exit lies here.
  GridDoorView* door() const { return _door; }
  /// Where to put something that belongs above the element.
  Vec2 getElementOffset() const;

 private:
  void showGround(const std::string& picture, bool mark);
  void showElement(int keys);
  void removeElement(bool taken);
  void addFigure(const GridElement& element, const EnemyLook& figureLook);
  void addCombat(double combat);

  const GridCell& _grid;
  const GridLook& _look;
  // The name of the ground's picture, and which element is shown in which state.
  std::string _ground, _shown;
  Sprite* _groundSprite = nullptr;
  // The picture that marks a covered cell that can be opened; null without it.
  Node* _mark = nullptr;
  Node* _element = nullptr;
  // The tag with an enemy's strength. A child of the map, not of this cell.
  Node* _combat = nullptr;
  Figure* _role = nullptr;
  GridDoorView* _door = nullptr;
};

}  // namespace qel
