#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

class StrengthWidget;

/// The hero beside the sheet that it was cut from. A kind of growth fills the card with what would come back; only
/// there it can begin.
class HeroRebornMediator : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  void enterWithData(const OpenReborn& data);
  void resumeWithData(const Payload&) override { refresh(); }
  void onBack() override;
  Value whereabouts() const override { return writeFields(OpenReborn{_heroId}); }

 private:
  struct Kind {
    // a HeroRebornType
    std::string_view type;
    // The piece of equipment.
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
  /// Once, a moment after the cut; to whoever leaves at once, behind the curtain.
  void showBack();

  std::string _heroId;
  bool _equips = false;
  // Among the kinds that show; -1 for none yet.
  int _chosen = -1;
  StrengthWidget* _strength = nullptr;
  // What came back, until it was shown.
  GetReward _back;
};

}  // namespace qel
