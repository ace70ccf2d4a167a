/*
 * Declares the popup that shows the boxes of one activity. The base class does the drawing and
 * calls the overrides below, which answer from the activity with the id _id.
 */
#pragma once

#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/recruit/model/LimitHeroUpActivity.h"
#include "qel/gameplay/recruit/view/RecruitHeroBoxMediator.h"

namespace qel {

inline constexpr Popup<OpenActivity> kLimitHeroBoxView{"LimitHeroBoxView"};

/// The reward boxes for many draws in a LimitHeroUpActivity.
class LimitHeroBoxMediator : public RecruitHeroBoxMediator {
 public:
  using RecruitHeroBoxMediator::RecruitHeroBoxMediator;
  void enterWithData(const OpenActivity& data);

 private:
  // Null if _id leads to no LimitHeroUpActivity. It is looked up at each call, so callers check it
  // each time, as draws() does by falling back to 0.
  const LimitHeroUpActivity* activity() const;
  int draws() const override { return activity() ? activity()->getDrawTimes() : 0; }
  std::vector<Recruit::Box> boxes() const override;
  std::string timeText() const override { return get<ActivitySystem>().getTimeLeftText(_id); }
  const char* boxText() const override { return "TLU_BoxDesc"; }
  void openBox(const Recruit::Box& box) override;
  std::string _id;
};

}  // namespace qel
