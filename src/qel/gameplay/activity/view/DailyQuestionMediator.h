#pragma once

#include "qel/gameplay/activity/view/ActivityPages.h"

namespace qel {

/// Today's question, with its answers as cards. Once answered it says what was right, if anything was.
class DailyQuestionMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void answer(const std::string& answerId);
};

}  // namespace qel
