#pragma once

#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel {

/// The hall as a scene of its own, for links that lead here from anywhere. Whoever leaves it goes home.
class CampWarSceneMediator : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  void onEmpty() override { client().switchScene("mainScene", Route::to(kHomeView)); }
};

}  // namespace qel
