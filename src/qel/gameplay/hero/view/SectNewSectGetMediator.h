#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/hero/api.h"

namespace qel {

/// New sects. Whoever has seen this is not told again that there is something new.
class SectNewSectGetMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const NewSect& data);

 private:
  void addBook(const std::string& id);
};

}  // namespace qel
