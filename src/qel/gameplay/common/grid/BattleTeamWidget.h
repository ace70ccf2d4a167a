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

/// A fighter as a cell of the layout "GridHeroCell" shows it.
struct BattleFace {
  // Whose head
  std::string hero;
  // As heroes have it: 31 is blue.
  int quality = 10;
  // The share that is left; folded at 0.
  double hp = 1;
  // Pictures in the corners, or "": Guard, Striker or Trickster, and what else matters here.
  std::string kind, sign;
  // Has a star, and can't be left out.
  bool leads = false;
  // Told where there is room for them
  int level = 0, star = 0;
};
void showFace(World& world, Node& cell, const BattleFace& face, bool withHp);
/// The colour of a fighter's health, by the share that is left.
Bar::Kind healthKind(World& world, double share);

/// The team before a fight on a map of patches: heroes are dragged from the company into the six places, about them,
/// and back. A tap does the same without a choice of place. What a hero is worth, and who may fight, is the mode's to
/// say.
///
///   _team = &bindWidget<BattleTeamWidget>(view(), {.heroes = ids, .face = [this](const std::string& id) { ... },
///                                                  .changed = [this] { refreshFighterInfo(); }});
///
/// The screen's layout has "my_team" and "enemy_team", each with the places member1 to member6, and the layout
/// "GridHeroList" as "hero_list".
class BattleTeamWidget : public BaseWidget {
 public:
  struct Data {
    // The company, the best first.
    std::vector<std::string> heroes;
    std::function<BattleFace(const std::string& hero)> face;
    // By the player
    std::function<void()> changed;
    /// How a screen of its own shows a place, where "" is nobody; otherwise it has a cell. Returns what can be dragged:
    /// its child "hero" is whoever stands there, with his feet at its position.
    std::function<Node&(Node& place, const std::string& hero)> stand;
    /// How he looks in the hand, where "stand" is given; otherwise as a cell.
    std::function<Node&(const std::string& hero)> lift;
    /// In place of moving the hero, what a tap on him in the list does.
    std::function<void(const std::string& hero)> look;
    int waves = 1;
    bool showHp = true;
  };
  BattleTeamWidget(Client& client, Node& view, Data data);

  const Team& team() const { return _team; }
  /// Somebody else has chosen: nobody hears of it.
  void setTeam(const Team& team);
  /// Whoever is on stage leads the list. Dragging never moves anybody there under the player's finger.
  void sortList();
  int wave() const { return _wave; }
  void showWave(int wave);
  /// By place, from 1 to 6.
  void showEnemies(const std::map<int, BattleFace>& enemies);
  /// Both teams slide into their places, and the company comes one after another. Nobody has to wait for it.
  void enter();
  /// What a fighter has left may have changed.
  void refresh();

 private:
  const Team::Places& places() const;
  void showMembers();
  void showList();
  Node& member(int place) const;
  Node& addCell(Node& place, const std::string& hero);
  void showStanding(Node& node, bool shown);

  void onTouch(const std::string& hero, int from, Node& node, const Touch& touch);
  void carry(const std::string& hero, Vec2 at);
  /// What letting go here would do.
  void preview(const std::string& hero, int from, Node& node, Vec2 at);
  void endPreview();
  /// Of another place than `from`; 0 for none.
  int placeAt(Vec2 at, int from) const;
  void drop(const std::string& hero, int from, Vec2 finger);
  void toggle(const std::string& hero, int from);
  void put(const std::string& hero, int from, int to);
  void takeOut(int from);
  void edit(const std::function<void(Team::Places& places)>& change);

  const Data _data;
  // The company, as the list shows it.
  std::vector<std::string> _listed;
  Team _team;
  int _wave = 1;
  Node* _carried = nullptr;
  // From the finger to the feet of whoever was taken by the body.
  Vec2 _toFeet;
  // The place that the preview shows.
  int _over = 0;
  // Ends the preview
  std::function<void()> _putBack;
};

}  // namespace qel
