#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/recruit/api.h"

namespace qel {

class TabBtnWidget;
class TopInfoWidget;

/// Recruiting. Its page with the pools that are always open fills it; while an activity has pools of its own, that is a
/// tab beside it.
class RecruitHeroMainMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const RecruitHero& data);
  void resumeWithData(const Payload& result) override;
  std::string getBackdrop() const override { return ""; }

  /// A page that shows what was drawn needs the whole screen, and nobody leaves it by a hasty tap. What ends meanwhile
  /// keeps its tab until all is shown.
  void setPanels(bool shown);
  void onBack() override;

 private:
  /// The first of each kind that runs now.
  std::vector<std::string> findActivities() const;
  void buildTabs(const std::string& first);
  void renewTabs();
  void showTab(int tab);
  void showTime();

  TopInfoWidget* _top = nullptr;
  TabBtnWidget* _tabs = nullptr;
  // Ids, in the order of their tabs.
  std::vector<std::string> _activities;
  // "" for the pools that are always open.
  std::string _shown;
  // One of them is over.
  bool _outdated = false;
};

}  // namespace qel
