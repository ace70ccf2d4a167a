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

/// Plays on a map of patches by touch, as somebody who looks under everything, sweeps whoever is in the way and answers
/// whatever comes up. `popups` says which buttons that takes, by view: the first one that can be had.
class GridPlayer {
 public:
  using Popups = std::map<std::string, std::vector<std::string>, std::less<>>;
  struct Map {
    // The screen, and the node in it.
    std::string view, layer;
    const GridFloor& floor;
    GridLook look = {};
    // A button of the screen itself that some touches ask for.
    std::string agree = {};
  };
  GridPlayer(TestClient& client, Map map, Popups popups)
      : _client(client), _map(std::move(map)), _popups(std::move(popups)) {}

  void touch(GridPos pos) {
    tap(pos);
    _client.run(1.5);
  }
  /// Without waiting for what comes of it.
  void tap(GridPos pos) const {
    Node& layer = _client.hand().require(_map.layer);
    _client.hand().tap(layer.toWorld(Vec2{layer.size().width / 2, layer.size().height / 2} + _map.look.place(pos)));
  }
  /// One touch of a floor or of a popup. False when nothing is left to be done.
  bool step() {
    const std::string view = _client.viewName();
    if (view != _map.view) return answer(view);
    for (const auto& cell : _map.floor.getGrids()) {
      const GridPos pos = cell->getLogicPos();
      const char* action = _map.floor.actionAt(pos);
      if (!action || !*action || std::string_view(action) == ActionType::kFloorUpType) continue;
      // What he can't pay, or doesn't need.
      if (++_touched[pos.code()] > kPatience) continue;
      touch(pos);
      if (!_map.agree.empty() && _client.shows(_map.agree)) _client.tap(_map.agree).run(1);
      return true;
    }
    return false;
  }
  /// Until the way out is open, and through it. `home` is what comes behind the last one.
  void climb(std::string_view home = {}) {
    _touched.clear();
    for (int touches = 0; touches < 200 && step(); ++touches)
      ;
    for (const auto& cell : _map.floor.getGrids()) {
      const char* action = _map.floor.actionAt(cell->getLogicPos());
      if (!action || std::string_view(action) != ActionType::kFloorUpType) continue;
      const Value before = _map.floor.record(true);
      touch(cell->getLogicPos());
      const auto leaves = [&] { return !home.empty() && _client.viewName() != _map.view; };
      _client.hand().waitFor([&] { return leaves() || !(_map.floor.record(true) == before); }, "the next floor");
      while (leaves() && _client.viewName() != home) answer(_client.run(1).viewName());
      _client.run(2);
      return;
    }
    throw std::runtime_error("There is no way out of this floor.");
  }

 private:
  static constexpr int kPatience = 4;
  bool answer(const std::string& view) {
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
  // How often, by patch.
  std::map<int, int> _touched;
};

}  // namespace qel
