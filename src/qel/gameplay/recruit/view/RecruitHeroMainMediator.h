#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

class TabBtnWidget;
class TopInfoWidget;

/// The recruiting screen, with the page of the pools that are always open. Each activity that has pools of its own is a
/// tab beside it.
class RecruitHeroMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const RecruitHero& data);
  void resumeWithData(const Payload& result) override;
  std::string getBackdrop() const override { return ""; }

  /// A page hides the panels while it reveals rewards. Then it has the whole screen, and the player can't leave. An
  /// activity that ends in the meantime keeps its tab until the panels are back.
  void setPanels(bool shown);
  void onBack() override;

 private:
  /// The ids of the activities that get a tab: of each kind the first one that runs now.
  std::vector<std::string> findActivities() const;
  void buildTabs(const std::string& first);
  void renewTabs();
  void showTab(int tab);
  void showTime();

  TopInfoWidget* _top = nullptr;
  TabBtnWidget* _tabs = nullptr;
  // The ids of the activities, in the order of their tabs.
  std::vector<std::string> _activities;
  // The id of the activity that is shown; "" for the pools that are always open.
  std::string _shown;
  // Whether an activity with a tab is over, so that the tabs have to be built anew.
  bool _outdated = false;
};

}  // namespace qel
