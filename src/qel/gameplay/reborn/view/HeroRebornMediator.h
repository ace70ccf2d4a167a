#pragma once

#include <string>
#include <vector>

#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/reborn/api.h"

namespace qel {

class StrengthWidget;

/// Resets one kind of a hero's growth, such as levels or stars. Choosing a kind shows the goods that would be returned,
/// and the button that resets it.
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
  /// The kinds of growth that can be reset: those of the hero's equipment, or those of the hero.
  static const std::vector<Kind>& kindsOf(bool equipment);
  std::string weakestInMainTeam() const;
  int firstUsefulKind() const;
  void chooseHero();
  void showHero();
  void showKinds();
  void refresh();
  void choose(int kind);
  void onClickReborn();
  void onDone(const RebornDone& done);
  /// Shows the returned goods, unless that has happened already: a moment after the server's answer, or at once when
  /// the player leaves.
  void showReturned();

  std::string _heroId;
  // Whether the kinds for equipment are shown instead of those for the hero.
  bool _showsEquipment = false;
  // The chosen kind, an index in kindsOf; -1 for none yet.
  int _chosen = -1;
  StrengthWidget* _strength = nullptr;
  // The returned goods that the player hasn't seen yet.
  GetReward _returned;
};

}  // namespace qel
