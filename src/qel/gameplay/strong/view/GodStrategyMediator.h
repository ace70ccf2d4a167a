#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"

namespace qel {

/// Articles by other players, and one of them opened.
class GodStrategyMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void onBack() override;

 private:
  void read(const Value& article);
  std::string markupOf(const std::string& key) const;
};

}  // namespace qel
