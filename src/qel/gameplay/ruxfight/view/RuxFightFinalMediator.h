#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The fights of the last eight players as a tree: the winner moves up to the next place.
class RuxFightFinalMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void refreshTimeView();
  void showPlayer(Node& slot, const RuxFightPlayer* player, int result);
  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
