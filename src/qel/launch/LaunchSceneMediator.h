#pragma once

#include "qel/base/QelSceneMediator.h"

namespace qel {

/// The first scene, which has the update and login screens.
class LaunchSceneMediator : public QelSceneMediator {
 public:
  using QelSceneMediator::QelSceneMediator;
  std::string getDefaultMusicId() const override { return "Mus_Login_Scene"; }
  void enterScene(const Route& first) override;
};

}  // namespace qel
