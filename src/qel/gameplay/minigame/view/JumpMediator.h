#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/hop/Hop.h"

namespace qel {

class ClubJumpGame;
class MiniGameHost;
class PaperString;
class Sprite;

/// The screen of Hop. The town scrolls on by one roof with each jump.
class JumpMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenMiniGame& data);

 private:
  struct Roof {
    Node* node = nullptr;
    Sprite* lamp = nullptr;
    bool lit = false;
  };
  MiniGamePlay& makePlay(int seed);
  void show(float seconds);
  void showRoofs();
  void addRoof(std::size_t place);
  void showFrog();
  void showArc();
  void showCat();
  void showNumbers();
  /// Turns a place of the game's rules into one on the screen, which follows the frog.
  float screenX(double x) const { return static_cast<float>(x) - _camera; }
  float topOf(int roof) const;

  const ClubJumpGame& game() const;
  void askSweep(int floor, int price, std::function<void()> sweep);
  void sweepToFloor();
  void sweepToBest();
  void showSwept(const Value& answer);

  MiniGameHost* _host = nullptr;
  std::unique_ptr<Hop> _hop;
  // The finger that presses the frog
  std::optional<int> _finger;
  std::vector<Roof> _roofs;
  float _camera = 0;
  // How many roofs the cat is drawn behind the frog. Follows `Hop::catDistance()` smoothly.
  double _catAt = 0;
  // What the last frame has shown, to notice changes.
  int _floor = 0, _lives = 0, _lamps = 0;
  Hop::Frog _frog = Hop::Frog::kSits;
};

}  // namespace qel
