#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"

namespace qel {

class TableView;

/// The screen with all stops so far: what each earns, how many of its boss's fights are won, and a button that sends
/// the heroes there.
class AdventureMapMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();

 private:
  const AdventureStage& stage() const { return get<AdventureSystem>().stage(); }
  TableView& stopList() const;
  void refresh();
  void fill(Node& cell, const std::string& point);
  void go(const std::string& point);
  std::vector<std::string> _points;
};

}  // namespace qel
