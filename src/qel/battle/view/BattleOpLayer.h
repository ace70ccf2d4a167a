#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "qel/battle/view/BattleEnergyBar.h"
#include "qel/battle/view/ComboProgressBar.h"
#include "qel/battle/view/HeroCardWidget.h"
#include "qel/battle/view/RolePlusWidget.h"

namespace qel {

class BattleNumbers;
class Button;
class Panel;

/// The player's controls at the lower edge: energy, a panel for each hero, the combo bar, and cards of heroes who can
/// be called. As large as the screen.
class BattleOpLayer : public Node {
 public:
  struct Listener {
    RolePlusWidget::Context panel;
    HeroCardWidget::Listener hero;
    std::function<void()> otherHeroes;
  };
  explicit BattleOpLayer(Listener listener);

  void refresh(const BattleModel& battle, const BattlePlayerModel& player);
  /// Shows a text on a sign above the cards; an empty one hides the sign.
  void say(std::string_view words);
  /// Whether a card was just dealt, and takes no tap yet.
  bool isDealing() const;
  /// A finger rests on a card.
  bool isCardHeld() const;
  RolePlusWidget* panel(std::string_view role);
  /// A control of a fighter: a card by its id, "unique" for the portrait, or "hero" for the card that calls the
  /// fighter. Null if there is none.
  Node* control(std::string_view role, std::string_view name);
  BattleEnergyBar& energy() { return *_energy; }
  ComboProgressBar& comboBar() { return *_bar; }
  /// While passive, no card looks playable, because the player can only watch.
  void setPassive(bool passive) { _passive = passive; }
  /// The card or portrait that looks playable even while passive, because a script asks for it; null for none.
  void setAsked(const Node* asked) { _asked = asked; }
  const Node* asked() const { return _asked; }
  /// Whether cards that complete a recipe carry a star.
  void markRecipes(bool marks) { _marksRecipes = marks; }
  void showBar(bool shown) { _showsBar = shown; }
  /// Keeps numbers and shouts off the cards of heroes who can be called.
  void keepClear(BattleNumbers& numbers) const;

  Node& setSize(Size size) override;

 private:
  void refreshPanels(const BattleModel& battle, const BattlePlayerModel& player);
  void refreshHeroes(const BattleModel& battle, const BattlePlayerModel& player);
  RolePlusWidget* addPanel(const BattleModel& battle, const BattleRoleModel& role);
  void placePanels();
  float panelWidths() const;
  Vec2 heroPlace(int place) const;

  const Listener _listener;
  BattleEnergyBar* _energy;
  ComboProgressBar* _bar;
  Panel* _sign;
  Label* _words;
  std::vector<RolePlusWidget*> _panels;
  // The width of all panels when they were placed last.
  float _placedWidths = 0;
  std::vector<HeroCardWidget*> _heroes;
  // Exchanges the hero cards for those of other heroes.
  Button* _others;
  // The hero on each card that is shown; "" for an empty place.
  std::vector<std::string> _heroIds;
  bool _passive = false;
  const Node* _asked = nullptr;
  bool _marksRecipes = true;
  bool _showsBar = true;
};

}  // namespace qel
