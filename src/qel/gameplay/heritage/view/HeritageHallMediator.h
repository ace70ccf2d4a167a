/*
 * Declares the view of one hall, which keeps only the hall's id and looks the model up at each
 * use.
 */
#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/develop/HeritageSystem.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallModel.h"
#include "qel/gameplay/heritage/api.h"

namespace qel {

/// One mask hall: its slots, its skill, and what all masks together give.
class HeritageHallMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenHall& data);
  void didFinishLaunching() override { notifyWaiting("enter_heritageHall_view"); }
  void resumeWithData(const Payload& result) override;
  // The id is all that enterWithData needs to open the same hall again.
  Value linkParameters() const override { return writeFields(OpenHall{_hallId}); }

 private:
  // Dereferences without a check, so _hallId must name an existing hall; enterWithData leaves
  // early if it doesn't.
  const HeritageHallModel& hall() const { return *get<HeritageSystem>().getHallById(_hallId); }
  void refresh();
  void showSlot(std::size_t place, const HeritageSlotModel& slot);
  void showSkill();
  void showAttributes();
  void showTeam();
  std::string _hallId;
};

}  // namespace qel
