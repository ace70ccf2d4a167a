#pragma once

#include <string>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/equip/view/EquipPage.h"

namespace qel {

class TabBtnWidget;

/// The equipment screen of one hero: four pieces, the chosen one in a mirror, and a page for every way to improve it.
class EquipMediator : public QelAreaViewMediator, public EquipPageHost {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;

  void enterWithData(const OpenEquip& data);
  std::string getBackdrop() const override { return ""; }
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override { return writeFields(OpenEquip{_heroId, _place, static_cast<int>(_type)}); }

  const HeroEquip& piece() const override;
  EquipBaseShowWidget& getEquipShow() override { return *_show; }
  void openTab(EquipViewType type) override;

 private:
  std::string heroNearestToStep() const;
  int pieceNearestToStep() const;
  int distanceToStep(const HeroEquip& piece) const;
  /// Why the page is still locked, in words, or "".
  std::string whyClosed(EquipViewType type) const;
  /// Whether the piece can take a step on that page, and the player can pay it now.
  bool canImprove(EquipViewType type, const HeroEquip& equip) const;
  void showTab(EquipViewType type);
  void choose(int place);
  void refresh();
  void showPiece(const HeroEquip& equip);
  void showRefinedNumbers();

  std::string _heroId, _pieceId;
  int _place = 1, _quality = 0;
  EquipViewType _type = EquipViewType::kLevel;
  EquipBaseShowWidget* _show = nullptr;
  TabBtnWidget* _tabs = nullptr;
};

}  // namespace qel
