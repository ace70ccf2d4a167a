#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/Node.h"
#include "qel/battle/core/BattleRecords.h"

namespace qel {

/// The card of a hero who can be called: by dragging it onto a free cell, or by a tap.
class HeroCardWidget : public Node {
 public:
  struct Listener {
    std::function<void(HeroCardWidget&, Vec2 at)> dragged;
    std::function<void(HeroCardWidget&, Vec2 at)> dropped;
    std::function<void(HeroCardWidget&)> tapped;
    // A finger rests on the card, to read who the hero is.
    std::function<void(HeroCardWidget&)> held;
    // The finger has gone, and calls nobody.
    std::function<void()> canceled;
  };
  HeroCardWidget(const record::HeroCard& card, int place, const Listener& listener);

  const record::HeroCard& card() const { return _card; }
  const std::string& figure() const { return _card.model.empty() ? _card.proto : _card.model; }
  /// The card's place in the player's list, from 1.
  int place() const { return _place; }
  /// `waiting` is the share of the waiting time that is left; `possible` is whether the hero may come at all now.
  void show(float waiting, bool possible);
  void setHome(Vec2 home);
  void goHome();

  void draw(Renderer& renderer, const Transform& world, const Look& look) override;

 private:
  record::HeroCard _card;
  int _place;
  const Listener& _listener;
  Node* _portrait;
  Vec2 _home;
  float _waiting = 0;
  // The finger that drags the card
  std::optional<int> _carrier;
};

}  // namespace qel
