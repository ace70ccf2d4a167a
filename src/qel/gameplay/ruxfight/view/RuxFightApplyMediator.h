#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/ruxfight/api.h"

namespace qel {

/// Who is on the list, and until when one can come.
class RuxFightApplyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  std::string getBackdrop() const override { return {}; }
  void setupView();
  void refreshView() override;

 private:
  void showTime();
  RuxFightSystem& _system = get<RuxFightSystem>();
};

}  // namespace qel
