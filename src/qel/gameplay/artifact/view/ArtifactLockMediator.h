#pragma once

#include "qel/gameplay/artifact/view/ArtifactPage.h"

namespace qel {

/// A Prop in its crate: a board across it for each thing that it asks for. Met ones hang loose.
class ArtifactLockMediator : public ArtifactPage {
 public:
  using ArtifactPage::ArtifactPage;
  void setupView();
  void refreshView() override;

 private:
  void createAnim();
  void onClickUnLock();
  std::string _shown;
};

}  // namespace qel
