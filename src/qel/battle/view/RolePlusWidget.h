#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "engine/Pictures.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

class HandCard;
class Label;
class RoleHead;
class Sprite;

/// One hero's panel at the lower edge: its portrait, its rage, and the cards that it can play.
///
/// A tap plays a card; a card that is drawn up onto the stage is played at the enemy on whom it is dropped. A tap on
/// the portrait, or a stroke upwards, plays the unique skill. A card on which a finger rests shows what it does, and is
/// not played then.
class RolePlusWidget : public Node {
 public:
  struct Context {
    std::function<void(const std::string& role, const std::string& card, std::optional<Vec2> dropped)> playCard;
    std::function<void(const std::string& role)> playUnique;
    /// A finger rests on a card, or on the portrait, whose id is "unique"; an empty id when the finger goes.
    std::function<void(const std::string& role, const std::string& card)> explain;
    /// A skill's picture, and the pattern that marks the cards of its hero.
    std::function<Picture(const std::string&skill)> pictureOf, patternOf;
    std::function<std::string(std::string_view key)> text;
    /// The text above a portrait that can interrupt the rival's combo for this much energy.
    std::function<std::string(double energy)> interrupt;
    std::function<void(std::string_view sound)> play;
    std::function<void(std::string_view key)> say;
  };

  RolePlusWidget(const BattleRoleModel& role, const Context& context);
  const std::string& roleId() const { return _roleId; }

  struct Moment {
    const BattleModel& battle;
    const BattlePlayerModel& player;
    const BattleRoleModel& role;
    // The player only watches, so nothing looks playable.
    bool watched = false;
    // The card or portrait that looks playable even while `watched`; null for none.
    const Node* asked = nullptr;
    /// Whether `thing` must not look playable.
    bool isDark(const Node& thing) const { return watched && &thing != asked; }
    // A card can still be played. Portraits shine less then, because no card can follow a unique skill.
    bool cardsFirst = false;
    // The recipes whose cards get a star.
    std::vector<int> recipes = {};
  };
  void refresh(const Moment& now);
  /// A card by its id, or "unique"; null when it is not there.
  Node* control(std::string_view name);
  /// Where a card is now, on the screen; the panel's middle when it has gone.
  Vec2 cardPlace(std::string_view card) const;
  /// The recipe of a card's star, or 0.
  int recipeOf(std::string_view card) const;
  /// Shakes a card that couldn't be played, or the portrait.
  void refuse(std::string_view card);
  /// A copy of the card, to fly to its hero.
  std::unique_ptr<Node> copyOf(std::string_view card) const;
  /// Whether a card was just dealt, and takes no tap yet.
  bool isDealing() const;
  /// Whether a finger is on one of the cards, or rests anywhere on the panel to read.
  bool isCardHeld() const;

  /// The panel's width for so many cards, in pixels.
  static float widthFor(int cards);
  /// The panel of a fallen hero gives up the room for its cards, because the others need it.
  void makeRoom() {
    if (_hasFallen) setWindows(0);
  }
  /// All cards have just moved. They take no tap for a moment, because that would be meant for another card.
  void protectCards();
  static constexpr float kHeight = 132;
  /// How far a card or portrait stands out that was tapped and is still to be played.
  static constexpr Vec2 kLift{0, 14};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void setWindows(int windows);
  void deal(const std::vector<BattleRoleModel::Card>& cards);
  /// Shows which buff keeps the fighter from playing, and for how long.
  void showLock(const BattleRoleModel& role, double time, bool isLocked);
  HandCard* find(std::string_view card) const;

  // --- fingers, on a card, on the head or between them
  void listen(Node& thing);
  void onFinger(const Node& thing, const Touch& touch);
  void playAt(const Node& thing, const Touch& touch, bool wasRead);
  /// Null if the node is no card.
  HandCard* cardOf(const Node& thing) const;
  /// Whether a finger rests on the node to read what it does.
  bool isRead(const Node& thing) const;
  void explain();

  std::string _roleId;
  const Context& _context;
  std::vector<HandCard*> _cards;
  RoleHead* _head;
  Sprite* _lock;
  Label* _lockTime;
  int _windows = 3;
  // The hero has fallen.
  bool _hasFallen = false;
  // A buff makes the hero's cards more expensive.
  bool _isNumbed = false;
  struct Finger {
    int id;
    const Node* thing;
    bool reads = false;
  };
  // Fingers that are down on the panel, in the order in which they came.
  std::vector<Finger> _fingers;
};

}  // namespace qel
