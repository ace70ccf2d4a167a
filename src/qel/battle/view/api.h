#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "config/RowOf.h"
#include "qel/base/View.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/interactor/BattleDirector.h"
#include "qel/battle/view/BattleOperationReminder.h"

/// Battles on the screen. Where the server judges a fight against the computer, a ServerFight does all that follows,
/// and loses no result. Any other feature asks mayFight() before anything is paid, makes a session, and hands it over:
///
///   playBattle(client(), {.session = session,
///                         .options = {.place = "M01", .title = "1-4 The Watch"},
///                         .seen = [=](const BattleEnd& end) { showResult(end); }});
///
/// The battle has its own scene. Whatever `seen` opens with popup(...) on the scene stands before the last picture of
/// the battle; leaveBattle() goes home, or to where a route leads.
///
/// A battle that was fought, whoever fought it, comes from its records, and leads back by itself:
///
///   watchBattle(client(), report["records"], {.back = Route::to(kArenaView, {.tab = 2})});
///
/// A mode with steps of its own has a view of its own: see BattleMainMediator.
namespace qel {

class BattleModel;
class Client;
class Node;
class Strings;

/// A control that a mode may hide, or show and explain.
struct BattleButton {
  bool shown = true;
  // Why it can't be used yet; empty when it can.
  std::string locked = {};
  // Seconds from the curtain on, after which it can.
  double wait = 0;
  // What it says until then: a key, filled with the `time` that is left.
  std::string waitTips = "Battle_Wait";
  // Shows itself off when the teams stand; only Auto does.
  bool isNew = false;
};

/// Cards of certain costs that earn something when one turn plays them and no others.
struct BattleChain {
  std::vector<int> costs = {};
  // In words, before it was done and after that.
  std::string wanted = {}, done = {};
};

struct BattleOptions {
  // Scenery
  std::string place = "jingjichang";
  std::string music = "Mus_Battle_1";
  // Shown while the teams enter.
  std::string title = {};
  // What it takes to win, in words.
  std::vector<std::string> conditions = {};
  // Hangs below them.
  BattleChain chain = {};
  // What earns them; the interval shows it.
  std::vector<std::string> stars = {};
  // What it takes from whoever leaves, in words; the interval shows it, too.
  std::string leavingCosts = {};
  double speed = 1;
  // That the player can choose.
  std::vector<double> speeds = {1, 2, 3};
  bool autoPlay = false;
  bool rivalEnergy = true;
  // For newcomers: points at a rival when nobody plays.
  BattleOperationReminder::Times reminder = {};
  // The bar that runs after a card: newcomers don't see it before it is explained.
  bool bar = true;
  BattleButton speedButton = {}, autoButton = {}, pauseButton = {};
  // Always there for records.
  BattleButton skipButton = {.shown = false};
};

/// What a row of "BattleConfig" says about the screen: skipping, speeds, the rival's energy.
void takeBattleConfig(RowOf<"BattleConfig"> config, BattleOptions& options);
/// Auto as it is in fights against the computer: locked until it opens, and new in the first fight after that.
/// `on` is how the player has left it.
void takeAuto(Client& client, bool on, BattleOptions& options);
/// With the role's id before it, the note on this device that Auto has been shown.
inline constexpr const char* kAutoIntroduced = "AutoBattleUnlockShow";

struct BattleEnd {
  bool won = false;
  // kBattleSideA, kBattleSideB or kBattleDraw.
  int winner = 0;
  // As in BattleResult: "WIPE_OUT", "TIME_OUT", "PLAYER_LEFT" ...
  std::string reason;
};
/// What the player reads of a reason; "" when there is nothing to tell. Some read otherwise for those who lost.
std::string textOfEnd(const Strings& strings, const std::string& reason, bool hasLost);

/// A running battle as stories, tutorials and lessons see it. It ends with the battle's screen.
class BattleScreen {
 public:
  virtual const BattleModel& model() const = 0;
  /// The battle waits until as many resume as have paused it. Where a script plays, nothing but what the player is
  /// asked for looks as if it could be touched.
  virtual void pause(const Node* asked = nullptr) = 0;
  virtual void resume() = 0;
  /// Whether the player's taps play and aim. A resting finger reads in any case.
  virtual void setTouchEnabled(bool enabled) = 0;
  /// What stands for a fighter, "unique" or a card of one, on the screen: to point at. Null when it is not there.
  virtual Node* find(std::string_view fighter, std::string_view control = {}) = 0;
  /// Every event of the record, at the moment in which it is seen.
  virtual Signal<const Timeline&, const RecordedEvent&>& told() = 0;
  /// An event of the guide line ("$GUIDE") that the battle's screen leaves to others.
  virtual Signal<const RecordedEvent&>& guided() = 0;
  /// Ends it here: the player leaves, without being asked again.
  virtual void leave() = 0;
  /// The prompter plays, and the player watches.
  virtual bool playsItself() const = 0;

 protected:
  ~BattleScreen() = default;
};

struct BattlePlay {
  /// A battle to be fought now ...
  std::shared_ptr<BattleSession> session = {};
  /// ... or one to be seen again.
  std::shared_ptr<const BattleRecorder> records = {};
  /// Plays the session in its own time: a live fight goes as far as the server has said. Without it, by the clock.
  std::function<std::unique_ptr<BattleDirector>(BattleSession&)> director = {};
  /// Who stands on the left and plays; by default the first player.
  std::string player = {};
  BattleOptions options = {};

  /// The screen stands and nothing has moved yet: stories and tutorials take hold of it here.
  std::function<void(BattleScreen&)> opened = {};
  /// The teams stand, and the fight is about to begin.
  std::function<void(BattleScreen&)> ready = {};
  /// The battle has its result; its last moments still play. The time to tell the server. Not for records.
  std::function<void(BattleSession&)> decided = {};
  /// The end has been seen, or the player has left. Without it the scene shows who won, and leads `back`.
  std::function<void(const BattleEnd&)> seen = {};
  /// What the scene adds to who won, such as a prize that waits elsewhere.
  std::function<std::string()> remark = {};
  /// Where those go who have seen enough; home by default.
  Route back = {};
  /// Records with a way back take it as soon as they end. With this they first tell who won.
  bool tellsWinner = false;
  /// Rows of "Loading": one of them, by lot, has a word with the player before the curtain rises. None opens at once.
  Value loading = {};
  /// An interval of the mode's own: it calls one of the two.
  std::function<void(std::function<void()> goOn, std::function<void()> leave)> paused = {};
  /// Asked before the player leaves: `answer(false)` stays.
  std::function<void(std::function<void(bool)> answer)> leaving = {};
  std::function<void(double speed)> speedChanged = {};
  std::function<void(bool on)> autoChanged = {};
  /// Set by lessons: the battle shows buttons for them.
  std::function<void()> restart = {}, help = {};

  /// For links: a point of the campaign to rehearse, without costs and rewards; "last" as `replay` shows the last
  /// battle of this run of the game again.
  std::string point = {}, replay = {};
  template <class F>
  void fields(F& f) {
    f("point", point), f("replay", replay), f("auto", options.autoPlay), f("speed", options.speed);
  }
};

/// The battle's screen. Opened by playBattle, or by a link with a point: "view://battlePlayer&point=M01P04".
inline constexpr View<BattlePlay> kBattleView{"battlePlayer"};

/// Whether the player may begin a fight now, of whatever mode; says why not, such as a call for a duel that is out.
/// Watching is always allowed.
bool mayFight(Client& client);

/// In the view and the scene of a mode that has its own.
void playBattle(Client& client, BattlePlay play, const View<BattlePlay>& view = kBattleView,
                std::string_view scene = "battleScene");
/// Shows a battle as its report keeps it. Whoever took part in it stands on the left. False, with a tip, when this is
/// no battle.
bool watchBattle(Client& client, const Value& records, BattlePlay play = {});
/// Ends the battle's scene. Without a route it goes home.
void leaveBattle(Client& client, Route next = {});

}  // namespace qel
