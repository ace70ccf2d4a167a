#pragma once

#include <functional>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/grid/model/GridFloor.h"

namespace qel {

class Clip;
class Figure;
class Sprite;

/// How a mode's patches look: art that begins with `patch` ("mothCell" has "mothCellReach", "mothCellShelter",
/// "mothCellFog", "mothCellOpen", "mothCellEmpty" and, if it likes, other colours for what lies there).
struct GridLook {
  std::string patch = "mothCell";
  float size = 136;
  Color covers = Color::hex(0xFFFFFF);  // dyes what is not open yet
  std::string lid = "mothResting";      // lies on what can be opened; "" when the patch shows it by itself
  bool holes = true;                    // show as fog; otherwise nothing is there
  bool combat = true;                   // whoever blocks the way wears his strength
  Vec2 first{-50, -208};                // where (1, 1) stands, from the middle of the layer
  float factor = 1;                     // such maps are larger than the screen

  Vec2 place(GridPos pos) const {
    const auto x = static_cast<float>(pos.x - 1), y = static_cast<float>(pos.y - 1);
    return first + Vec2{66.8f * x - 62 * y, 38 * x + 47.5f * y} * factor;
  }
  /// Of the whole map, which has six patches a side.
  Vec2 middle() const { return first + Vec2{12, 208} * factor; }
};

/// The way out: closed until there are enough keys. It counts them when it wants two or more.
class GridDoorView : public BaseWidget {
 public:
  struct Data {
    std::string picture;
    int curKeys = 0, needKeys = 1;
  };
  GridDoorView(Client& client, Node& view, const Data& data);

  /// With the last key it swings open.
  void refreshView(int curKeys, int needKeys);
  /// It is gone behind whoever went through. Asked again meanwhile, it does nothing, and forgets `func`.
  void runDoorDisappearAni(std::function<void()> func);

 private:
  Node& _picture;
  Clip& _clip;
  Node* _count = nullptr;
  bool _disappearing = false;
};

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
  /// Another picture of what lies there, for whoever lets it fly away. Null for figures.
  std::unique_ptr<Node> createElementView() const;
  /// Null unless this is the way out.
  GridDoorView* door() const { return _door; }
  /// Where something stands that belongs above what lies there.
  Vec2 getElementOffset() const;

 private:
  void showGround(const std::string& picture, bool lid);
  void showElement(int keys);
  void removeElement(bool taken);
  void addFigure(const std::string& model, const std::string& clip, float heroScale, float clipScale);
  void addCombat(double combat);

  const GridCell& _grid;
  const GridLook& _look;
  std::string _ground, _shown;
  Sprite* _patch = nullptr;
  Node* _lid = nullptr;
  Node* _element = nullptr;
  Figure* _role = nullptr;
  GridDoorView* _door = nullptr;
};

}  // namespace qel
