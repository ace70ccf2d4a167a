/*
 * Feeds the box popup of the base class from an activity instead of the weekly draws, and closes
 * it when that activity closes.
 */
#include "qel/gameplay/recruit/view/LimitHeroBoxMediator.h"

namespace qel {

void LimitHeroBoxMediator::enterWithData(const OpenActivity& data) {
  _id = data.activityId;
  // The base class calls boxes(), draws() and timeText() in here, and these read _id, so _id has
  // to be set first.
  RecruitHeroBoxMediator::enterWithData();
  if (activity())
    setText("main.what", text("TLU_ExtraReward_UI1", Value::map({{"TLUName", activity()->getTabName()}})));
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent& closed) {
    if (closed.activityId == _id) close();
  });
}

const LimitHeroUpActivity* LimitHeroBoxMediator::activity() const {
  return dynamic_cast<const LimitHeroUpActivity*>(get<ActivitySystem>().getActivityById(_id));
}

std::vector<Recruit::Box> LimitHeroBoxMediator::boxes() const {
  return activity() ? activity()->getTimesBoxList() : std::vector<Recruit::Box>();
}

void LimitHeroBoxMediator::openBox(const Recruit::Box& box) {
  // The request names a box by its place, counted from 0, and not by its number of draws: the
  // third box sends 2.
  int place = 0;
  for (const Recruit::Box& other : boxes()) {
    if (other.times == box.times) break;
    ++place;
  }
  get<ActivitySystem>().requestDoActivity(
      _id, Value::map({{"doActivityType", LimitHeroUpActivity::kTakeBox}, {"rewardRank", place}}),
      bind([this](const Value& answer) { get<ActivitySystem>().showRewards(answer); }));
}

}  // namespace qel
