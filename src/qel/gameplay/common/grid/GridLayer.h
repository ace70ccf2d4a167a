#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/common/grid/GridDetailView.h"

namespace qel {

struct Touch;

/// All patches of a floor, and the hero who walks over them. A touch means the patch of the figure under the finger, or
/// else the patch whose middle is nearest. The mode decides what the touch does: GridFloor::actionAt tells what is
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
    std::function<void(GridPos)> touched;
    // Called when the hero walks over something that he picks up in passing.
    std::function<void(GridPos)> passed;
    // The background behind the patches, which moves with the map. It isn't a child of the layer.
    Node* background = nullptr;
  };
  GridLayer(Client& client, Node& view, Data data);

  /// Redraw every patch, a single one, or what has changed by the `cells` in an answer's "d".
  void refreshLayer();
  void refreshPartGridView(GridPos pos);
  void refreshCells(const Value& cells);
  /// Shows another floor, whose patches fall into place.
  void showNewFloor();

  GridDetailView& cell(GridPos pos) const { return *_cells.at(pos.code()); }
  /// Where a patch is on the screen.
  Vec2 worldPosition(GridPos pos) const;
  /// The hero walks over open patches to `pos` or beside it, then `there` runs. It runs at once when there is no way.
  /// When the hero is sent elsewhere meanwhile, `there` is forgotten, but an `errand` runs at that moment.
  void walkTo(GridPos pos, std::function<void()> arrived = {}, bool always = false);

  /// Shows a speech bubble, {pos, text}, in place of the last one. It closes after a touch or by itself, and `closed`
  /// runs once in any case.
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
  Figure* _walker = nullptr;
  GridPos _at;
  // What to do when the hero arrives or is sent elsewhere.
  std::function<void()> _runAlways;
  // Its point 0, 0 is the middle of the layer; a large one is moved by dragging.
  Node& _map;
  // The middle of the layer when the map was last moved.
  Vec2 _middle;
  bool _dragged = false;
  Node* _bubble = nullptr;
  // The patch to which the speech bubble belongs.
  GridPos _speaker;
  std::function<void()> _bubbleClosed;
};

}  // namespace qel
