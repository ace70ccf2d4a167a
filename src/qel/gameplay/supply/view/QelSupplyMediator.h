#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"

namespace qel {

class CostWidget;
struct SupplyEntry;

/// The popup with a row for each thing that the player missed: first its free share, then the rest and its price.
class QelSupplyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void willBeClosed(Payload& answer) override;

 private:
  void refresh();
  void takeFreeShares();
  void addEntry(const SupplyEntry& entry);

  std::vector<CostWidget*> _costs;
};

}  // namespace qel
