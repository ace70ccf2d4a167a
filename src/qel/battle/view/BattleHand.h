#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>

#include "qel/base/ScreenPart.h"
#include "qel/battle/controller/BattleLogic.h"
#include "qel/battle/view/BattleGroundLayer.h"
#include "qel/battle/view/BattleOpLayer.h"
#include "qel/battle/view/BattlePacing.h"
#include "qel/battle/view/BattleScreenEffectLayer.h"
#include "qel/battle/view/TapQueue.h"

namespace qel {

class BattleRoleInfoWidget;
class BattleSession;
class BattleSkillInfoWidget;

/// Turns the player's touches on cards, heroes and targets into operations of the battle, and shows what the battle
/// answers. A called hero waits on its cell until it may come; taps on cards and unique skills go to TapQueue. A
/// resting finger opens an explanation.
class BattleHand : public ScreenPart {
 public:
  struct Context {
    BattleModel& model;
    // Null for a record.
    const BattleSession* session;
    std::string player;
    BattleGroundLayer& ground;
    BattleScreenEffectLayer& screen;
    /// Brings an operation to the battle, which answers at once.
    std::function<Outcome(BattleInput)> send;
    /// Auto plays for the player. Of a live fight only the server's battle knows that.
    std::function<bool()> isAuto;
    /// Shows the text of a key above the cards, for as long as it takes to read.
    std::function<void(std::string_view key)> say;
    /// Stores that the player has done `what`, one of Prompter's notes, and needs no hint about it any more.
    std::function<void(std::string_view what)> note;
  };
  BattleHand(Client& client, Node& view, Context context);

  /// The layer with the cards, the energy and the combo bar.
  BattleOpLayer& op() { return _op; }
  void setSize(Size size);
  /// While blocked, nothing can be played and no card looks playable, because a lesson shows something else. A resting
  /// finger still opens explanations.
  void setBlocked(bool blocked);
  bool isBlocked() const { return _isBlocked; }
  /// What the player's fingers do. The battle may wait for them.
  BattlePacing::Hands doing() const;

  /// Aims at an enemy. A tap on the current target plays any card that can be played; during Auto it makes Auto keep
  /// that target. Of a burst of taps on one enemy only the first counts.
  void tapRole(const std::string& role);
  /// Opens the info about a fighter; an empty id closes it.
  void explain(const std::string& role);
  /// A finger rests on a card or a fighter.
  bool reads() const;

  /// Shows what the battle has answered to an operation: the card flies to its hero, or a text says why not.
  void answered(const BattleInput& input, const Outcome& outcome);
  /// Whether a called hero, or a card or unique skill that was tapped, is still to come.
  bool waits() const { return _call || _tapQueue.comesSoon(); }
  /// The taps on cards and unique skills that are still to be played.
  TapQueue& tapQueue() { return _tapQueue; }
  /// Ids of fighters and of their cards that can be played now.
  std::vector<std::pair<std::string, std::string>> playable() const;
  /// The nearest rival and a card, for a newcomer who has to be reminded.
  std::vector<Node*> whatToTouch() const;
  /// Every frame.
  void advance();
  /// Drops the taps that are still to be played, and the called hero.
  void forget();

 private:
  const BattlePlayerModel& own() const { return *_context.model.player(_context.player); }
  BattleOpLayer::Listener listener();
  void playCard(const std::string& role, const std::string& card, std::optional<Vec2> dropped);
  void playUnique(const std::string& role);
  /// Calls a hero to that cell, or to any that is free. On a full stage the hero comes as soon as there is room.
  void callHero(HeroCardWidget& hero, int cell);
  void callHero(HeroCardWidget& hero);
  /// Opens the info about a hero who can be called.
  void explain(const HeroCardWidget& hero);
  /// Opens the info about a card, or with "unique" about a unique skill; an empty id closes it.
  void explain(const std::string& role, const std::string& card);
  Outcome play(const BattleInput& input);
  void tryCall();
  void endCall();
  void refuse(const BattleInput& input, WhyNot why);
  void refuse(WhyNot why);
  void flyCard(const BattleInput& input, RolePlusWidget& panel);
  void playAnyCard();
  void openInfo(const BattleRoleModel& role, Vec2 thing, Vec2 side);
  void placeTip(Node& tip, Vec2 thing, Vec2 side);

  const Context _context;
  TapQueue _tapQueue;
  BattleOpLayer& _op;
  bool _isBlocked = false;
  // The enemy that was tapped last, and the number of that burst of taps.
  std::pair<std::string, int> _aim;
  BattleRoleInfoWidget* _info = nullptr;
  BattleSkillInfoWidget* _skillInfo = nullptr;
  // Calls the hero who waits on its cell. Sent in every frame until the battle accepts it or refuses it for good.
  std::optional<BattleInput> _call;
  // The id of the hero who comes as soon as the stage has room; empty for none.
  std::string _nextHero;
  // The id of the waiting hero that a finger touches on its cell.
  std::string _touchedHero;
};

}  // namespace qel
