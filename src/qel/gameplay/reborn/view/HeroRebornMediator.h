#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

class StrengthWidget;

/// Takes back one kind of a hero's growth. Choosing a kind shows what would come back, and the button that does it.
class HeroRebornMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenReborn& data);
  void resumeWithData(const Payload&) override { refresh(); }
  void onBack() override;
  Value linkParameters() const override { return writeFields(OpenReborn{_heroId}); }

 private:
  struct Kind {
    // a HeroRebornType
    std::string_view type;
    // The piece of equipment for kEquipStar, from 1.
    int index = 1;
  };
  static const std::vector<Kind>& kindsOf(bool equips);
  std::string weakest() const;
  int firstOfUse() const;
  void chooseHero();
  void showHero();
  void showKinds();
  void refresh();
  void choose(int kind);
  void onClickReborn();
  void onDone(const RebornDone& done);
  /// Shows once what came back: a moment after the answer, or at once when the player leaves.
  void showBack();

  std::string _heroId;
  bool _equips = false;
  // The chosen kind, an index in kindsOf; -1 for none yet.
  int _chosen = -1;
  StrengthWidget* _strength = nullptr;
  // What came back, until it was shown.
  GetReward _back;
};

}  // namespace qel
