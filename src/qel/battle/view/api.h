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
/// A battle that was fought is shown from its records, and leads back by itself:
///
///   watchBattle(client(), report["records"], {.back = Route::to(kArenaView, {.tab = 2})});
///
/// A mode with steps of its own has a view of its own: see BattleMainMediator.
namespace qel {

class BattleModel;
class Client;
class Node;
class Strings;

/// A button that a mode may hide, or lock with an explanation.
struct BattleButton {
  bool shown = true;
  // Why the button can't be used yet; empty when it can.
  std::string locked = {};
  // Seconds from the battle's start until the button can be used.
  double wait = 0;
  // The key of the text for a tap before that time is over. Its parameter `time` is the seconds that are left.
  std::string waitTips = "Battle_Wait";
  // The button comes in with an animation before the fight begins; only Auto does.
  bool isNew = false;
};

/// Card costs that earn something when one combo plays exactly these, in this order.
struct BattleChain {
  std::vector<int> costs = {};
  // The texts of the goal, before and after it is reached.
  std::string wanted = {}, done = {};
};

struct BattleOptions {
  // The scenery, by its name in data/art/places.
  std::string place = "jingjichang";
  std::string music = "Mus_Battle_1";
  // Shown while the teams enter.
  std::string title = {};
  // What it takes to win, in words.
  std::vector<std::string> conditions = {};
  // Is shown below the conditions.
  BattleChain chain = {};
  // What earns stars, in words, for the pause popup.
  std::vector<std::string> stars = {};
  // What it costs to leave, in words, for the pause popup.
  std::string leavingCosts = {};
  double speed = 1;
  // The speeds that the player can choose.
  std::vector<double> speeds = {1, 2, 3};
  bool autoPlay = false;
  bool rivalEnergy = true;
  // For newcomers: points at a rival when nobody plays.
  BattleOperationReminder::Times reminder = {};
  // Whether the combo bar is shown. Newcomers don't see it before it is explained.
  bool bar = true;
  BattleButton speedButton = {}, autoButton = {}, pauseButton = {};
  // Records always have this button.
  BattleButton skipButton = {.shown = false};
};

/// What a row of "BattleConfig" says about the screen: skipping, speeds, the rival's energy.
void takeBattleConfig(RowOf<"BattleConfig"> config, BattleOptions& options);
/// Sets Auto as it is in fights against the computer: locked until the player has unlocked it, and new in the first
/// fight after that. `on` is whether the player has left it on.
void takeAuto(Client& client, bool on, BattleOptions& options);
/// The name under which this device remembers that the player has seen the Auto button come in.
inline constexpr const char* kAutoIntroduced = "AutoBattleUnlockShow";

struct BattleEnd {
  bool won = false;
  // kBattleSideA, kBattleSideB or kBattleDraw.
  int winner = 0;
  // As in BattleResult: "WIPE_OUT", "TIME_OUT", "PLAYER_LEFT" ...
  std::string reason;
};
/// The text for a reason; "" when there is nothing to tell. For some reasons there is another text if the player has
/// lost.
std::string textOfEnd(const Strings& strings, const std::string& reason, bool hasLost);

/// The running battle, for stories, tutorials and lessons. It ends with the battle's screen.
class BattleScreen {
 public:
  virtual const BattleModel& model() const = 0;
  /// The battle waits until resume() was called as often as pause(). In a scripted battle only `asked`, what the player
  /// is to touch, looks playable meanwhile.
  virtual void pause(const Node* asked = nullptr) = 0;
  virtual void resume() = 0;
  /// Whether the player's taps play and aim. A resting finger opens explanations in any case.
  virtual void setTouchEnabled(bool enabled) = 0;
  /// The node of a fighter, or of one of its controls: a card's id, "unique" or "hero". Null if it isn't there.
  virtual Node* find(std::string_view fighter, std::string_view control = {}) = 0;
  /// Fires for every event of the record, when the screen shows that event.
  virtual Signal<const Timeline&, const RecordedEvent&>& told() = 0;
  /// An event of the guide line ("$GUIDE") that the battle's screen leaves to others.
  virtual Signal<const RecordedEvent&>& guided() = 0;
  /// The player leaves the battle, without being asked again.
  virtual void leave() = 0;
  /// Auto plays, and the player watches.
  virtual bool playsItself() const = 0;

 protected:
  ~BattleScreen() = default;
};

struct BattlePlay {
  /// A battle to be fought now; null for a record.
  std::shared_ptr<BattleSession> session = {};
  /// A battle that was fought, to be watched; null if there is a session.
  std::shared_ptr<const BattleRecorder> records = {};
  /// Decides how far the session goes: in a live fight as far as the server has said. Without it the clock decides.
  std::function<std::unique_ptr<BattleDirector>(BattleSession&)> director = {};
  /// Who stands on the left and plays; by default the player of this client, or the first one if that player isn't
  /// there.
  std::string player = {};
  BattleOptions options = {};

  /// Called when the screen is built and nothing has moved yet. Stories and tutorials begin here.
  std::function<void(BattleScreen&)> opened = {};
  /// Called when both teams have entered and the fight is about to begin.
  std::function<void(BattleScreen&)> ready = {};
  /// Called when the battle has its result, while its last moments still play. Not for records.
  std::function<void(BattleSession&)> decided = {};
  /// Called when the player has seen the end, or has left. Without it the result popup shows, and leads `back`.
  std::function<void(const BattleEnd&)> seen = {};
  /// A line that the result popup adds, such as a prize that waits elsewhere.
  std::function<std::string()> remark = {};
  /// Where the player goes after the battle; home by default.
  Route back = {};
  /// Records with a `back` go there as soon as they end. With this they show first who won.
  bool tellsWinner = false;
  /// Rows of "Loading". A random one is shown before the battle; without any the battle opens at once.
  Value loading = {};
  /// The mode's own pause popup. It calls one of the two functions.
  std::function<void(std::function<void()> goOn, std::function<void()> leave)> paused = {};
  /// Called before the player leaves; `answer(false)` makes the player stay.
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

/// Whether the player may begin or watch a fight now, in any mode; if not, a text says why: whoever has called for a
/// duel is expected there as soon as somebody accepts.
bool mayFight(Client& client);

/// Opens a battle. Modes with a view or a scene of their own name it here.
void playBattle(Client& client, BattlePlay play, const View<BattlePlay>& view = kBattleView,
                std::string_view scene = "battleScene");
/// Shows a battle from the records in its report. The player's side stands on the left, if the player took part. False,
/// with a tip, if the player may not watch one now, or these are no records of a battle.
bool watchBattle(Client& client, const Value& records, BattlePlay play = {});
/// Ends the battle's scene. Without a route it goes home.
void leaveBattle(Client& client, Route next = {});

}  // namespace qel
