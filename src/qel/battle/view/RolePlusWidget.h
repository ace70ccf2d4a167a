#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/widgets/Showpiece.h"
#include "engine/widgets/SkillCardWidget.h"
#include "qel/battle/view/BattleControls.h"

namespace qel {

class Bar;
class Label;
class Sprite;

/// One hero's part of the front of the stage: its head, its flair, and the cards that it can play.
///
/// A tap plays a card; a card that is drawn up onto the stage is played at whom it is dropped on. A tap on the head, or
/// a stroke upwards, fires the unique skill. A card on which a finger rests tells what it does, and is not played then.
class RolePlusWidget : public Node {
 public:
  struct Listener {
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

  RolePlusWidget(const BattleRoleModel& role, const Listener& listener);
  const std::string& roleId() const { return _roleId; }

  struct Moment {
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
  void refresh(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
               const Moment& moment);
  /// A card by its id, or "unique"; null when it is not there.
  Node* control(std::string_view name);
  /// Where a card is now, on the screen; the panel's middle when it has gone.
  Vec2 cardPlace(std::string_view card) const;
  /// It did not go: the card shakes its head.
  void refuse(std::string_view card);
  /// A copy of the card, to fly to its hero.
  std::unique_ptr<Node> copyOf(std::string_view card) const;
  /// A finger rests on one of its cards.
  bool isCardHeld() const { return _held; }

  /// As wide as the hero has cards.
  static float widthFor(int cards);
  /// Whoever has fallen leaves the room for cards to the others, when they need it.
  void makeRoom() {
    if (_lying) setWindows(0);
  }
  /// For whom the cards have just moved under the finger: they take no tap before they can have been seen.
  void letCardsBeSeen();
  static constexpr float kHeight = 132;

  bool onTouch(const Touch& touch) override;
  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  struct Slot {
    SkillCardWidget* card;
    // A star
    Node* recipe;
    // It can't be played, whatever there is.
    Sprite* seal;
    std::string id;
    // Costs more than there is.
    bool dear = false;
    // Was tapped, and comes by itself.
    bool promised = false;
  };
  void addSlots();
  void listen();
  void setWindows(int windows);
  void refreshPortrait(const BattleModel& battle, const BattlePlayerModel& player, const BattleRoleModel& role,
                       const Moment& moment);
  /// Answers why the card stays where it is.
  WhyNot refreshCard(Slot& slot, const BattleModel& battle, const BattlePlayerModel& player,
                     const BattleRoleModel& role, const Moment& moment);
  /// What keeps the fighter from playing, and for how long.
  void showLock(const BattleRoleModel& role, double time, bool isLocked);
  void deal(const std::vector<BattleRoleModel::Card>& cards);
  static void letBeSeen(SkillCardWidget& card);
  /// The finger has left it; false when it was not there to read.
  bool endReading(const Node& thing);
  void onCardTouch(Slot& slot, const Touch& touch);
  Vec2 slotPlace(std::size_t index) const;
  const Slot* find(std::string_view card) const;

  std::string _roleId;
  const Listener& _listener;
  Showpiece* _portrait;
  Bar* _flair;
  Label* _ready;
  Sprite* _lock;
  Label* _lockTime;
  std::vector<Slot> _slots;
  // Folded
  bool _lying = false;
  // Its showpiece waits for the player's turn.
  bool _rests = false;
  // It was tapped, and comes by itself.
  bool _promised = false;
  // Its flair, so that this is heard once.
  bool _full = false;
  bool _stiff = false;
  // On which a finger rests to read what it does.
  const Node* _read = nullptr;
  bool _held = false;
  // Whose head shows
  std::string _figure;
  int _windows = 3;
};

}  // namespace qel
