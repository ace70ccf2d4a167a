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

/// The hall on the screen, from far as a whole or from near around a seat. It owns the sheets that the picture is made
/// of, and tells each what has changed since. Places are the server's; the hall is turned so that the own home lies in
/// front.
class CampWarHallWidget : public BaseWidget {
 public:
  struct Data {
    const CampWarGame* game = nullptr;
    std::function<void(int place)> touched;
    std::function<void()> onApplyMapData = [] {};
  };
  CampWarHallWidget(Client& client, Node& view, Data data);

  /// Everything that others may have changed since.
  void refresh();
  void choose(int place);
  int getChosen() const { return _context.chosen; }
  /// Marks one of the player's armies on its way; "" for none.
  void chooseArmy(std::string_view key);
  /// From far the whole hall shows, from near what is around the chosen seat.
  void setNear(bool isNear);
  bool isNear() const { return _context.isNear; }
  /// The way in: past the own seats, then back until all can be seen.
  void enter();

  /// From near the camera glides to a seat; from far it is seen anyway.
  void lookAt(int place);

  /// For lessons: a node as large as what stands on a seat, and the camera.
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
  // As they are drawn.
  std::vector<int> _marked;
};

}  // namespace qel
