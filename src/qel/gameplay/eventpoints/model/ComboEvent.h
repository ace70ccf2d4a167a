#pragma once

#include <vector>

#include "common/Owner.h"
#include "common/Value.h"

namespace qel {

class World;

/// The combo of the day: cards with certain costs, played in this order in one combo. It earns a reward once a day. The
/// server tells the costs with each fight in which the combo counts.
class ComboEvent {
 public:
  explicit ComboEvent(World& world);

  const std::vector<int>& getComboArt() const { return _comboArt; }
  /// Whether the player has had today's reward.
  bool getHasReceived() const { return _hasReceived; }
  void syncComboArt(const Value& art);
  /// Whether `performed` is the combo of the day, and its reward wasn't taken yet.
  bool isEarnedBy(const std::vector<int>& performed) const;

 private:
  std::vector<int> _comboArt;
  bool _hasReceived = false;
  Connection _connection;
};

}  // namespace qel
