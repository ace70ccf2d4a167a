#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The last eight as a mobile: who wins is pulled up to the next hook.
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
