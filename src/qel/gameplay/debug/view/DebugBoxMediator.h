#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/debug/api.h"

namespace qel {

/// All entries in a list, beside it what the chosen one asks for. It stays open, since makers seldom need one alone.
class DebugBoxMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();

 private:
  void choose(int row);
  void fire();

  std::vector<DebugViewTemplate> _entries = get<DebugBox>().entries();
  std::size_t _chosen = 0;
};

}  // namespace qel
