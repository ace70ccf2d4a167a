#pragma once

#include <functional>
#include <map>
#include <string_view>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

namespace qel {

class CampWarCamera;
class CampWarLayerBase;
class CampWarScrollView;

/// The hall on the screen, from far as a whole or from near around a seat. It owns the layers of the hall's picture,
/// and tells them what has changed. Places are the server's; the hall is turned so that the player's home lies in
/// front.
class CampWarHallWidget : public BaseWidget {
 public:
  struct Data {
    const CampWarGame* game = nullptr;
    std::function<void(int place)> touched;
    std::function<void()> onApplyMapData = [] {};
  };
  CampWarHallWidget(Client& client, Node& view, Data data);

  /// Draws what has changed in the game since the last call.
  void refresh();
  void choose(int place);
  int getChosen() const { return _context.chosen; }
  /// Marks one of the player's armies on its way; "" for none.
  void chooseArmy(std::string_view key);
  /// From far the whole hall shows, from near what is around the chosen seat.
  void setNear(bool isNear);
  bool isNear() const { return _context.isNear; }
  /// Moves the camera when the screen opens: first along the seats of the player's camp, then back until the whole hall
  /// is visible.
  void enter();

  /// Moves the camera to a seat when the hall is shown from near. From far all seats are visible anyway.
  void lookAt(int place);

  /// For lessons: an invisible node as large as a seat's chair, and the camera.
  Node& addMark(int place);
  CampWarCamera& getCamera();

 private:
  template <class Layer = CampWarLayerBase>
  Layer& layer(std::string_view name) const;
  void refreshAll();
  void touch(Vec2 pixel);
  /// Seats with a bell, a flag, or an army of the player.
  std::vector<int> marked() const;
  void showPeople(float scale);

  const Data _data;
  CampWarMapContext _context;
  CampWarScrollView* _scroll = nullptr;
  std::map<std::string_view, CampWarLayerBase*> _layers;
  std::string _layoutId;
  // The seats as they are drawn.
  std::vector<CampWarMapGrid> _shown;
  // The result of marked() that is drawn.
  std::vector<int> _marked;
};

}  // namespace qel
