#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

class TabBtnWidget;
struct HeroShowData;

/// The hero's screen: the hero on its stage, and a card with a page for every way to grow. The screen itself shows who
/// the hero is and how strong; the pages show everything else.
class StrengthenMediator : public QelAreaViewMediator, public HeroPageHost {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const Strengthen& data);
  void didFinishLaunching() override { notifyWaiting("enter_stage_strength"); }
  void onBack() override;
  void willBeCovered() override;
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override;

  const std::string& heroId() const override { return _heroId; }
  HeroStageWidget& getHeroShowWidget() override { return *_stage; }
  TextFloatWidget& getTextFloatWidget() override;
  void previewViewByLevelUp(int level, bool hasRisen) override;
  void openTab(StrengthenViewType type) override;

 protected:
  StrengthenViewType shownTab() const;
  void hideArrows();

 private:
  void addDoors(int tabType);
  void showTab(StrengthenViewType type);
  void showHero(const std::string& heroId);
  void changeHero(int step);
  void refresh();
  void showStrength(int level);
  std::string schoolOf(const HeroShowData& hero) const;
  void tellRole();
  void leavePage();
  HeroPage* page() const;
  std::string whyClosed(StrengthenViewType type) const;
  /// The hero who is nearest to a page's next step, and of several the strongest.
  std::string whoNeeds(StrengthenViewType type) const;

  std::string _heroId;
  // Ids of the heroes that the arrows lead through.
  std::vector<std::string> _order;
  HeroStageWidget* _stage = nullptr;
  TextFloatWidget* _floats = nullptr;
  TabBtnWidget* _tabs = nullptr;
  // The hero's level with the exp items that the server doesn't know of yet; 0 without any.
  int _fedLevel = 0;
  // The combat that the card shows; -1 for none yet.
  std::int64_t _combat = -1;
};

}  // namespace qel
