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

/// The front of the stage, where the player's hands are: energy, a panel for each hero, the combo's bar, and the heroes
/// who wait. As large as the screen.
class BattleOpLayer : public Node {
 public:
  struct Listener {
    RolePlusWidget::Table panel;
    HeroCardWidget::Listener hero;
    std::function<void()> otherHeroes;
  };
  explicit BattleOpLayer(Listener listener);

  void refresh(const BattleModel& battle, const BattlePlayerModel& player);
  /// On a sign between the cards and everybody's feet.
  void say(std::string_view words);
  /// Cards have just come, and take no tap yet.
  bool isDealt() const;
  /// A finger rests on a card.
  bool isCardHeld() const;
  RolePlusWidget* panel(std::string_view role);
  /// A card of a fighter by its id, "unique", or the "hero" card that would bring it. Null when it is not there.
  Node* control(std::string_view role, std::string_view name);
  BattleEnergyBar& energy() { return *_energy; }
  ComboProgressBar& comboBar() { return *_bar; }
  /// Nobody plays here: the battle runs by itself, or is a record.
  void setPassive(bool passive) { _passive = passive; }
  /// But for this card or face.
  void setAsked(const Node* asked) { _asked = asked; }
  const Node* asked() const { return _asked; }
  /// Whether cards that complete a recipe carry a star.
  void markRecipes(bool marks) { _marksRecipes = marks; }
  void showBar(bool shown) { _showsBar = shown; }
  /// Shouts go round those who wait.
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
  // Of them, as they were placed.
  float _placedWidths = 0;
  std::vector<HeroCardWidget*> _heroes;
  // Shows other heroes who wait.
  Button* _others;
  // Whom the heroes' cards show.
  std::vector<std::string> _waiting;
  bool _passive = false;
  const Node* _asked = nullptr;
  bool _marksRecipes = true;
  bool _showsBar = true;
};

}  // namespace qel
