#pragma once

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/common/grid/GridDetailView.h"
#include "support/TestClient.h"

namespace qel {

/// Plays a map of the myth map or the infinite tower by touch: opens all cells, fights all enemies and answers all
/// popups. `popups` names the buttons to tap for each view; the first one that is visible and not gray is tapped.
class GridPlayer {
 public:
  using Popups = std::map<std::string, std::vector<std::string>, std::less<>>;
  struct Map {
    // The view with the map, and the node in it that shows the cells.
    std::string view, layer;
    const GridFloor& floor;
    GridLook look = {};
    // A button of the view that confirms some touches, or "".
    std::string confirmButton = {};
  };
  GridPlayer(TestClient& client, Map map, Popups popups)
      : _client(client), _map(std::move(map)), _popups(std::move(popups)) {}

  void touch(GridPos pos) {
    tap(pos);
    _client.run(1.5);
  }
  /// Taps a cell without waiting for the result.
  void tap(GridPos pos) const {
    Node& layer = _client.hand().require(_map.layer);
    _client.hand().tap(layer.toWorld(Vec2{layer.size().width / 2, layer.size().height / 2} + _map.look.place(pos)));
  }
  /// Taps one cell, or a button of the popup on top. False when nothing is left to do.
  bool step() {
    const std::string view = _client.viewName();
    if (view != _map.view) return answerPopup(view);
    for (const auto& cell : _map.floor.getGrids()) {
      const GridPos pos = cell->getLogicPos();
      const char* action = _map.floor.actionAt(pos);
      if (!action || !*action || std::string_view(action) == ActionType::kFloorUpType) continue;
      // Some cells stay untouched for ever, because the player can't pay them or doesn't need them.
      if (++_touched[pos.code()] > kMostTouches) continue;
      touch(pos);
      if (!_map.confirmButton.empty() && _client.shows(_map.confirmButton)) _client.tap(_map.confirmButton).run(1);
      return true;
    }
    return false;
  }
  /// Plays the floor until nothing is left to do, then takes the way to the next floor. `home` is the view that follows
  /// the last floor.
  void playFloor(std::string_view home = {}) {
    _touched.clear();
    for (int touches = 0; touches < 200 && step(); ++touches)
      ;
    for (const auto& cell : _map.floor.getGrids()) {
      const char* action = _map.floor.actionAt(cell->getLogicPos());
      if (!action || std::string_view(action) != ActionType::kFloorUpType) continue;
      const Value before = _map.floor.record(true);
      touch(cell->getLogicPos());
      const auto hasLeft = [&] { return !home.empty() && _client.viewName() != _map.view; };
      _client.hand().waitFor([&] { return hasLeft() || !(_map.floor.record(true) == before); }, "the next floor");
      while (hasLeft() && _client.viewName() != home) answerPopup(_client.run(1).viewName());
      _client.run(2);
      return;
    }
    throw std::runtime_error("There is no way out of this floor.");
  }

 private:
  // How often a cell is touched at most.
  static constexpr int kMostTouches = 4;
  bool answerPopup(const std::string& view) {
    const auto known = _popups.find(view);
    if (known == _popups.end()) throw std::runtime_error("Nobody said what to do with " + view);
    const auto& buttons = known->second;
    const auto shown = std::ranges::find_if(buttons, [this](const std::string& button) {
      const Node* node = _client.hand().find(button);
      return node && !node->gray();
    });
    if (shown != buttons.end()) _client.tap(*shown);
    _client.run(1.5);
    return true;
  }

  TestClient& _client;
  const Map _map;
  const Popups _popups;
  // How often each cell has been touched, by its code.
  std::map<int, int> _touched;
};

}  // namespace qel
