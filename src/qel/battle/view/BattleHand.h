#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "qel/base/ScreenPart.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/Patience.h"
#include "qel/battle/view/Promises.h"

namespace qel {

class BattleRoleInfoWidget;
class BattleSession;
class BattleSkillInfoWidget;

/// What the player does with cards, heroes and targets: asks the battle, and shows its answer. A hero who was called
/// waits on its cell until it may come; for cards and Showpieces see Promises. Where a finger rests, it reads.
class BattleHand : public ScreenPart {
 public:
  struct Table {
    BattleModel& model;
    // Null for a record.
    const BattleSession* session;
    std::string player;
    BattleGroundLayer& ground;
    BattleScreenEffectLayer& screen;
    /// Brings an operation to the battle, which answers at once.
    std::function<Outcome(BattleInput)> send;
    /// A text's key: over the cards, for as long as it takes to read.
    std::function<void(std::string_view key)> say;
    /// The player has done, for the first time or once more, what a note of Prompter is about.
    std::function<void(std::string_view what)> note;
  };
  BattleHand(Client& client, Node& view, Table table);

  /// Its cards, and whatever else lies at the front of the stage.
  BattleOpLayer& op() { return _op; }
  void setSize(Size size);
  /// While a lesson shows something else, nothing can be played, nor looks as if it could. A finger still reads.
  void setTied(bool tied);
  bool isTied() const { return _isTied; }
  Patience::Hands doing() const;

  /// Aims at an enemy; a tap on the one that is aimed at already plays whatever goes. A burst does one of both, once.
  void tapRole(const std::string& role);
  /// Who somebody is, or without a name nobody.
  void explain(const std::string& role);
  /// A finger rests on a card or a fighter.
  bool reads() const;

  /// The battle has spoken: a card flies to its hero, or tells why it stays.
  void answered(const BattleInput& input, const Outcome& outcome);
  /// Somebody was called, or something tapped ahead, and comes in a moment.
  bool waits() const { return _call || _promises.comesSoon(); }
  /// What was tapped ahead.
  Promises& promises() { return _promises; }
  /// Fighters and those of their cards that can be played now.
  std::vector<std::pair<std::string, std::string>> playable() const;
  /// The nearest rival and a card, for a newcomer who has to be reminded.
  std::vector<Node*> whatToTouch() const;
  /// Every frame.
  void advance();
  void forget();

 private:
  const BattlePlayerModel& own() const { return *_table.model.player(_table.player); }
  BattleOpLayer::Listener listener();
  void playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped);
  void playUnique(const std::string& role);
  void callHero(HeroCardWidget& hero, int cell);
  /// What a card does, or with "unique" a Showpiece; without an id nothing.
  void explain(const std::string& role, const std::string& card);
  Outcome play(const BattleInput& input);
  void tryCall();
  void endCall();
  void refuse(const BattleInput& input, WhyNot why);
  void refuse(WhyNot why);
  void fly(const BattleInput& input, RolePlusWidget& panel);
  void playAnyCard();
  void placeTip(Node& tip, Vec2 thing, Vec2 side);

  const Table _table;
  Promises _promises;
  BattleOpLayer& _op;
  bool _isTied = false;
  // On whom the last tap fell, and in which burst.
  std::pair<std::string, int> _aim;
  BattleRoleInfoWidget* _info = nullptr;
  BattleSkillInfoWidget* _skillInfo = nullptr;
  // Of a hero who waits on its cell.
  std::optional<BattleInput> _call;
  // Whom a finger has taken up on its cell.
  std::string _newcomer;
};

}  // namespace qel
