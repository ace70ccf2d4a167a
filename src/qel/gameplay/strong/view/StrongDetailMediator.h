#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/strong/api.h"

namespace qel {

/// All ways to grow or earn in one group.
class StrongDetailMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenStrongDetail& data);
  void resumeWithData(const Payload& data) override;

 private:
  void showGroup(int tab);
  void showPage(std::size_t page);
  int _tab = 1;
  std::size_t _page = 0;
};

}  // namespace qel
