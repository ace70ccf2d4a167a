#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/plumber/PlumberBoard.h"

namespace qel {

class Figure;
class MiniGameHost;
class Sprite;

/// The screen of Pipes. Nibbet holds up the next pipe, and a tap on the board lays it.
class PlumberGameMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  /// A square of the board: its floor, the pipe on it, and the water in that.
  struct Cell {
    Node* tile = nullptr;
    Sprite* pipe = nullptr;
    Sprite* water = nullptr;
    std::string code;
    bool wet = false;
  };
  MiniGamePlay& makePlay(int seed);
  void initMap();
  void onClickMapLayer(PlumberBoard::Square square);
  void onClickResetBtn();
  void onClickEndBtn();
  void onClickRule();
  void requestResult(std::function<void(const Value& answer)> answered);
  void show(float seconds);
  void showBoard();
  void showCell(PlumberBoard::Square square);
  void showHead();
  void updatePreviewPipe();
  void showResetBtn();

  MiniGameHost* _host = nullptr;
  std::string _activityId;
  std::unique_ptr<PlumberBoard> _game;
  std::vector<Cell> _cells;
  Figure* _nibbet = nullptr;
  std::string _next;
};

}  // namespace qel
