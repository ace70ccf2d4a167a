#pragma once

#include <deque>
#include <functional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "qel/base/BaseWidget.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/api.h"

namespace qel {

class BattleBubbles;
class BattleClock;
class BattleNumbers;

/// The upper edge of a battle: its buttons, time, how both teams fare, the rival's energy, the running combo, and what
/// it takes to win.
class BattleHud : public BaseWidget {
 public:
  struct Data {
    const BattlePlay& play;
    BattleClock& clock;
    /// Shows a text above the cards: `key` is its key, or the text itself.
    std::function<void(std::string_view key, const Value& params)> say;
  };
  BattleHud(Client& client, Node& view, Data data);

  // --- buttons. BattleOptions hide and lock them. BattleMainMediator carries out pause, Auto and skipping
  /// Whether the button may be used. If not, a text says why.
  bool mayPause() const { return checkUnlocked(_data.play.options.pauseButton.locked); }
  bool maySwitchAuto() const { return checkUnlocked(_data.play.options.autoButton.locked); }
  bool maySkip() const;
  /// Every frame. Counts down the seconds until the player may skip.
  void advance(float seconds);
  void showAuto(bool on);
  /// Shows the Auto button for the first time, with an animation.
  void introduceAuto(std::function<void()> done);

  // --- the state of the battle
  /// What refresh() needs to know beside the model.
  struct Moment {
    // The player takes part and the battle isn't paused, so a sign tells whose turn it is.
    bool showsTurn = false;
    // A lesson lets the player play nothing, so the sign tells of the rival's turn.
    bool isBlocked = false;
    // Cards are being dealt, and take no tap yet.
    bool isDealing = false;
    // A tapped unique skill waits until no card can be played, or until the player taps "Done".
    bool hasDelayedUnique = false;
    // The battle waits for the player, and a button lets it go on.
    bool waitsForPlayer = false;
    // Seconds until the battle goes on by itself; 0 when it waits for the player.
    int goesOnIn = 0;
    // A lesson is shown in place of the clock and the teams' bars.
    bool hasLesson = false;
    // The lesson asks for nothing that the player could do now.
    bool hasToWait = false;
  };
  void refresh(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment);
  /// Shows a recipe that the running combo has completed, on a strip beside the combo's count. Several are shown one
  /// after another. `isOwn`: it is the player's combo, so a recipe that the player didn't know is shown as new.
  void noteRecipe(int recipe, bool left, bool isOwn);
  /// Texts of the recipes that the player has found for the first time in this fight.
  std::vector<std::string> newRecipes() const;
  /// Keeps numbers, shouts and speech balloons off the signs of the hud.
  void keepClear(BattleNumbers& numbers, BattleBubbles& bubbles) const;

 private:
  void showButtons();
  /// Whether `locked` is empty. If not, shows it, because it says why a button can't be used.
  bool checkUnlocked(const std::string& locked) const;
  void changeSpeed();
  void showConditions(std::vector<std::string> conditions, const BattleChain& chain);
  /// Marks the chain as done when a combo has ended that played exactly its costs.
  void refreshChain(const BattlePlayerModel& player);
  void refreshTeams(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshWave(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshTurn(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment);
  void refreshCombo(const BattlePlayerModel* acting, bool own);
  /// Shows the conditions for some seconds only, because they cover the fighters at the back.
  void openConditions();
  struct Recipe {
    int effect;
    bool left;
    bool isNew;
    std::string words;
  };
  /// Shows the next recipe, once the last one has been read.
  void showRecipe();
  Node& addRecipeStrip(const Recipe& recipe);
  /// How wide a recipe's strip can be between the combo's count and the next sign at the same height, in pixels.
  float roomBeside(bool own) const;
  /// How far the rival's count moves aside for the button that shows the conditions, in pixels.
  float asideForConditions(bool own) const;
  /// Places the combo's count and the recipes beside it. Called in every frame, because the signs around them come and
  /// go.
  void placeCombo();
  /// Where the combo's count hangs, in a corner where no fighter speaks.
  Vec2 comboPlace(bool own) const;

  const Data _data;
  // Why the speed can't be changed, as a text; empty when it can.
  std::string _speedLock;
  bool _isChainDone = false;
  // Seconds until the player may skip.
  double _skipWait;
  // The number of skills in the running combo, as the screen shows it.
  int _count = 0;
  // Whether the count on the screen is that of the player's combo.
  bool _isComboOwn = false;
  // Recipes still to be shown. When the other side completes one, only new ones stay.
  std::deque<Recipe> _recipes;
  // The recipe on the screen hasn't been there long enough to be read.
  bool _isReadingRecipe = false;
  // Recipes that the player had never found before this fight.
  std::set<int> _newRecipes;
  // What the screen shows now: the seconds on the clock, the rival's wave, and the text that tells whose turn it is.
  int _seconds = -1;
  int _wave = 0;
  std::string _turnText;
};

}  // namespace qel
