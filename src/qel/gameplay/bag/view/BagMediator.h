#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

/// Everything the player owns, and what can be done with it.
class BagMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const ShowBag& data);
  void didFinishLaunching() override;
  void resumeWithData(const Payload& result) override;
  Value linkParameters() const override { return writeFields(ShowBag{static_cast<int>(_tab)}); }

 private:
  void showTab(int tab);
  void refresh();
  void choose(const std::string& entryId);
  void showGrid(bool keepPlace);
  void fillCell(Node& cell, const std::string& entryId);
  void showDetail();
  void showButtons(const BagEntry& entry);
  /// Updates the button that uses the item. For an item that can't be used again yet, it counts down the seconds.
  void refreshUseButton();
  bool hasRedPointIn(BagItemShowType tab) const;

  const BagEntry* chosen() const { return _bag.getEntryById(_chosen); }
  void onClickSell();
  void onClickUse();
  void onClickCompose();
  void onClickDissolve();
  void onClickConvert();
  void onClickSource();
  void onUsed(const BagChanged& used);

  BagSystem& _bag = get<BagSystem>();
  BagItemShowType _tab = BagItemShowType::kAll;
  std::vector<std::string> _entries;
  std::string _chosen;
  // Whether the chosen item's buttons are shown. An item that the screen has chosen itself, because the item chosen
  // before is used up, has to be tapped first.
  bool _showsButtons = true;
};

}  // namespace qel
