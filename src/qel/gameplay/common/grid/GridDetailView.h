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

  /// Shows the patch as it is now; what changed since the last time moves.
  void refreshGridView(bool canTouch, int keys);
  /// Another floor lies here now: what stood on the last one is gone, also when its like stands here again.
  void clear();
  /// It can't be opened.
  void shake();

  /// What lies there, or null.
  Node* getElementView() const { return _element; }
  /// The figure of who stands there, or null.
  Figure* getElementRoleView() const { return _role; }
  /// Whether a point of the screen lies on the body of who stands there.
  bool isOnRole(Vec2 screen) const;
  /// Another picture or figure of what is there, for whoever lets it fly away; null where nothing is.
  std::unique_ptr<Node> createElementView() const;
  /// Null unless this is the way out.
  GridDoorView* door() const { return _door; }
  /// Where something stands that belongs above what lies there.
  Vec2 getElementOffset() const;

 private:
  void showGround(const std::string& picture, bool lid);
  void showElement(int keys);
  void removeElement(bool taken);
  void addFigure(const GridElement& element, const EnemyLook& stand);
  void addCombat(double combat);

  const GridCell& _grid;
  const GridLook& _look;
  std::string _ground, _shown;
  Sprite* _patch = nullptr;
  Node* _lid = nullptr;
  Node* _element = nullptr;
  // Lies on the map, not on the patch.
  Node* _combat = nullptr;
  Figure* _role = nullptr;
  GridDoorView* _door = nullptr;
};

}  // namespace qel
