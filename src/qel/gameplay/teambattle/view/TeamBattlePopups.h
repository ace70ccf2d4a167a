#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"

namespace qel {

/// The hero that the player lends to the team. Nobody stands there twice.
class TeamBattleHeroMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void onClickOnTeam(const std::string& hero);
  std::vector<std::string> _list;
};

/// What the player's hero brings along. Each gift is there once.
class TeamBattleBuffMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}

 private:
  void onClickSelect(std::size_t index);
  void refresh();
  std::vector<std::string> _buffIds;
  std::size_t _curSelectIndex = 0;
};

/// Friends who are here, and neighbours. One tap asks them.
class TeamBattleInviteMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void show(const Value& players);
  Value _players;
};

/// Four boxes in any order, and one is the player's. Until it is open nobody leaves without a look at the lid.
class TeamBattleDoneMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;

 private:
  void refresh();
  void onClickBox(int index);
  std::vector<int> _order;  // the box in each place
};

/// The heroes beside whom the player has fought, by their roles, and what each of them gives.
class TeamBattleCollectMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  void refresh();
  std::vector<TeamBattleCollect> page(int tab) const;
  void fill(Node& cell, const TeamBattleCollect& entry);
  int _tab = 1;
};

}  // namespace qel
