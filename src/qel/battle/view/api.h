#pragma once

#include <functional>
#include <memory>
#include <string>

#include "qel/base/View.h"
#include "qel/battle/controller/BattleSession.h"

/// Battles on the screen. A feature makes a session, or has the records of a fought battle, and hands it over:
///
///   playBattle(client(), {.session = session,
///                         .options = {.place = "M01", .title = "1-4 The Watch"},
///                         .decided = [=](BattleSession& s) { stages.requestFinish(point, s.resultSummary()); },
///                         .seen = [=](const BattleEnd& end) { showResult(end); }});
///
/// The battle has its own scene. Whatever `seen` opens with popup(...) on the scene stands before the last picture of
/// the battle; leaveBattle() goes home, or to where a route leads.
namespace qel {

class Client;

/// A control that a mode may hide, or show and explain.
struct BattleButton {
  bool shown = true;
  std::string locked = {};  // why it can't be used yet; empty when it can
};

struct BattleOptions {
  std::string place = "jingjichang";  // scenery
  std::string music = "Mus_Battle_1";
  std::string title = {};  // shown while the teams enter
  double speed = 1;        // 1 to 3
  bool autoPlay = false;
  bool rivalEnergy = true;
  BattleButton speedButton = {}, autoButton = {}, pauseButton = {};
  BattleButton skipButton = {.shown = false};  // always there for records
};

struct BattleEnd {
  bool won = false;
  int winner = 0;      // kBattleSideA, kBattleSideB or kBattleDraw
  std::string reason;  // as in BattleResult: "WIPE_OUT", "TIME_OUT", "PLAYER_LEFT" ...
};

struct BattlePlay {
  /// A battle to be fought now ...
  std::shared_ptr<BattleSession> session = {};
  /// ... or one to be seen again.
  std::shared_ptr<const BattleRecorder> records = {};
  /// Who stands on the left and plays; by default the first player.
  std::string player = {};
  BattleOptions options = {};

  /// The battle has its result; its last moments still play. The time to tell the server. Not for records.
  std::function<void(BattleSession&)> decided = {};
  /// The end has been seen. Without it the scene shows who won, and leads home.
  std::function<void(const BattleEnd&)> seen = {};
  std::function<void(double speed)> speedChanged = {};
  std::function<void(bool on)> autoChanged = {};

  /// For links: a point of the campaign to rehearse, without costs and rewards; "last" as `replay` shows the last
  /// battle of this device again.
  std::string point = {}, replay = {};
  template <class F>
  void fields(F& f) {
    f("point", point), f("replay", replay), f("auto", options.autoPlay), f("speed", options.speed);
  }
};

/// The battle's screen. Opened by playBattle, or by a link with a point: "view://battlePlayer&point=M01P04".
inline constexpr View<BattlePlay> kBattleView{"battlePlayer"};

void playBattle(Client& client, BattlePlay play);
/// Ends the battle's scene. Without a route it goes home.
void leaveBattle(Client& client, Route next = {});

}  // namespace qel
