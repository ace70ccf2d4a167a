#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/view/HeroPage.h"

namespace qel {

class TabBtnWidget;
struct HeroShowData;

/// The hero's screen: the hero's figure, name and combat, and a card with a page for every way to grow.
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
  void openSkill(const std::string& slotId) override;

 protected:
  StrengthenViewType shownTab() const;
  void hideArrows();

 private:
  void addEntrances(int tabType);
  void showTab(StrengthenViewType type);
  void showHero(const std::string& heroId);
  void changeHero(int step);
  void refresh();
  void showStrength(int level);
  std::string sectNameOf(const HeroShowData& hero) const;
  void showRole();
  void leavePage();
  HeroPage* page() const;
  /// What unlocks the page for this hero, in words; "" when it is open.
  std::string lockText(StrengthenViewType type) const;
  /// The owned hero who lacks least for the next step on this page; among equals the strongest.
  std::string nearestHero(StrengthenViewType type) const;

  std::string _heroId;
  // The heroes between whom the arrows change.
  std::vector<std::string> _heroIds;
  HeroStageWidget* _stage = nullptr;
  TextFloatWidget* _textFloats = nullptr;
  TabBtnWidget* _tabs = nullptr;
  // The hero's level with exp items that were given but not yet sent; 0 without any.
  int _previewLevel = 0;
  // The combat that the card shows; -1 before the first one.
  std::int64_t _combat = -1;
};

}  // namespace qel
