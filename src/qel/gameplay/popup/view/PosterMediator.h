#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/popup/api.h"

namespace qel {

/// One poster: a picture or somebody who recommends it, and the way there.
class PosterMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const Poster& poster);

 private:
  void addPaintedButton(const Poster& poster);
};

}  // namespace qel
