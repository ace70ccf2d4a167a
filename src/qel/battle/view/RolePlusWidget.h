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

/// One hero's part of the front of the stage: its head, its flair, and the cards that it can play.
///
/// A tap plays a card; a card that is drawn up onto the stage is played at whom it is dropped on. A tap on the head, or
/// a stroke upwards, fires the unique skill. A card on which a finger rests tells what it does, and is not played then.
class RolePlusWidget : public Node {
 public:
  struct Table {
    std::function<void(const std::string& role, const std::string& card, std::optional<Vec2> dropped)> playCard;
    std::function<void(const std::string& role)> playUnique;
    /// A finger rests on a card; an empty id when it goes.
    std::function<void(const std::string& role, const std::string& card)> explain;
    /// What a skill looks like, and the papers of the hero whose it is.
    std::function<Picture(const std::string&skill)> pictureOf, patternOf;
    std::function<std::string(std::string_view key)> text;
    // What a Showpiece does in the rival's scene, and for how much light.
    std::string interrupt;
    std::function<void(std::string_view sound)> play;
    std::function<void(std::string_view key)> say;
  };

  RolePlusWidget(const BattleRoleModel& role, const Table& table);
  const std::string& roleId() const { return _roleId; }

  struct Moment {
    const BattleModel& battle;
    const BattlePlayerModel& player;
    const BattleRoleModel& role;
    // Nobody plays here.
    bool watched = false;
    // But for this card or portrait.
    const Node* asked = nullptr;
    /// Nothing lights up for somebody who only watches.
    bool isDark(const Node& thing) const { return watched && &thing != asked; }
    // After a Showpiece none can follow, so no portrait outshines them.
    bool cardsFirst = false;
    // Cards that complete one of them carry a star.
    std::vector<int> recipes = {};
  };
  void refresh(const Moment& now);
  /// A card by its id, or "unique"; null when it is not there.
  Node* control(std::string_view name);
  /// Where a card is now, on the screen; the panel's middle when it has gone.
  Vec2 cardPlace(std::string_view card) const;
  /// What a card's star stands for, or 0.
  int recipeOf(std::string_view card) const;
  /// It did not go: the card shakes its head.
  void refuse(std::string_view card);
  /// A copy of the card, to fly to its hero.
  std::unique_ptr<Node> copyOf(std::string_view card) const;
  /// A card has just come, and takes no tap yet.
  bool isDealt() const;
  /// A finger is on one of its cards, or reads what lies beside them.
  bool isCardHeld() const;

  /// As wide as the hero has cards.
  static float widthFor(int cards);
  /// Whoever has fallen leaves the room for cards to the others, when they need it.
  void makeRoom() {
    if (_lying) setWindows(0);
  }
  /// For whom the cards have just moved under the finger: they take no tap before they can have been seen.
  void letCardsBeSeen();
  static constexpr float kHeight = 132;
  /// By this much stands out of the hand what comes next.
  static constexpr Vec2 kLift{0, 14};

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  void setWindows(int windows);
  void deal(const std::vector<BattleRoleModel::Card>& cards);
  /// What keeps the fighter from playing, and for how long.
  void showLock(const BattleRoleModel& role, double time, bool isLocked);
  HandCard* find(std::string_view card) const;

  // --- fingers, on a card, on the head or between them
  void listen(Node& thing);
  void onFinger(const Node& thing, const Touch& touch);
  void playAt(const Node& thing, const Touch& touch, bool wasRead);
  /// Null for whatever is none.
  HandCard* cardOf(const Node& thing) const;
  /// Somebody learns there what it does.
  bool isRead(const Node& thing) const;
  void explain();

  std::string _roleId;
  const Table& _table;
  std::vector<HandCard*> _cards;
  RoleHead* _head;
  Sprite* _lock;
  Label* _lockTime;
  int _windows = 3;
  // Folded
  bool _lying = false;
  bool _stiff = false;
  struct Finger {
    int id;
    const Node* thing;
    bool reads = false;
  };
  // That are down, in the order in which they came.
  std::vector<Finger> _fingers;
};

}  // namespace qel
