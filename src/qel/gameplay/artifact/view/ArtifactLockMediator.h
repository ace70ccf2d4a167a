#pragma once

#include "qel/gameplay/artifact/view/ArtifactPage.h"

namespace qel {

/// A locked artifact, with a board across it for each condition. Boards of conditions that are met hang loose.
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
