#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/widgets/Bar.h"
#include "qel/base/BaseWidget.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

struct Touch;

/// What a cell of the layout "GridHeroCell" shows of a fighter.
struct BattleFace {
  // The hero whose head is shown.
  std::string hero;
  // The quality as heroes have it: 31 is blue.
  int quality = 10;
  // The share of health that is left. At 0 the hero can't fight.
  double hp = 1;
  // Pictures in two corners of the cell, or "": the hero's type, and a sign that the mode chooses.
  std::string kind, sign;
  // The team's leader, marked with a star, who can't be taken out of the team.
  bool leads = false;
  // The level and the stars are only shown in a list with `showLevels`, and where the player chooses between several
  // parties of enemies.
  int level = 0, star = 0;
};
void showFace(World& world, Node& cell, const BattleFace& face, bool withHp);
/// The colour of a fighter's health, by the share that is left.
Bar::Kind healthKind(World& world, double share);

/// Sets up the team before a fight on a map of cells. The player drags heroes from the list into the six places, from
/// place to place, and back. A tap puts a hero into a free place or takes him out. The mode decides how strong a hero
/// is and who may fight.
///
///   _team = &bindWidget<BattleTeamWidget>(view(), {.heroes = ids, .face = [this](const std::string& id) { ... },
///                                                  .changed = [this] { refreshFighterInfo(); }});
///
/// The screen's layout has "my_team" and "enemy_team", each with the places member1 to member6, and the layout
/// "GridHeroList" as "hero_list".
class BattleTeamWidget : public BaseWidget {
 public:
  struct Data {
    // The heroes to choose from, the best first.
    std::vector<std::string> heroes;
    // Returns how a hero is shown.
    std::function<BattleFace(const std::string& hero)> face;
    // Called when the player has changed the team.
    std::function<void()> changed;
    /// For modes with a view of their own for each place: shows the place with a hero, or with nobody when `hero` is
    /// "". Returns the node that can be dragged. Its child "hero" is the figure, whose feet are at the child's
    /// position.
    std::function<Node&(Node& place, const std::string& hero)> showPlace;
    /// Makes the node of a hero who is being dragged. Only needed with `showPlace`; otherwise his cell from the list is
    /// dragged.
    std::function<Node&(const std::string& hero)> makeDragged;
    /// Called when a hero is tapped. Without it, a tap puts the hero into the team or takes him out.
    std::function<void(const std::string& hero)> heroTapped;
    // How many waves the team has; each has six places.
    int waves = 1;
    bool showHp = true;
    // Whether the list tells each hero's level and stars.
    bool showLevels = false;
  };
  BattleTeamWidget(Client& client, Node& view, Data data);

  const Team& team() const { return _team; }
  /// Shows another team, without calling `changed`.
  void setTeam(const Team& team);
  /// Sorts the list: heroes in the team come first. Dragging alone never sorts it, because a hero could move away under
  /// the player's finger.
  void sortList();
  /// The shown wave, from 1.
  int wave() const { return _wave; }
  void showWave(int wave);
  /// Shows the enemies by their places, from 1 to 6.
  void showEnemies(const std::map<int, BattleFace>& enemies);
  /// Lets both teams and the list slide in when the screen opens. The player can use them meanwhile.
  void slideIn();
  /// Call this when the health of heroes may have changed.
  void refresh();

 private:
  /// The heroes of the shown wave, by place.
  const Team::Places& places() const;
  void showMembers();
  void showList();
  /// Shows a hero in a row of the list.
  void showListed(Node& listed, const BattleFace& face);
  /// The node of a place of the player's team.
  Node& member(int place) const;
  Node& addCell(Node& place, const std::string& hero);
  void setHeroShown(Node& node, bool shown);

  void onTouch(const std::string& hero, int from, Node& node, const Touch& touch);
  void moveDragged(const std::string& hero, Vec2 at);
  /// Shows what would happen if the player dropped the hero at `at`.
  void preview(const std::string& hero, int from, Node& node, Vec2 at);
  void endPreview();
  /// Ends a drag without effect.
  void endDrag();
  /// The place at a point of the screen; 0 for none, and for the place `from`.
  int placeAt(Vec2 at, int from) const;
  void drop(const std::string& hero, int from, Vec2 finger);
  void toggle(const std::string& hero, int from);
  void put(const std::string& hero, int from, int to);
  void takeOut(int from);
  void edit(const std::function<void(Team::Places& places)>& change);

  const Data _data;
  // The heroes in the order of the list.
  std::vector<std::string> _listed;
  Team _team;
  int _wave = 1;
  // The node under the player's finger, or null when no hero is being dragged, and the finger that does.
  Node* _dragged = nullptr;
  int _finger = 0;
  // The way from the finger to the feet of the figure that is being dragged.
  Vec2 _toFeet;
  // The place for which a preview is shown; 0 for none.
  int _previewed = 0;
  // Moves everything back that the preview has moved; empty when there is no preview.
  std::function<void()> _undoPreview;
};

}  // namespace qel
