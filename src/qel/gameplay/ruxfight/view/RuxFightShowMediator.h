#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// The three best players, each on a poster.
class RuxFightShowMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  RuxFightSystem& _system = get<RuxFightSystem>();
  // The role ids on the posters.
  std::vector<std::string> _winners;
};

}  // namespace qel
