#pragma once

#include <vector>

#include "common/Owner.h"
#include "common/Value.h"

namespace qel {

class World;

/// The chain of the day: cards of certain costs, one after another in one combo. Once a day there is a prize for it.
/// Fights that can hold it say what it is.
class ComboEvent {
 public:
  explicit ComboEvent(World& world);

  const std::vector<int>& getComboArt() const { return _comboArt; }
  bool getHasReceived() const { return _hasReceived; }
  void syncComboArt(const Value& art);
  /// The prize is still there, and this is what it asks for.
  bool isEarnedBy(const std::vector<int>& performed) const;

 private:
  std::vector<int> _comboArt;
  bool _hasReceived = false;
  Connection _connection;
};

}  // namespace qel
