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

/// Fights of a mode against the computer whose results the server judges: opens the battle, reports its result, and
/// shows the judgement. A mode has one as a member, and adds its own side of them:
///
///   if (!_fight.mayBegin()) return;                 // then the mode asks its server, which answers with `battle`
///   BattlePlay screen = _fight.screen("SB_Tower", "BG_Tower");
///   screen.options.title = ...;                     // or conditions, opened, ready: all that a battle's screen takes
///   _fight.play({.screen = screen, .setup = towerBattle(...), .battle = battle,
///                .done = [=](const Value& data, auto leave) { showResult(data, leave); }});
///
/// A result never gets lost. It stays on this device until the server has judged it and the player has seen that. If
/// the connection breaks, the server fails or the game is closed, the result is sent again as soon as a screen opens
/// with a connection. While the player waits for the server after the fight, a message says so and offers a way out.
class ServerFight : public Actor {
 public:
  /// What the server made of a result.
  struct Verdict {
    // The parameters that were reported.
    Value params;
    Value data;
    // The result was sent again later, for a fight that isn't on the screen any more.
    bool late = false;
  };
  struct Mode {
    // The name under which KeptResult keeps the result.
    std::string name;
    /// Sends {battle, resultData} and the fight's own `params`.
    KeptResult::Send finish;
    /// Shows a judgement that has come late, see Verdict::late.
    std::function<void(const Verdict& verdict)> late = {};
    /// What is shown before a result, such as a story. It is shown again if the game is closed meanwhile.
    std::function<void(const Verdict& verdict, std::function<void()> then)> before = {};
    /// The kind of battles that share the player's settings for speed and Auto: one of SettingBattleTypes.
    std::string_view kind = SettingBattleTypes::kNormalStage;
  };
  ServerFight(Client& client, Mode mode);
  /// For `finish`: sends the report by one request of a service, if that needs no more than the report.
  template <class Sender, class End>
  static KeptResult::Send by(Client& client, const Ask<protocol::FightReport, End>& ask) {
    return [&client, ask](const Value& params, Service::Answered answered, Service::Failed failed) {
      client.get<Sender>().send(ask, readFields<protocol::FightReport>(params), std::move(answered), std::move(failed));
    };
  }

  /// Whether the player may begin a fight now; if not, a text says why. Sends the result of an earlier fight first,
  /// because the server remembers only one fight at a time.
  bool mayBegin();

  /// The screen as rows of "BattleConfig" and "Background" want it, with the speed and the Auto setting that the player
  /// has chosen for this kind of battles.
  BattlePlay screen(std::string_view config, std::string_view background) const;

  struct Play {
    BattlePlay screen;
    BattleSetup setup;
    // The fight's random seeds, as the server gave them: {logicSeed, dataSeed}
    Value battle;
    BattleSimulator::Wrap guide = {};
    // What is reported beside the result.
    Value params = Value::map();
    /// Called when the server has accepted the result and the player has seen the end of the battle. `leave` goes to
    /// `screen.back`. Without `done` nobody waits for the server: `screen.seen` shows what the client knows by itself.
    std::function<void(const Value& data, std::function<void()> leave)> done = {};
  };
  void play(Play play);
  /// The fight on the screen, or the last one.
  const std::shared_ptr<BattleSession>& session() const { return _session; }

 private:
  struct Fight;
  void sendUnreported();
  void answered(const std::shared_ptr<Fight>& fight, const Value& answer);
  void tryToShow(const std::shared_ptr<Fight>& fight);
  void showVerdict(const Verdict& verdict, std::function<void()> then);

  const Mode _mode;
  KeptResult _kept;
  std::shared_ptr<BattleSession> _session;
  // The fight on the screen; null once its result was shown.
  std::shared_ptr<Fight> _fight;
  // A result is being shown. The device keeps it until the player has seen it.
  bool _isShowing = false;
  // The server has just failed, so no late result is sent for a while. A new fight ends that.
  bool _isServerDown = false;
};

}  // namespace qel
