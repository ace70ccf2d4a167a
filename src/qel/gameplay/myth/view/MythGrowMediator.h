#pragma once

#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/controller/MythSystem.h"

namespace qel {

class TabController;

/// The perks. Lines lead from each perk to those that require it. A tap on a perk shows its details and the button to
/// learn it.
class MythGrowMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData();
  void didFinishLaunching() override;

 private:
  const MythGrowPage& page() const { return _pages[static_cast<std::size_t>(_page) - 1]; }
  Node& pointNode(int place) const;
  Vec2 pointMiddle(int place) const;
  void showPage(int page);
  void refresh();
  void showPoint(int place);
  void showLines(int place);
  void choose(int place);
  void showDetail();
  void onSkillDevelopSucc(const protocol::myth::LearntPerk& book);

  MythSystem& _system = get<MythSystem>();
  std::vector<MythGrowPage> _pages = _system.getMythGame().getGrowPageList();
  TabController* _tabs = nullptr;
  int _page = 1, _chosen = 1;
  // The place of the perk that was just learnt, whose lines are animated; 0 for none.
  int _justLearnt = 0;
};

}  // namespace qel
