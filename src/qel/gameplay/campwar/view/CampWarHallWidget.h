#pragma once

#include <functional>
#include <map>
#include <string>

#include "qel/base/BaseWidget.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

struct Touch;

/// The hall on the screen, from far as a whole or from near around a seat: floors in the colours of their camps, chairs,
/// rails, whoever sits or marches. Places are the server's; the hall is turned so that the own home lies in front.
class CampWarHallWidget : public BaseWidget {
 public:
  struct Data {
    const CampWarGame* game = nullptr;
    std::function<void(int place)> touched;
  };
  CampWarHallWidget(Client& client, Node& view, Data data);

  /// Everything that others may have changed since.
  void refresh();
  void choose(int place);
  int getChosen() const { return _chosen; }
  /// From far the whole hall shows, from near what is around the chosen seat.
  void setNear(bool isNear);
  bool isNear() const { return _near; }

 private:
  struct March {
    Node* figure = nullptr;
    Node* dots = nullptr;
    std::vector<Vec2> way;
    std::int64_t start = 0, end = 0;
  };
  Vec2 middleOf(int place) const;
  Node& put(Node& layer, std::string_view picture, float size, Vec2 at);
  void showSeat(int place);
  void showSitters(int place);
  void showRails(int place, bool inFront);
  void showMarches();
  void moveMarches();
  void onTouch(const Touch& touch);
  void lookAt(Vec2 eye);

  const Data _data;
  Node& _map;
  Node &_floors, &_chairs, &_ways, &_armies, &_marks;
  std::map<std::string, March> _marches;
  int _chosen = -1;
  bool _near = false, _dragged = false;
};

}  // namespace qel
