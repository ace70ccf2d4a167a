#pragma once

#include <string>
#include <vector>

#include "qel/base/Actor.h"

namespace qel {

/// Begins tutorials when their time has come. The table "Guide" says for each what opens it and which entrance of the
/// home screen it needs; one whose screens aren't there never begins.
class GuideSystem : public Actor {
 public:
  explicit GuideSystem(Client& client);
  /// Those that are due now, in the order of the table.
  std::vector<std::string> checkLevelUpGuide() const;

 private:
  bool isDue(const Value& guide) const;
  bool canPay(const Value& needs) const;
  void begin(bool atHome);
  bool isQuiet() const;
  void pointAtDetours() const;
  Connection _waiting;
};

}  // namespace qel
