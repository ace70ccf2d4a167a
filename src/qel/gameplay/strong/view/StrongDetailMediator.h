#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/strong/api.h"

namespace qel {

/// All ways of one group.
class StrongDetailMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenStrongDetail& data);

 private:
  void showGroup(int tab);
};

}  // namespace qel
