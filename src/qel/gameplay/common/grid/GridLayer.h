#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/common/grid/GridDetailView.h"

namespace qel {

struct Touch;

/// Shows all cells of a floor, and the hero who walks over them. A touch on a figure means the figure's cell, any other
/// touch the cell whose middle is nearest. The mode decides what the touch does: GridFloor::actionAt tells what is
/// possible.
///
///   _layer = &bindWidget<GridLayer>("main.map_node.grid_layer_node",
///                                   {&floor, look, "H001", [this] { return keys(); },
///                                    [this](GridPos pos) { touch(pos); }});
class GridLayer : public BaseWidget {
 public:
  struct Data {
    const GridFloor* floor = nullptr;
    GridLook look;
    // The hero who walks here; "" for nobody.
    std::string hero;
    // How many keys the player has.
    std::function<int()> keys;
    // Called when the player has touched a cell.
    std::function<void(GridPos)> touched;
    // Called when the hero walks over an element with isTakenByWalking().
    std::function<void(GridPos)> passed;
    // The background behind the cells, which moves with the map. It isn't a child of the layer.
    Node* background = nullptr;
  };
  GridLayer(Client& client, Node& view, Data data);

  /// Redraws every cell.
  void refreshLayer();
  /// Redraws a single cell.
  void refreshPartGridView(GridPos pos);
  /// Redraws what has changed. `cells` are those in an answer's "d".
  void refreshCells(const Value& cells);
  /// Shows another floor. Its cells drop in one after another.
  void showNewFloor();

  GridDetailView& cell(GridPos pos) const { return *_cells.at(pos.code()); }
  /// Where a cell is on the screen.
  Vec2 worldPosition(GridPos pos) const;
  /// The hero walks over open cells to `pos` or beside it, then `arrived` runs. It runs at once when there is no way.
  /// When the hero is sent elsewhere before he arrives, `arrived` is dropped; with `always` it runs at that moment.
  void walkTo(GridPos pos, std::function<void()> arrived = {}, bool always = false);

  /// Shows a speech bubble for `effect`, {pos, text}, in place of the last one. The bubble closes after a touch or by
  /// itself, and `closed` runs once in any case.
  void showGridsBubbleTip(const Value& effect, std::function<void()> closed);

 private:
  void onTouch(const Touch& touch);
  GridPos cellAt(Vec2 screen) const;
  void touchAt(Vec2 screen);
  Vec2 middle() const { return {view().size().width / 2, view().size().height / 2}; }
  void moveMap(Vec2 to);
  void centerWalker();
  void keepInSight(GridPos pos);
  void placeWalker();
  std::vector<GridPos> wayTo(GridPos pos) const;
  void step(std::vector<GridPos> way, std::function<void()> arrived);
  void pass(GridPos pos);
  void closeBubble();

  const Data _data;
  std::map<int, GridDetailView*> _cells;
  // The hero who walks over the map; null without one.
  Figure* _walker = nullptr;
  // The cell where the hero stands.
  GridPos _at;
  // Runs when the hero arrives, and also when he is sent elsewhere before that. See walkTo().
  std::function<void()> _runAlways;
  // The parent of all cells and figures. It lies in the middle of the layer, and is dragged when the map is larger than
  // the screen.
  Node& _map;
  // The middle of the layer when the map was last moved.
  Vec2 _middle;
  // Whether the present touch drags the map, or has only closed a speech bubble. Then it is no tap on a cell.
  bool _dragged = false;
  Node* _bubble = nullptr;
  // The cell to which the speech bubble belongs.
  GridPos _speaker;
  std::function<void()> _bubbleClosed;
};

}  // namespace qel
