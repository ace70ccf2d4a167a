#pragma once

#include <functional>
#include <string>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/ClubArenaSystem.h"

namespace qel {

/// The rules of the club arena, and the rewards for the clubs' ranks.
class ClubArenaRuleMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override {}
  void onBack() override { close(); }

 protected:
  void addTitle(const char* key);
  void addText(const std::string& markup);
  /// Calls `add` for each of `count` rows, a few at a time, so that a long list opens without delay.
  void addSlowly(std::size_t count, std::function<void(std::size_t)> add);
  Node& addRewards(const std::string& rank, const Rewards& rewards);
  Node& rows();
  ClubArenaSystem& _system = get<ClubArenaSystem>();

 private:
  std::size_t _addedRows = 0;
};

}  // namespace qel
