#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/view/ClubViews.h"

namespace qel {

/// Who hits hardest, or which clubs were first.
class ClubBossRankMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ClubBossRank& data);

 private:
  void ask(int first, int last, std::function<void(std::optional<int>)> came);
  void fill(Node& row, const Value& entry);
  ClubBossSystem& _system = get<ClubBossSystem>();
  ClubBossRank _data;
  std::vector<Value> _rows;
  Value _own;
};

}  // namespace qel
