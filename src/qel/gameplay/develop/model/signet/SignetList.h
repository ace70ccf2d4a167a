#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/signet/Signet.h"

namespace qel {

/// All boards on which signets can be placed.
class SignetList {
 public:
  explicit SignetList(World& world);
  Signet* getSignetById(std::string_view id) const;
  Signet* getSignetByIndex(int index) const;
  const std::vector<std::unique_ptr<Signet>>& getSignets() const { return _signets; }

 private:
  std::vector<std::unique_ptr<Signet>> _signets;
  std::vector<Connection> _connections;
};

}  // namespace qel
