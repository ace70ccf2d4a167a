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
    /// Over the cards: a text's key, or words that have none.
    std::function<void(std::string_view key, const Value& params)> say;
  };
  BattleHud(Client& client, Node& view, Data data);

  // --- buttons. A mode hides some, or locks them. What they do is up to the screen, but for the speed
  /// False, and a word about it, while the player may not.
  bool mayPause() const { return isFree(_data.play.options.pauseButton.locked); }
  bool maySwitchAuto() const { return isFree(_data.play.options.autoButton.locked); }
  bool maySkip() const;
  /// Every frame: whoever wants to skip may have to wait.
  void advance(float seconds);
  void showAuto(bool on);
  /// Its button comes in for the first time.
  void introduceAuto(std::function<void()> done);

  // --- how things stand
  /// What only the screen knows.
  struct Moment {
    // The player has to know whose turn it is.
    bool plays = false;
    // And has to watch the rival first.
    bool isTied = false;
    // Cards are just coming, and take no tap yet.
    bool isDealt = false;
    // A Showpiece waits for the cards, or until the player is done with them.
    bool isShowpieceDue = false;
    // The scene ends only when the player says so.
    bool mayStop = false;
    // Or by itself, after so many seconds.
    int goesOnIn = 0;
    // In place of the clock and the teams' bars.
    bool hasLesson = false;
    // Which asks for nothing yet.
    bool hasToWait = false;
  };
  void refresh(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment);
  /// What the costs of the running combo have completed, on a strip that unrolls beside its count: one after
  /// another. Whoever `plays` may see it for the first time.
  void noteRecipe(int recipe, bool left, bool plays);
  /// Those that this fight has brought, in words.
  std::vector<std::string> newRecipes() const;
  /// Numbers and shouts go round what hangs in the corners.
  void keepClear(BattleNumbers& numbers, BattleBubbles& bubbles) const;

 private:
  void showButtons();
  bool isFree(const std::string& locked) const;
  void changeSpeed();
  void showConditions(std::vector<std::string> conditions, const BattleChain& chain);
  /// The turn that does it has ended.
  void refreshChain(const BattlePlayerModel& player);
  void refreshTeams(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshWave(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshTurn(const BattleModel& battle, const BattlePlayerModel& player, const Moment& moment);
  void refreshCombo(const BattlePlayerModel* acting, bool own);
  /// For as long as it takes to read them: they hang before those who stand at the back.
  void openConditions();
  struct Recipe {
    int effect;
    bool left;
    bool isNew;
    std::string words;
  };
  /// The next one, once the last has been read.
  void showRecipe();
  Node& addRecipeStrip(const Recipe& recipe);
  /// Between a combo's count and whatever hangs at the same height.
  float roomBeside(bool own) const;
  /// How far the rivals' count stands aside for the button that shows the goals.
  float besideGoals(bool own) const;
  /// Its count, and the recipes beside it. Whatever else hangs there comes and goes.
  void placeCombo();
  /// Of the combo's count: in a corner where no fighter speaks.
  Vec2 comboPlace(bool own) const;

  const Data _data;
  // Why there is no other speed.
  std::string _speedLock;
  bool _isChainDone = false;
  // Seconds until the player may skip.
  double _skipWait;
  int _count = 0;
  // Whose count it is, or was.
  bool _isComboOwn = false;
  // That are still to be shown: of one side's turn, and new ones.
  std::deque<Recipe> _recipes;
  // The one that is shown is still to be read.
  bool _isReadingRecipe = false;
  // That the player had never seen before this fight.
  std::set<int> _newRecipes;
  int _seconds = -1;
  int _wave = 0;
  std::string _turn;
};

}  // namespace qel
