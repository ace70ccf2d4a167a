#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/common/grid/GridDetailView.h"

namespace qel {

struct Touch;

/// All patches of a floor, and who walks over them. A touch goes to whoever stands under the finger, or else to the
/// patch whose middle is nearest; what comes of it is the mode's to say, which asks GridFloor::actionAt.
///
///   _layer = &bindWidget<GridLayer>("main.map_node.grid_layer_node",
///                                   {&floor, look, "H001", [this] { return keys(); },
///                                    [this](GridPos pos) { touch(pos); }});
class GridLayer : public BaseWidget {
 public:
  struct Data {
    const GridFloor* floor = nullptr;
    GridLook look;
    // Whose puppet walks here.
    std::string hero;
    std::function<int()> keys;
    std::function<void(GridPos)> touched;
    // Something lies there that is taken along.
    std::function<void(GridPos)> passed;
    // What the patches are sewn on, beside the layer: it moves along.
    Node* cloth = nullptr;
  };
  GridLayer(Client& client, Node& view, Data data);

  /// Every patch; one alone; those that an answer's "d" names in its `cells`.
  void refreshLayer();
  void refreshPartGridView(GridPos pos);
  void refreshCells(const Value& cells);
  /// Another floor lies here now: its patches fall into place.
  void showNewFloor();

  GridDetailView& cell(GridPos pos) const { return *_cells.at(pos.code()); }
  /// Where a patch is on the screen.
  Vec2 worldPosition(GridPos pos) const;
  /// Over open ground, to the patch itself or beside it; `there` runs at once when there is no way. Who is sent
  /// elsewhere meanwhile forgets it, unless it is an `errand`: that is done in passing.
  void walkTo(GridPos pos, std::function<void()> there = {}, bool errand = false);

  /// {pos, text}: one at a time. Goes with a touch or by itself; `closed` runs once, whatever ends it.
  void showGridsBubbleTip(const Value& effect, std::function<void()> closed);

 private:
  void onTouch(const Touch& touch);
  GridPos patchAt(Vec2 screen) const;
  void touchAt(Vec2 screen);
  Vec2 middle() const { return {view().size().width / 2, view().size().height / 2}; }
  void moveMap(Vec2 to);
  void followWalker();
  void keepInSight(GridPos pos);
  void placeWalker();
  std::vector<GridPos> wayTo(GridPos pos) const;
  void step(std::vector<GridPos> way, std::function<void()> there);
  void pass(GridPos pos);
  void closeBubble();

  const Data _data;
  std::map<int, GridDetailView*> _cells;
  Figure* _walker = nullptr;
  GridPos _at;
  // On the way
  std::function<void()> _errand;
  // Its point 0, 0 is the middle of the layer; a large one is moved by dragging.
  Node& _map;
  // Of the layer, when the map was last moved.
  Vec2 _middle;
  bool _dragged = false;
  Node* _bubble = nullptr;
  GridPos _speaker;
  std::function<void()> _bubbleClosed;
};

}  // namespace qel
