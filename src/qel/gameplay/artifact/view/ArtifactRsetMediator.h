#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"

namespace qel {

/// Asks before an artifact or its souls are reset: what it costs, and what comes back.
class ArtifactRsetMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const ArtifactRset& data);

 private:
  void confirm(const ArtifactRset& data, const Amounts& price);
};

}  // namespace qel
