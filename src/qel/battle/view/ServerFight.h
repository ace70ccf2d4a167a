#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "protocol/fight.h"
#include "qel/base/Actor.h"
#include "qel/base/Client.h"
#include "qel/battle/core/BattleSetup.h"
#include "qel/battle/view/KeptResult.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/setting/api.h"

namespace qel {

/// The client's half of a mode's fights against the computer, whose worth the server decides: from the curtain to the
/// result. A mode has one as a member, and brings its own side of them:
///
///   if (!_fight.mayBegin()) return;                 // then the mode asks its server, which answers with `battle`
///   BattlePlay screen = _fight.screen("SB_Tower", "BG_Tower");
///   screen.options.title = ...;                     // or conditions, opened, ready: all that a battle's screen takes
///   _fight.play({.screen = screen, .setup = towerBattle(...), .battle = battle,
///                .done = [=](const Value& data, auto leave) { showResult(data, leave); }});
///
/// A result never gets lost. It stays on this device until the server has judged it and the player has seen that: where
/// the line breaks, the server fails, or the game is closed, it is sent again the next time the player is here. Whoever
/// has seen the last bow and waits for the judges is told so, and offered the way out, however `finish` sends.
class ServerFight : public Actor {
 public:
  /// What the server made of a result.
  struct Verdict {
    // As they were reported.
    Value params;
    Value data;
    // It belongs to an earlier visit.
    bool late = false;
  };
  struct Mode {
    // Of the kept result.
    std::string name;
    /// Sends {battle, resultData} and the fight's own `params`.
    KeptResult::Send finish;
    /// Tells of a result that has come late.
    std::function<void(const Verdict& verdict)> late = {};
    /// What stands before a result, such as a story. Who closes the game meanwhile sees it again.
    std::function<void(const Verdict& verdict, std::function<void()> then)> before = {};
    /// The kind of battles that remember speed and automatic together: one of SettingBattleTypes.
    std::string_view kind = SettingBattleTypes::kNormalStage;
  };
  ServerFight(Client& client, Mode mode);
  /// A mode's `finish` by one request of its service, where the report says all that the server needs.
  template <class Sender, class End>
  static KeptResult::Send by(Client& client, const Ask<protocol::FightReport, End>& ask) {
    return [&client, ask](const Value& params, Service::Answered answered, Service::Failed failed) {
      client.get<Sender>().send(ask, readFields<protocol::FightReport>(params), std::move(answered), std::move(failed));
    };
  }

  /// Whether the player may begin a fight now; says why not. What an earlier one has left goes to the server first,
  /// which knows one at a time.
  bool mayBegin();

  /// The screen as rows of "BattleConfig" and "Background" want it, with the speed and the automatic that the player
  /// has chosen for this kind of battles.
  BattlePlay screen(std::string_view config, std::string_view background) const;

  struct Play {
    BattlePlay screen;
    BattleSetup setup;
    // Its seeds, as the server gave them: {logicSeed, dataSeed}
    Value battle;
    BattleSimulator::Wrap guide = {};
    // Of the report
    Value params = Value::map();
    /// The server has answered, and the last bow was seen. `leave` leads `screen.back` when the player has seen enough.
    /// Without it nobody waits for the answer: `screen.seen` shows what the client knows by itself.
    std::function<void(const Value& data, std::function<void()> leave)> done = {};
  };
  void play(Play play);
  /// The fight on the screen, or the last one.
  const std::shared_ptr<BattleSession>& session() const { return _session; }

 private:
  struct Fight;
  void sendLeft();
  void answered(const std::shared_ptr<Fight>& fight, const Value& answer);
  void tryToShow(const std::shared_ptr<Fight>& fight);
  void showVerdict(const Verdict& verdict, std::function<void()> then);

  const Mode _mode;
  KeptResult _kept;
  std::shared_ptr<BattleSession> _session;
  // On the screen, until its result is.
  std::shared_ptr<Fight> _fight;
  // Of a result that stays until that is done.
  bool _telling = false;
  // After a server that has failed; a new fight doesn't wait for it.
  bool _rests = false;
};

}  // namespace qel
